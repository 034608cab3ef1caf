#include "GameLogic/Dungeons/Stage.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Monster.h"
#include "Utils/Uid.h"

namespace Tavro {

namespace {

/// What a stage's record says about its monsters.
struct Monsters {
	std::span<const uint64_t> Uids;
	std::span<const uint32_t> Levels;
	bool IsBossScene = true;
	const GameData::TutorialStageInfoSpec *TutorialSpec = nullptr;
};

template <class T> std::span<const T> All(const google::protobuf::RepeatedField<T> &list)
{
	return {list.data(), size_t(list.size())};
}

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

struct Kind {
	std::optional<Monsters> (*Read)(uint64_t uid);
	uint64_t BossSceneTime = 0;
	/// From the record; else all monsters have the level of the dungeon.
	bool HasLevels = false;
	/// Unknown monsters are left out, and the next one takes the level; else the stage can't be fought.
	bool SkipsUnknown = false;
	/// One boss whose hit points the dungeon knows.
	bool HasSharedBoss = false;
	ObjectClass MonsterClass = ObjectClass::Monster;
};

/// In the order of StageType.
const Kind Kinds[] = {
    {.Read = Minions, .HasLevels = true, .SkipsUnknown = true},
    {.Read = Bosses<GameData::AdventureStageInfoSpec>, .BossSceneTime = 6000, .HasLevels = true, .SkipsUnknown = true},
    {.Read = TutorialMonsters,
     .BossSceneTime = 6000,
     .HasLevels = true,
     .SkipsUnknown = true,
     .MonsterClass = ObjectClass::MonsterTutorial},
    {.Read = Bosses<GameData::InstanceStageInfoSpec>, .HasLevels = true},
    {.Read = Bosses<GameData::InstanceLabyrinthInfoSpec>, .BossSceneTime = 6000, .HasLevels = true},
    {.Read = Bosses<GameData::InstanceBastionInfoSpec>, .BossSceneTime = 6000},
    {.Read = Bosses<GameData::InstanceChapterInfoSpec>, .BossSceneTime = 6000},
    {.Read = Bosses<GameData::InstanceMineInfoSpec>, .BossSceneTime = 6000, .HasLevels = true},
    {.Read = Bosses<GameData::InstanceChapterInfoSpec>, .BossSceneTime = 6000},
    {.Read = Bosses<GameData::InstanceChapterInfoSpec>},
    {.Read = Bosses<GameData::InstanceWorldBossSpec>,
     .BossSceneTime = 7500,
     .HasSharedBoss = true,
     .MonsterClass = ObjectClass::MonsterWorldBoss},
    {.Read = Bosses<GameData::InstanceRiftInfoSpec>,
     .BossSceneTime = 7500,
     .HasSharedBoss = true,
     .MonsterClass = ObjectClass::MonsterRift},
};

} // namespace

std::shared_ptr<Stage> Stage::Load(Tavro::Dungeon &dungeon, StageType type, uint64_t uid, BossHP bossHP)
{
	const Kind &kind = Kinds[size_t(type)];
	const auto fail = [uid](std::string_view message) {
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, message, uid);
		return nullptr;
	};
	std::optional<Monsters> monsters = kind.Read(uid);
	if(!monsters)
		return fail("Invalid stage uid : {0}");
	if(kind.HasLevels && monsters->Uids.size() != monsters->Levels.size())
		return fail(kind.SkipsUnknown ? "Invalid Minion Setting : {0}" : "Invalid stage uid : {0}, Boss Count Error");
	if(kind.HasSharedBoss) {
		if(monsters->Uids.empty())
			return fail("Invalid stage uid : {0}, Boss Count Error");
		monsters->Uids = monsters->Uids.first(1);
	}

	auto stage = std::make_shared<Stage>(dungeon);
	stage->Uid = uid;
	stage->TutorialSpec = monsters->TutorialSpec;
	stage->BossSceneTime = monsters->IsBossScene ? kind.BossSceneTime : 0;
	for(const uint64_t monsterUid : monsters->Uids) {
		auto monster = std::make_shared<Monster>(dungeon, kind.MonsterClass);
		monster->InitBossHP(bossHP.Max, bossHP.Cur);
		if(monster->Load(monsterUid)) {
			monster->SetLevel(kind.HasLevels ? monsters->Levels[stage->MonsterList.size()] : dungeon.GetMonsterLevel());
			stage->MonsterList.push_back(std::move(monster));
		}
		else if(!kind.SkipsUnknown)
			return nullptr;
	}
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

bool Stage::SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode)
{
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
		MonsterList.push_back(monster);
		summon->SummonedMonsters.push_back(monster->ObjectId);
		monster->OnEnterCombat(logNode);
	}
	return true;
}

} // namespace Tavro
