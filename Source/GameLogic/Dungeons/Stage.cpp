/*
 * Builds a dungeon's stage from game data and adds summoned monsters to it during the fight. Load
 * finds the settings of the stage class in the Kinds table, and the reader named there turns the
 * record into a common Monsters value. Load then checks the levels against the monsters, and
 * creates, levels and places them. SummonMonster later appends to the same MonsterList.
 */
#include "GameLogic/Dungeons/Stage.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Monster.h"
#include "Utils/TavroException.h"
#include "Utils/Uid.h"

namespace Tavro {

namespace {

/// What a stage's record says about its monsters.
struct Monsters {
	// The spans point into the record and own nothing, so they are valid only as long as the
	// record is.
	std::span<const uint64_t> Uids;
	std::span<const uint32_t> Levels;
	bool IsBossScene = true;
	const GameData::TutorialStageInfoSpec *TutorialSpec = nullptr;
};

template <class T> std::span<const T> All(const google::protobuf::RepeatedField<T> &list)
{
	return {list.data(), size_t(list.size())};
}

// One reader serves several tables, because the requires checks drop the fields that a table lacks
// at compile time. Without BossLevels the levels stay empty; without IsBossScene the default of
// true leaves the scene to the time in Kind.
template <class Spec> std::optional<Monsters> Bosses(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<Spec>(uid);
	if(!spec)
		return std::nullopt;
	Monsters monsters{.Uids = All(spec->BossUids()), .Levels = {}};
	if constexpr(requires { spec->BossLevels(); })
		monsters.Levels = All(spec->BossLevels());
	if constexpr(requires { spec->IsBossScene(); })
		monsters.IsBossScene = spec->IsBossScene();
	return monsters;
}

std::optional<Monsters> Minions(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(uid);
	return spec ? std::optional(Monsters{All(spec->MinionUids()), All(spec->MinionLevels())}) : std::nullopt;
}

std::optional<Monsters> TutorialMonsters(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<GameData::TutorialStageInfoSpec>(uid);
	return spec ? std::optional(Monsters{All(spec->MonsterUids()), All(spec->MonsterLevels()), spec->IsBossScene(), spec})
	            : std::nullopt;
}

/// Where the levels of a stage's monsters come from.
enum class Levels {
	OfDungeon,
	/// From the record, which must have exactly one for each monster.
	Listed,
	/// From the record, which may have more levels than monsters.
	ListedOrMore
};

constexpr std::string_view MinionError = "Invalid Minion Setting : {0}",
                           BossCountError = "Invalid stage uid : {0}, Boss Count Error";

struct Kind {
	ObjectClass Class;
	std::optional<Monsters> (*Read)(uint64_t uid);
	uint64_t BossSceneTime = 0;
	Levels LevelSource = Levels::OfDungeon;
	/// The message for a wrong number of levels.
	std::string_view CountError = MinionError;
	/// Leaves out unknown monsters, whose levels go to the next ones. Otherwise a stage with one is invalid.
	bool SkipsUnknown = false;
	/// Has one boss, with the hit points that the dungeon sets.
	bool HasSharedBoss = false;
	ObjectClass MonsterClass = ObjectClass::Monster;
};

// KindOf throws for a class without a row here. A row without BossSceneTime has no scene, whatever
// its record says.
const Kind Kinds[] = {
    {.Class = ObjectClass::StageAdventureMinion, .Read = Minions, .LevelSource = Levels::Listed, .SkipsUnknown = true},
    {.Class = ObjectClass::StageAdventureBoss,
     .Read = Bosses<GameData::AdventureStageInfoSpec>,
     .BossSceneTime = 6000,
     .LevelSource = Levels::Listed,
     .SkipsUnknown = true},
    {.Class = ObjectClass::StageTutorial,
     .Read = TutorialMonsters,
     .BossSceneTime = 6000,
     .LevelSource = Levels::Listed,
     .SkipsUnknown = true,
     .MonsterClass = ObjectClass::MonsterTutorial},
    {.Class = ObjectClass::StageInstance, .Read = Bosses<GameData::InstanceStageInfoSpec>, .LevelSource = Levels::Listed},
    {.Class = ObjectClass::StageInstanceLabyrinth,
     .Read = Bosses<GameData::InstanceLabyrinthInfoSpec>,
     .BossSceneTime = 6000,
     .LevelSource = Levels::ListedOrMore,
     .CountError = BossCountError},
    {.Class = ObjectClass::StageInstanceBastion, .Read = Bosses<GameData::InstanceBastionInfoSpec>, .BossSceneTime = 6000},
    {.Class = ObjectClass::StageInstanceChapter, .Read = Bosses<GameData::InstanceChapterInfoSpec>, .BossSceneTime = 6000},
    {.Class = ObjectClass::StageInstanceMine,
     .Read = Bosses<GameData::InstanceMineInfoSpec>,
     .BossSceneTime = 6000,
     .LevelSource = Levels::Listed,
     .CountError = BossCountError},
    {.Class = ObjectClass::StageTest, .Read = Bosses<GameData::InstanceChapterInfoSpec>, .BossSceneTime = 6000},
    {.Class = ObjectClass::StageInstanceTest, .Read = Bosses<GameData::InstanceChapterInfoSpec>},
    {.Class = ObjectClass::StageInstanceWorldBoss,
     .Read = Bosses<GameData::InstanceWorldBossSpec>,
     .BossSceneTime = 7500,
     .HasSharedBoss = true,
     .MonsterClass = ObjectClass::MonsterWorldBoss},
    {.Class = ObjectClass::StageInstanceRift,
     .Read = Bosses<GameData::InstanceRiftInfoSpec>,
     .BossSceneTime = 7500,
     .HasSharedBoss = true,
     .MonsterClass = ObjectClass::MonsterRift},
};

const Kind &KindOf(ObjectClass type)
{
	for(const Kind &kind : Kinds)
		if(kind.Class == type)
			return kind;
	throw TavroException("class {0} is no stage with a record", int(type));
}

} // namespace

std::shared_ptr<Stage> Stage::Load(Tavro::Dungeon &dungeon, ObjectClass type, uint64_t uid, BossHP bossHP)
{
	const Kind &kind = KindOf(type);
	const auto fail = [type](std::string_view message, const auto &stage) {
		TavroCombatLog::LogError(type == ObjectClass::StageTutorial ? CombatLogCategory::Tutorial : CombatLogCategory::Dungeon,
		                         message, stage);
		return nullptr;
	};
	std::optional<Monsters> monsters = kind.Read(uid);
	if(!monsters)
		return fail("Invalid stage uid : {0}",
		            type == ObjectClass::StageInstance ? GameDataManager::GetStrByUid(uid) : std::to_string(uid));
	const bool hasLevels = kind.LevelSource != Levels::OfDungeon;
	// Monsters are matched to levels by index below, so too few levels would read past the end of
	// the span. With 2 monsters, 1 level fails for Listed and ListedOrMore, while 3 levels fail
	// only for Listed.
	if((hasLevels && monsters->Levels.size() < monsters->Uids.size()) ||
	   (kind.LevelSource == Levels::Listed && monsters->Levels.size() > monsters->Uids.size()))
		return fail(kind.CountError, uid);
	if(kind.HasSharedBoss) {
		if(monsters->Uids.empty())
			return fail(BossCountError, uid);
		monsters->Uids = monsters->Uids.first(1);
	}

	auto stage = std::make_shared<Stage>(dungeon, type);
	stage->Uid = uid;
	stage->TutorialSpec = monsters->TutorialSpec;
	stage->BossSceneTime = monsters->IsBossScene ? kind.BossSceneTime : 0;
	for(const uint64_t monsterUid : monsters->Uids) {
		auto monster = std::make_shared<Monster>(dungeon, kind.MonsterClass);
		monster->InitBossHP(bossHP.Max, bossHP.Cur);
		if(monster->Load(monsterUid)) {
			// The index is the number of monsters loaded so far, not the position in the record.
			// With uids A, X, B and levels 10, 20, 30, an unknown X is skipped, so A gets 10 and B
			// gets 20. If all are unknown, the stage is still returned, without monsters.
			monster->SetLevel(hasLevels ? monsters->Levels[stage->MonsterList.size()] : dungeon.GetMonsterLevel());
			stage->MonsterList.push_back(std::move(monster));
		}
		else if(!kind.SkipsUnknown)
			return nullptr;
	}
	// Must follow the loop, because the formation key is made from the whole list.
	stage->SetMonsterPositions();
	return stage;
}

void Stage::SetMonsterPositions()
{
	if(MonsterList.empty())
		return;
	const std::string key = Dungeon.GetFormationKey(MonsterList);
	const FormationDef *formation = Dungeon.Defs().GetFormation(UidOf(key));
	PlaceUnits(MonsterList, formation ? &formation->MonsterPositions : nullptr, key, {0, -1});
}

// At most eight summoned monsters live in a stage at once, whoever summoned them. Each new one
// takes the first slot that is empty or whose monster is dead, and the slot decides its place. If
// slots 0 and 1 are alive and 2 is dead, the next one stands at the owner's position plus (3,
// 1.5). Unknown uids, and those that find no free slot, are skipped, and the result is still true.
bool Stage::SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode)
{
	// Holds one offset for each slot of _summonedMonsters, so both must have the same length. The
	// offsets don't turn with the owner's direction.
	constexpr Vector2 places[] = {{1, 3}, {-1, 3}, {3, 1.5f}, {-3, 1.5f}, {1, 5.5f}, {-1, 5.5f}, {3, 4}, {-3, 4}};
	auto *summon = logNode.As<SummonLogNode>();
	if(!summon)
		return false;
	const TavroPosition centre = owner.Position;
	for(uint64_t uid : monsterUids) {
		auto monster = std::make_shared<Monster>(Dungeon);
		if(!monster->Load(uid))
			continue;
		monster->SetLevel(owner.Level);
		monster->Summoner = owner.ObjectId;
		size_t slot = 0;
		while(slot < _summonedMonsters.size() && _summonedMonsters[slot] && _summonedMonsters[slot]->IsLive())
			++slot;
		if(slot == _summonedMonsters.size())
			continue;
		const TavroPosition position(centre.Pos() + places[slot], centre.Dir());
		monster->ResetPosition(position, position, position);
		_summonedMonsters[slot] = monster;
		// Appending can move the elements of MonsterList, so a caller must not keep an iterator or
		// reference into it across a summon. A dead monster that lost its slot stays in the list.
		MonsterList.push_back(monster);
		summon->SummonedMonsters.push_back(monster->ObjectId);
		monster->OnEnterCombat(logNode);
	}
	return true;
}

} // namespace Tavro
