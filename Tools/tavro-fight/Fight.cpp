/*
 * Builds a party from the game data, finds the kind of dungeon that a stage belongs to, and runs
 * that dungeon step by step on a simulated clock. The constructor makes the members first, because
 * each way of entering takes its hero from them, and then starts the dungeon's clock. After that
 * each Step moves the time on and returns the log of what happened. Reports from the dungeon come
 * back through OnReport, which sets the result that IsOver looks for. A rift is driven through its
 * own object, the other dungeons directly.
 */
#include "Fight.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/DungeonArena.h"
#include "GameLogic/Dungeons/DungeonInstance.h"
#include "GameLogic/Dungeons/DungeonTutorial.h"
#include "GameLogic/Dungeons/DungeonWorldBoss.h"
#include "GameLogic/Units/Character.h"
#include "Rules/Stages.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroException.h"

namespace Tavro {

std::shared_ptr<SharedMemberInfo> Fight::MakeMember(const std::string &className, const std::string &id, uint32_t level,
                                                    uint32_t skillGrade)
{
	const auto classType = TavroEnum::ParseEnum<GameData::ClassType>("Ct" + className);
	const auto *spec = GameDataManager::GetData<GameData::CharacterInfoSpec>(UidOf("character.pc.", int(classType)));
	if(!spec)
		throw TavroException("there is no class {0}", className);
	auto member = std::make_shared<SharedMemberInfo>();
	member->user.dbId = id;
	member->character = std::make_shared<SharedCharInfo>();
	SharedCharInfo &character = *member->character;
	character.dbId = id;
	character.uid = spec->uid();
	character.nickname = spec->name();
	character.level = int32_t(level);
	character.grade = 1;
	// Takes no more skills than the deck has slots, even if the class lists more.
	for(size_t i = 0; i < DeckSlots && int(i) < spec->initialskilluids_size(); ++i) {
		const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(spec->initialskilluids(int(i)));
		// The listed skill only gives the family; its prefix and the wanted grade form the uid of
		// the item to use. If there is no such item, the listed one stays, though the skill is
		// still marked with the wanted grade.
		const auto *graded =
		    item ? GameDataManager::GetData<GameData::SkillItemSpec>(UidOf(item->BaseUidPrefix(), ".", skillGrade)) : nullptr;
		if(graded)
			item = graded;
		if(!item)
			continue;
		SharedSkillInfo &skill = member->skills.emplace_back();
		skill.uid = item->uid();
		skill.baseUid = item->BaseUid();
		skill.characterId = id;
		skill.grade = skillGrade;
		// Half the character's level, rounded down but at least 1: level 1 gives 1, level 11 gives
		// 5.
		skill.level = std::max(level / 2, 1u);
		// The deck refers to the base uid, while the skill itself has the uid of its grade. A
		// skill without data leaves its slot as it was and doesn't move the later ones up.
		member->characterSetting.Place.skillUids[i] = skill.baseUid;
	}
	return member;
}

// The fight keeps the dungeon alive, so the returned reference holds until another one is made.
// The seed is set before the dungeon is loaded or entered, so that random numbers drawn there also
// follow it.
template <class T> T &Fight::Make(const FightSettings &settings, auto &&...args)
{
	auto dungeon = std::make_shared<T>(*this, args...);
	dungeon->Random.SetSeed(settings.Seed);
	_dungeon = dungeon;
	return *dungeon;
}

Fight::Fight(const FightSettings &settings)
{
	for(const std::string &className : settings.Party)
		Members.push_back(
		    MakeMember(className, "hero" + std::to_string(Members.size() + 1), settings.Level, settings.SkillGrade));

	const uint64_t uid = UidOf(settings.Stage);
	// The arena has no stage in the data, so it is told by its name. The other kinds are told by
	// which table knows the uid.
	if(settings.Stage == "arena")
		EnterArena(settings);
	else if(GameDataManager::GetData<GameData::AdventureStageInfoSpec>(uid))
		EnterAdventure(settings, uid);
	else if(GameDataManager::GetData<GameData::TutorialStageInfoSpec>(uid))
		EnterTutorial(uid);
	else if(const auto *spec = FindDungeonOfStage<GameData::InstanceDungeonInfoSpec>(uid))
		EnterInstance(settings, uid, *spec);
	else
		throw TavroException("there is no stage {0}", settings.Stage);
	// The first call only starts the dungeon's clock.
	_dungeon->UpdateState(_now);
}

void Fight::EnterAdventure(const FightSettings &settings, uint64_t stageUid)
{
	const auto *spec = FindDungeonOfStage<GameData::AdventureDungeonInfoSpec>(stageUid);
	auto &dungeon = Make<DungeonAdventure>(settings);
	if(!spec || !dungeon.Load(spec->uid()))
		throw TavroException("the stage belongs to no dungeon");
	dungeon.EnterDungeon(CreateUnitList(dungeon), stageUid);
	// The challenge names the first member as the one who starts it, and comes after entering
	// because it concerns a stage already entered.
	if(settings.IsBoss)
		dungeon.OnChallengeStarted(Members[0]->character->dbId, stageUid);
}

void Fight::EnterInstance(const FightSettings &settings, uint64_t stageUid, const GameData::InstanceDungeonInfoSpec &spec)
{
	const std::string &hero = Members[0]->character->dbId;
	if(spec.CriteriaType() == GameData::DCT_Rift)
		return EnterRift(settings, stageUid, spec);
	if(spec.CriteriaType() == GameData::DCT_WorldBoss) {
		auto &dungeon = Make<DungeonWorldBoss>(settings);
		const auto *stage = GameDataManager::GetData<GameData::InstanceWorldBossSpec>(stageUid);
		if(!stage || !dungeon.Load(spec.uid()))
			throw TavroException("the world boss can't be met");
		dungeon.CharacterId = hero;
		// The boss begins with full HP, as both values are the stage's.
		dungeon.InitBossHP(stage->hp(), stage->hp());
		dungeon.EnterDungeon(CreateUnitList(dungeon), stageUid);
		return;
	}
	auto &dungeon = Make<DungeonInstance>(settings);
	dungeon.CharacterId = hero;
	// An instance dungeon gets its stage, kind, grade and level before Load, which takes only the
	// dungeon's uid.
	dungeon.CurStageUid = stageUid;
	dungeon.DungeonCriteriaType = spec.CriteriaType();
	dungeon.Grade = settings.Grade;
	dungeon.Level = settings.DungeonLevel;
	if(!dungeon.Load(spec.uid()))
		throw TavroException("the dungeon can't be entered");
	dungeon.EnterDungeon(CreateUnitList(dungeon), stageUid);
}

void Fight::EnterRift(const FightSettings &settings, uint64_t stageUid, const GameData::InstanceDungeonInfoSpec &spec)
{
	const std::string &hero = Members[0]->character->dbId;
	auto record = std::make_shared<SharedRift>();
	record->dungeonUid = spec.uid();
	record->stageUid = stageUid;
	record->grade = settings.Grade;
	record->level = settings.DungeonLevel;
	// The rift stays open for 86,400,000 ms, one day of simulated time from the entry.
	record->endTimestamp = _now + 86'400'000;
	record->characters.emplace_back().characterId = hero;
	_rift.JoinRift(hero, "rift", *this);
	// JoinRift comes first because the dungeon is fetched from the rift afterwards. It isn't made
	// by Make, so it has to be seeded here, before OnJoinRift enters it with the record.
	_rift.GetDungeon(hero)->Random.SetSeed(settings.Seed);
	if(!_rift.OnJoinRift(hero, record, *this))
		throw TavroException("the rift can't be entered");
	_rift.ClearPartyMemberEnterQueue();
	_dungeon = _rift.GetDungeon(hero);
}

void Fight::EnterTutorial(uint64_t stageUid)
{
	const std::string &key = GameDataManager::GetStrByUid(stageUid);
	// The dot ends the prefix: `a.1` fits `a.1.3` but not `a.10.3`.
	for(const auto *spec : GameDataManager::GetDataList<GameData::TutorialDungeonInfoSpec>())
		if(key.starts_with(spec->StagePrefix() + ".")) {
			// Empty settings mean seed 1, so a tutorial ignores the seed that was asked for. The
			// stage only selects the dungeon, which is then entered with stage 0.
			auto &dungeon = Make<DungeonTutorial>({});
			const std::vector<UnitPtr> units = CreateUnitList(dungeon);
			if(units.empty() || !dungeon.Load(spec->uid()))
				break;
			dungeon.SetOwner(units[0].get());
			dungeon.EnterDungeon(units, 0);
			return;
		}
	throw TavroException("the tutorial can't be entered");
}

void Fight::EnterArena(const FightSettings &settings)
{
	auto &dungeon = Make<DungeonArena>(settings);
	dungeon.CharacterId = Members[0]->character->dbId;
	// The heroes are created before the loop adds the rivals to Members. The party's own members
	// stay in front, so Members[0] is still the first hero.
	const std::vector<UnitPtr> heroes = CreateUnitList(dungeon);
	// The enemies are a copy of the party.
	const auto party = Members;
	std::vector<UnitPtr> rivals;
	for(const std::string &className : settings.Party) {
		Members.push_back(
		    MakeMember(className, "rival" + std::to_string(rivals.size() + 1), settings.Level, settings.SkillGrade));
		UnitPtr rival = dungeon.CreateCharacter(*Members.back());
		if(!rival)
			throw TavroException("the arena can't be entered");
		// The rival is created like a hero and changes sides here, before its defence deck is
		// loaded.
		rival->CombatSideType = CombatSideType::Enemy;
		static_cast<Character &>(*rival).LoadCombatSetting(GetSoloDefenceDeck({}, rival->DbId, *rival).get());
		rivals.push_back(std::move(rival));
	}
	dungeon.TargetId = rivals[0]->DbId;
	dungeon.EnterArena(heroes, rivals);
}

std::vector<std::shared_ptr<DungeonLogNode>> Fight::Step()
{
	_now += Dungeon::StepTime;
	std::vector<std::shared_ptr<DungeonLogNode>> steps;
	// A step is due when more than its length has passed.
	if(dynamic_cast<DungeonRift *>(_dungeon.get())) {
		// The extra millisecond is passed on but not kept in the clock, which stays on whole
		// steps. For a rift the reports are answered here after its update.
		steps = _rift.UpdateState(Members[0]->character->dbId, _now + 1);
		_rift.OnUpdateRiftInfo();
		AnswerReports(*_dungeon);
	}
	else
		steps = UpdateState(*_dungeon, _now + 1);
	_dungeon->Resume();
	return steps;
}

bool Fight::IsOver() const
{
	// Tests whether a result exists, not whether it is a win; a defeat ends the fight too.
	return Result || _dungeon->State() == DungeonState::Destroy;
}

void Fight::OnReport(Dungeon &dungeon, const FightReport &report)
{
	// The first report decides. Later ones don't replace it, and damage to a world boss is no
	// result, but all of them still go on to the base class.
	if(report.Type != FightReport::Kind::WorldBossDamage && !Result)
		Result = report;
	RecordHost::OnReport(dungeon, report);
}

} // namespace Tavro
