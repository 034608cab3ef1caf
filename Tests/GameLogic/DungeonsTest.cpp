/*
 * Drives the dungeon kinds, the rift, the party and the records behind them through whole fights,
 * and checks states, results and numbers. The fixture builds a small set of game tables and two
 * members, ann and bob. Enter seeds the random numbers and puts the members in, and Play moves the
 * clock step by step until a state or condition holds. Reports end up in Listener, which notes
 * them and passes them on to RecordHost while Answers is set; with Answers off, a test gives the
 * answer itself. Now and Steps are shared by successive calls of Play, so a later call goes on
 * where the earlier one stopped.
 */
#include "GameLogic/TestWorld.h"

#include "GameLogic/Dungeons/DungeonAdventure.h"
#include "GameLogic/Dungeons/DungeonArena.h"
#include "GameLogic/Dungeons/DungeonInstance.h"
#include "GameLogic/Dungeons/DungeonTutorial.h"
#include "GameLogic/Dungeons/DungeonWorldBoss.h"
#include "GameLogic/Dungeons/MessageRecord.h"
#include "GameLogic/Dungeons/Party.h"
#include "GameLogic/Dungeons/RecordHost.h"
#include "GameLogic/Dungeons/Rift.h"
#include "GameLogic/Units/Character.h"
#include "GameLogic/Units/Monster.h"
#include "Utils/TavroException.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace Tavro {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

/// A host that records the results that it gets.
struct Listener : RecordHost {
	// Results in the order of their arrival, such as "Stage won". Reports of damage to the world
	// boss go to Damages instead, so a test can list the results alone.
	std::vector<std::string> Told;
	std::vector<int64_t> Damages;
	// Who took a place, and whose place it was. The first is null when nobody takes over.
	std::vector<std::pair<Unit *, ObjectId>> Reliefs;
	// Off, it holds back the base class's handling, so a finished fight waits in Win until the
	// test calls the matching completion.
	bool Answers = true;

	void Tell(std::string_view format, const auto &...args) { Told.push_back(TavroString::Format(format, args...)); }
	void OnReport(Dungeon &dungeon, const FightReport &report) override
	{
		// Indexed by the value of the report's kind, so the order must follow FightReport::Kind.
		// WorldBossDamage holds its place here although its reports never reach Tell.
		constexpr const char *names[] = {"Stage",         "Challenge", "Instance", "WorldBoss", "WorldBossDamage",
		                                 "WorldBossDead", "Rift",      "RiftDead", "Arena"};
		if(report.Type == FightReport::Kind::WorldBossDamage)
			Damages.push_back(report.Damage);
		else
			Tell("{0} {1}", names[int(report.Type)], report.IsWin ? "won" : "lost");
		if(Answers)
			RecordHost::OnReport(dungeon, report);
	}
	void CachedUpdateUnit(Unit *joined, const ObjectId &left) override { Reliefs.emplace_back(joined, left); }
};

struct DungeonsTest : testing::Test {
	// The uid is made before the push, so ann becomes character.pc.1 of class 1 and bob
	// character.pc.2 of class 2.
	DungeonsTest()
	{
		AddWorld(30000);
		for(const char *id : {"ann", "bob"}) {
			auto member = std::make_shared<SharedMemberInfo>();
			member->character = std::make_shared<SharedCharInfo>();
			member->character->dbId = member->character->nickname = id;
			member->character->uid = UidOf("character.pc.", Host.Members.size() + 1);
			member->character->level = 10;
			Host.Members.push_back(member);
		}
	}

	/// `enrage` has the entries of the skill that a boss uses after a minute.
	void AddWorld(int heroHP, const std::string &enrage = {})
	{
		// The entries refer to each other by key with @. Tests expect results reckoned from these
		// numbers, so a changed value here breaks checks far below.
		World.Add<GameData::SkillActiveInfoSpec>("blow", "onActiveType: 'DamageAtkFactor' baseAmount: 20 apFactor: 1");
		World.Add<GameData::SkillInfoSpec>("attack", "skillType: 'Attack' onActive { targetType: 'Target' skillCompUid: @blow }");
		World.Add<GameData::SkillInfoSpec>("slash", "skillType: 'Active' manaCost: 2 skillAttribute: SAT_Fire "
		                                            "onActive { targetType: 'Target' skillCompUid: @blow }");
		World.Add<GameData::SkillItemSpec>("slash.item", "skillUid: @slash baseUid: @slash.base");
		for(const char *key : {"level.10", "level.20", "structure_level.1", "structure_level.5", "structure_level.10"})
			World.Add<GameData::LevelInfoSpec>(
			    key, TavroString::Format("maxHP: {0} attackSpeed: 1000 attackPower: 5000 defence: 150", heroHP));
		// Class i takes the role at i - 1, so classes 2 and 3 are both dealers. The npc entries
		// have the fields of the pc ones and an initial skill besides.
		constexpr const char *roles[] = {"RT_Tanker", "RT_Dealer", "RT_Dealer", "RT_Healer"};
		for(int i = 1; i <= 4; ++i) {
			const std::string fields = TavroString::Format(
			    "classType: {0} roleType: {1} levelPrefix: 'level' gradePrefix: 'grade' attackRange: 1 attackUid: @attack", i,
			    roles[i - 1]);
			World.Add<GameData::CharacterInfoSpec>("character.pc." + std::to_string(i), fields);
			World.Add<GameData::CharacterInfoSpec>("character.npc." + std::to_string(i),
			                                       fields + " initialSkillUids: @slash.item");
		}
		const std::string beast = "attackRange: 1 attackUid: @attack attackSpeed: 1600 attackPower: 100 defence: 200 ";
		World.Add<GameData::MonsterInfoSpec>("rat", beast + "monsterGrade: 'minion' maxHP: 2500");
		World.Add<GameData::MonsterInfoSpec>("king", beast + "monsterGrade: 'boss' maxHP: 9000");
		// With an attackPower of 900,000 against heroes of 30,000 HP, and far more HP than a
		// two-minute fight can take off, it beats a party that is allowed to fall.
		World.Add<GameData::MonsterInfoSpec>("ogre", "attackRange: 1 attackUid: @attack attackSpeed: 900 attackPower: 900000 "
		                                             "defence: 200 monsterGrade: 'boss' maxHP: 900000000 hitMod: 5");
		// The entries are appended to the definition, so the skill components that they name must
		// exist in the tables too.
		World.Add<GameData::SkillInfoSpec>("skill.common.crazy", "skillType: 'Active' " + enrage);
		World.Add<GameData::SkillInfoSpec>("skill.worldboss.crazy", "skillType: 'Active'");
		// Five places, so a formation holds up to five units a side. BrokenStagesAreRefused adds a
		// formation for six with a single place to go past that.
		const std::string places = "'[[0.0, 5.0], [1.5, 5.0], [-1.5, 5.0], [3.0, 5.0], [-3.0, 5.0]]'";
		for(const char *key :
		    {"base.1", "base.2", "base.3", "base.4", "base.5", "worldboss.1", "worldboss.2", "worldboss.3", "pvp.1", "pvp.2"})
			World.Add<GameData::ArtFormationInfoSpec>(std::string("art_formation.") + key,
			                                          "charPositions: " + places + " monsterPositions: " + places);
		World.Add<GameData::ArtAreaInfoSpec>("plain", "areaType: Area_Plain");
		// The modifier comes on top of 1: with 0.5 the king's 9000 HP become 13,500, and with 1 in
		// the rift they become 18,000.
		World.Add<GameData::InstanceGradeInfoSpec>("instance_grade.1", "monsterMod: 0.5");
		World.Add<GameData::InstanceGradeInfoSpec>("rift_grade.1", "monsterMod: 1");

		World.Add<GameData::AdventureDungeonInfoSpec>("road", "stagePrefix: 'road' stageCount: 4 areaUid: @plain");
		// The stages differ in stageIndex alone. It counts from 1 here, while CurStageIndex counts
		// from 0, so road.2 is index 1.
		for(int i = 1; i <= 4; ++i)
			World.Add<GameData::AdventureStageInfoSpec>(
			    "road." + std::to_string(i),
			    TavroString::Format("chapterIndex: 1 stageIndex: {0} minionUids: @rat minionUids: @rat minionLevels: 10 "
			                        "minionLevels: 10 bossUids: @king bossLevels: 10 isBossScene: true",
			                        i));
		World.Add<GameData::InstanceLabyrinthInfoSpec>("labyrinth.1", "bossUids: @king bossLevels: 10 attributeModifier: 0.5");
		// Bastion and chapter name no bossLevels. Their bosses are still expected at level 10, the
		// level in the settings of LoadInstance.
		World.Add<GameData::InstanceBastionInfoSpec>("bastion.1", "bossUids: @king");
		World.Add<GameData::InstanceChapterInfoSpec>("chapter.1", "bossUids: @king bossUids: @rat");
		World.Add<GameData::InstanceMineInfoSpec>("mine.1", "bossUids: @king bossLevels: 10");
		World.Add<GameData::InstanceDungeonInfoSpec>("cave", "areaUid: @plain");
		World.Add<GameData::InstanceWorldBossSpec>("instance_worldboss.stage.1", "bossUids: @king bossLevels: 200");
		World.Add<GameData::InstanceRiftInfoSpec>("rift.1", "bossUids: @king");
	}

	/// Steps until the dungeon's time is up or `isOver` holds. Returns the states that the steps ran in.
	std::vector<DungeonState> Play(Dungeon &dungeon, auto isOver, uint64_t mostSeconds = 120)
	{
		std::vector<DungeonState> states;
		// Starts the clock at Now, or sets it back by the millisecond that the last call was
		// ahead, so that the loop begins with no step due.
		dungeon.UpdateState(Now);
		// The condition is asked before a step, so one that already holds gives an empty result.
		// Running out of time is no failure in itself: the callers check the state where it
		// matters.
		for(const uint64_t end = Now + mostSeconds * 1000; Now < end && !isOver();) {
			Now += Dungeon::StepTime;
			// A step is due only after more than StepTime, hence the extra millisecond. It gives
			// one step a round, so the condition is checked between steps.
			for(const auto &step : Host.UpdateState(dungeon, Now + 1)) {
				// Equal neighbours merge into one entry, while a state that comes back later is
				// listed again. The state that Play waits for is missing from the list, as no step
				// has run in it yet.
				if(states.empty() || states.back() != step->DungeonState)
					states.push_back(step->DungeonState);
				Steps.push_back(step);
			}
		}
		return states;
	}
	// A DungeonState fits both overloads equally well, and then the one that isn't a template
	// wins.
	std::vector<DungeonState> Play(Dungeon &dungeon, DungeonState last)
	{
		return Play(dungeon, [&] { return dungeon.State() == last; });
	}
	template <class T> T &Enter(T &dungeon, std::string_view stage = "road.1")
	{
		// Seeded before the units are made, so that draws on the way in are repeatable too.
		dungeon.Random.SetSeed(1);
		dungeon.EnterDungeon(Host.CreateUnitList(dungeon), UidOf(stage));
		return dungeon;
	}
	// Goes through the JSON form of the settings. The check inside is an EXPECT because ASSERT
	// needs a function that returns void, and this one returns the dungeon to be passed on to
	// Enter.
	DungeonInstance &LoadInstance(DungeonInstance &dungeon, GameData::DungeonCriteriaType type, const std::string &stage,
	                              const std::vector<uint64_t> &affixes = {})
	{
		const nlohmann::json settings = {{"characterId", "ann"},
		                                 {"dungeonId", "7"},
		                                 {"dungeonUid", UidOf("cave")},
		                                 {"stageUid", UidOf(stage)},
		                                 {"dungeonType", int(type)},
		                                 {"grade", 1},
		                                 {"level", 10},
		                                 {"affix", affixes}};
		EXPECT_TRUE(dungeon.Load(settings));
		return dungeon;
	}
	// The members are listed as ann, then bob, so characters[0] is ann's entry in the tests. The
	// rift ends an hour after Now. HP isn't set here, as OpenRift works it out.
	std::shared_ptr<SharedRift> MakeRiftRecord() const
	{
		auto record = std::make_shared<SharedRift>();
		record->dungeonId = "9";
		record->dungeonUid = UidOf("cave");
		record->stageUid = UidOf("rift.1");
		record->grade = 1;
		record->level = 10;
		record->endTimestamp = Now + 3'600'000;
		for(const char *id : {"ann", "bob"})
			record->characters.emplace_back().characterId = id;
		return record;
	}

	TestWorld World;
	Listener Host;
	// Steps of successive Play calls pile up here until a test clears them.
	std::vector<std::shared_ptr<DungeonLogNode>> Steps;
	uint64_t Now = 1'000'000'000;
};

using enum DungeonState;

TEST_F(DungeonsTest, TheClockDecidesHowManyStepsAreDue)
{
	DungeonAdventure dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	Enter(dungeon);
	// The wait in milliseconds and the steps expected. At 301 the first step runs and 1 ms is left
	// over; 5000 more make 5001, which is 16 steps of 300. One call runs at most 10, and the next
	// one, without any wait, catches up on the other 6.
	const std::pair<int64_t, size_t> calls[] = {{0, 0},
	                                            {300, 0},
	                                            {1, 1},
	                                            {5000, 10},
	                                            {0, 6},
	                                            {0, 0},
	                                            // The clock is set back by a second and counts on from there.
	                                            {-1000, 0},
	                                            {1000, 3},
	                                            {0, 0}};
	for(const auto &[wait, steps] : calls) {
		Now = uint64_t(int64_t(Now) + wait);
		EXPECT_EQ(dungeon.UpdateState(Now).size(), steps) << wait;
	}
	dungeon.Pause(0, nullptr);
	EXPECT_EQ(dungeon.UpdateState(Now += 3001).size(), 0u);
	dungeon.Resume();
	// The 3001 ms of the pause are forgotten. Together with these 301 they would have filled the
	// limit of 10 steps.
	EXPECT_EQ(dungeon.UpdateState(Now += 301).size(), 1u);
}

TEST_F(DungeonsTest, TheAdventureGoesFromStageToStage)
{
	DungeonAdventure dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	EXPECT_EQ(dungeon.AreaType, GameData::Area_Plain);
	Enter(dungeon, "road.2");
	EXPECT_EQ(dungeon.CurStageIndex(), 1);
	ASSERT_EQ(dungeon.CharList.size(), 4u);
	EXPECT_THAT(Play(dungeon, StageCompleted),
	            ElementsAre(Exploration, EnterStage, EnterCombat, InCombat, FinishStage, RewardCompleted));
	EXPECT_THAT(Host.Told, ElementsAre("Stage won"));
	EXPECT_EQ(Steps.front()->SharedInstance->State, Exploration);
	EXPECT_THAT(dungeon.CurStage()->ObjectId.Text(), HasSubstr(".StageAdventureMinion-"));

	// The next stage must be a neighbour of the current one.
	Host.Answers = false;
	Play(dungeon, Win);
	// The dungeon waits in Win for this call. From index 1 to 2 is a move to a neighbour, so the
	// next fight starts.
	dungeon.OnStageCompleted(UidOf("road.3"));
	Play(dungeon, InCombat);
	EXPECT_EQ(dungeon.CurStageIndex(), 2);
	// The result is a direction and not a distance: road.1 lies two stages back from road.3 and
	// still gives -1.
	EXPECT_EQ(dungeon.IsStageChanged(UidOf("road.4")), 1);
	EXPECT_EQ(dungeon.IsStageChanged(UidOf("road.1")), -1);
	EXPECT_EQ(dungeon.IsChapterChanged(UidOf("road.1")), 0);
	// A completion that arrives in the middle of a fight is refused with an exception, even for
	// the stage that is being played.
	EXPECT_THROW(dungeon.OnStageCompleted(UidOf("road.3")), TavroException);
	Play(dungeon, Win);
	// The call itself takes road.1. The exception comes in a later step, when the dungeon moves on
	// to a stage two places away.
	dungeon.OnStageCompleted(UidOf("road.1"));
	EXPECT_THROW(Play(dungeon, InCombat), TavroException);
}

// A dungeon keeps the tables that its stage began with, so units don't change halfway through. The
// heroes' maxHP goes from 30,000 to 60,000 to show when the new tables take over.
TEST_F(DungeonsTest, NewDataCountsFromTheNextStageOn)
{
	DungeonAdventure dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	Enter(dungeon);
	Play(dungeon, InCombat);
	// The tables are replaced twice, so only the dungeon still refers to the first ones.
	for(int i = 0; i < 2; ++i) {
		GameDataManager::Instance().EmptyTables();
		AddWorld(60000);
	}
	// The fight is over but the next stage hasn't begun, so the old value still holds.
	Play(dungeon, Exploration);
	for(const UnitPtr &unit : dungeon.CharList)
		EXPECT_EQ(unit->MaxHP(), 30000);
	Play(dungeon, InCombat);
	for(const UnitPtr &unit : dungeon.CharList)
		EXPECT_EQ(unit->MaxHP(), 60000);
}

TEST_F(DungeonsTest, ChallengesComeAloneOrInARow)
{
	World.Add<GameData::ConfigInfoSpec>("config.adventure.stage.final", "value { type: VT_UID uid_value: @road.4 }");
	DungeonAdventure dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	Enter(dungeon);
	Play(dungeon, InCombat);
	// This uid is the one set as config.adventure.stage.final, and a request with it changes
	// nothing. The request with 1 below does start a challenge.
	dungeon.OnChallengeStarted("ann", UidOf("road.4"));
	EXPECT_FALSE(dungeon.IsChallenging);
	// Cleared so that the first entry afterwards is a step of the challenge.
	Steps.clear();
	dungeon.OnChallengeStarted("ann", 1);
	EXPECT_TRUE(dungeon.IsChallenging);
	// The running fight ends as Lose without a report of its own, so the challenge is the single
	// result told.
	EXPECT_THAT(Play(dungeon, [&] { return !dungeon.IsChallenging; }),
	            ElementsAre(Lose, StageCompleted, Exploration, EnterStage, InBossScene, EnterCombat, InCombat, OnChallengeFinish,
	                        RewardCompleted));
	EXPECT_THAT(Host.Told, ElementsAre("Challenge won"));
	EXPECT_TRUE(Steps.front()->IsChallenging);

	Host.Told.clear();
	dungeon.OnAutoHuntingStart("ann", 1, true, 0);
	EXPECT_EQ(dungeon.GetChallengeCount(), 5u);
	// The series gets 600 seconds in place of 120, since it is made up of five fights.
	const auto states = Play(
	    dungeon, [&] { return !dungeon.IsChallenging; }, 600);
	EXPECT_EQ(Host.Told.size(), 5u);
	// Five results but four boss scenes, so one fight of the series goes without. Scenes of two
	// fights can't merge in the list, as combat lies between them.
	EXPECT_EQ(std::count(states.begin(), states.end(), InBossScene), 4);

	// A lost fight ends the series.
	Host.Told.clear();
	dungeon.OnAutoHuntingStart("ann", 1, true, 0);
	Play(dungeon, InCombat);
	// With no HP left in the party the fight is lost. The remaining challenges are dropped, so the
	// count goes from 5 to 0 after one result.
	for(const UnitPtr &unit : dungeon.CharList)
		unit->CurHP = 0;
	Play(dungeon, [&] { return !dungeon.IsChallenging; });
	EXPECT_THAT(Host.Told, ElementsAre("Challenge lost"));
	EXPECT_EQ(dungeon.GetChallengeCount(), 0u);
}

TEST_F(DungeonsTest, InstanceDungeonsFightOneStage)
{
	const std::tuple<GameData::DungeonCriteriaType, const char *, int64_t> kinds[] = {
	    {GameData::DCT_Labyrinth, "labyrinth.1", 10},
	    {GameData::DCT_Bastion, "bastion.1", 10},
	    {GameData::DCT_Chapter, "chapter.1", 10},
	    {GameData::DCT_Mine, "mine.1", 10}};
	for(const auto &[type, stage, level] : kinds) {
		SCOPED_TRACE(stage);
		Host.Told.clear();
		DungeonInstance dungeon(Host);
		Enter(LoadInstance(dungeon, type, stage));
		Play(dungeon, InBossScene);
		const Unit &boss = *dungeon.CurStage()->MonsterList[0];
		EXPECT_EQ(boss.Level, level);
		// The king's 9000 times 1.5 from grade 1, alike for the four kinds. The labyrinth's own
		// attributeModifier leaves this number alone.
		EXPECT_EQ(boss.MaxHP(), 13500);
		EXPECT_THAT(Play(dungeon, Destroy), ElementsAre(InBossScene, EnterCombat, InCombat, FinishStage, RewardCompleted));
		EXPECT_THAT(Host.Told, ElementsAre("Instance won"));
	}

	// It waits for the host's answer. When it is stopped then, it doesn't report a second time.
	Host.Answers = false;
	Host.Told.clear();
	DungeonInstance dungeon(Host);
	Enter(LoadInstance(dungeon, GameData::DCT_Mine, "mine.1"));
	Play(dungeon, Win);
	// Twenty seconds pass without an answer, and the dungeon neither leaves Win nor asks to be
	// destroyed.
	Play(
	    dungeon, [] { return false; }, 20);
	EXPECT_EQ(dungeon.State(), Win);
	EXPECT_FALSE(Host.IsDestroyed);
	// The stop ends the wait. The result was told at the win, so Told still has one entry.
	dungeon.OnInstanceDungeonStop();
	EXPECT_EQ(dungeon.State(), Destroy);
	EXPECT_EQ(Host.Told.size(), 1u);
}

// Runs the same hopeless fight twice. With allowExtermination off the party can't be wiped out, so
// the dungeon is still going after two minutes; with it on, the fight ends and the dungeon reaches
// Destroy.
TEST_F(DungeonsTest, TheTestDungeonKeepsItsPartyAlive)
{
	World.Add<GameData::InstanceChapterInfoSpec>("lair", "bossUids: @ogre");
	for(const bool mayFall : {false, true}) {
		DungeonTest dungeon(Host, false);
		// The null entries and the level 0 are part of the test: Load has to cope with them, and a
		// level of 0 becomes 1.
		nlohmann::json settings = {{"characterId", "ann"},
		                           {"dungeonId", nullptr},
		                           {"dungeonUid", UidOf("cave")},
		                           {"stageUid", UidOf("lair")},
		                           {"dungeonType", 5},
		                           {"grade", 1},
		                           {"level", 0},
		                           {"affix", nullptr},
		                           {"allowExtermination", mayFall}};
		ASSERT_TRUE(dungeon.Load(settings));
		EXPECT_EQ(dungeon.Level, 1u);
		Enter(dungeon, "lair");
		// Unlike in an adventure, no companions fill the party up to four.
		EXPECT_EQ(dungeon.CharList.size(), 2u);
		const auto states = Play(dungeon, Destroy);
		EXPECT_EQ(dungeon.State() == Destroy, mayFall);
		EXPECT_THAT(states, testing::Not(Contains(InBossScene)));
	}
	DungeonDummy dummy(Host);
	// A DungeonDummy can't be played: entering or stepping it has to throw before combat starts.
	EXPECT_THROW(Play(Enter(dummy), InCombat), TavroException);
}

TEST_F(DungeonsTest, ManyFightTheWorldBoss)
{
	Host.Answers = false;
	DungeonWorldBoss dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("cave")));
	dungeon.CharacterId = "ann";
	// Maximum and present HP, so the boss comes into the fight with half of its HP gone.
	dungeon.InitBossHP(20'000'000, 10'000'000);
	Enter(dungeon);
	EXPECT_THAT(Play(dungeon, InCombat), ElementsAre(Exploration, EnterStage, InBossScene, EnterCombat));
	Unit &boss = *dungeon.CurStage()->MonsterList[0];
	EXPECT_EQ(boss.CurHP, 10'000'000);
	// The table of the world boss says level 200, but the boss is expected at 10, which is also
	// the members' level.
	EXPECT_EQ(boss.Level, 10u);

	// Of the 300,000 HP that the boss lost, other parties dealt 260,000.
	dungeon.OnWorldBossDamage(9'700'000, 40'000);
	// That is 10,000,000 less 260,000. The party's own 40,000 aren't taken off here, because its
	// hits lower the boss's HP directly.
	EXPECT_EQ(boss.CurHP, 9'740'000);
	// The boss may have summoned a monster.
	dungeon.CurStage()->MonsterList.push_back(std::make_shared<Monster>(dungeon));
	// The pool fell by another 100,000 since the last message, none of it by this party. It must
	// come off the boss and not off the monster that now ends the list.
	dungeon.OnWorldBossDamage(9'600'000, 0);
	EXPECT_EQ(boss.CurHP, 9'640'000);
	dungeon.CurStage()->MonsterList.pop_back();
	// A pool at 0 doesn't end this fight yet: by the same reckoning, 9,600,000 more from others
	// leave the boss here 40,000 HP. The further million in the next message is more than that, so
	// others finish it.
	dungeon.OnWorldBossDamage(0, 0);
	EXPECT_EQ(dungeon.State(), InCombat);
	dungeon.OnWorldBossDamage(-1'000'000, 0);
	EXPECT_EQ(dungeon.State(), FinishStageByOther);
	Play(dungeon, Win);
	// The fight tells two results, one for the party's own fight and one for the boss's death.
	EXPECT_THAT(Host.Told, ElementsAre("WorldBoss won", "WorldBossDead won"));
}

TEST_F(DungeonsTest, ReportsOfDamageLeaveOutWhatImmunityStopped)
{
	Host.Answers = false;
	DungeonWorldBoss dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("cave")));
	dungeon.InitBossHP(1'000'000, 1'000'000);
	Enter(dungeon);
	Play(dungeon, InCombat);
	Unit &boss = *dungeon.CurStage()->MonsterList[0];
	// The log of a step is built by hand, so the score can be checked with one hit of each sort
	// and no fight.
	DungeonLogNode step;
	auto &tick = step.Make<TickLogNode>();
	const auto hit = [&](const Unit &target, float damage, bool isImmune) {
		auto &node = step.Make<DamageSkillCompLogNode>();
		node.TargetId = target.ObjectId;
		node.CasterId = dungeon.CharList[0]->ObjectId;
		node.Damage = damage;
		node.IsImmune = isImmune;
		tick.AddChild(node);
	};
	hit(boss, 100.9f, false);
	hit(boss, 5000, true);
	hit(*dungeon.CharList[0], 70, false);
	// The hit of 100.9 counts as 100, cut off and not rounded. The immune hit and the one on a
	// party member add nothing.
	EXPECT_EQ(SharedBossScore(dungeon, &tick, false).Damage, 100);
}

// Two members fight in dungeons of their own against one pool of HP in the record. Rift carries
// damage and arrivals from one dungeon to the other.
TEST_F(DungeonsTest, ARiftIsOnePoolForAllMembers)
{
	const auto record = MakeRiftRecord();
	for(const char *key : {"warrior", "rogue", "mage", "druid"})
		World.Add<GameData::SkillInfoSpec>(std::string("skill.rift.") + key + ".buff.1", "skillType: 'Passive'");

	Rift rift;
	// A second request by the same member is refused, and nobody gets in before OpenRift has been
	// given the record.
	EXPECT_TRUE(rift.JoinRift("ann", "key", Host));
	EXPECT_FALSE(rift.JoinRift("ann", "key", Host));
	EXPECT_FALSE(rift.OnJoinRift("ann", nullptr, Host));
	ASSERT_TRUE(rift.OpenRift(record));
	EXPECT_FALSE(rift.InitRift(nullptr));
	EXPECT_EQ(record->maxHp, 18000);
	// Raised from 18,000 so that the pool outlasts the 30 seconds of fighting below, until the
	// test empties it by hand.
	record->curHp = record->maxHp = 100'000'000;
	rift.JoinRift("bob", "key", Host);
	ASSERT_TRUE(rift.OnJoinRift("ann", nullptr, Host));
	// Bob is still outside when Ann's arrival is passed on.
	EXPECT_TRUE(rift.UpdateState("bob", Now).empty());
	// Ann's arrival leaves the queue before bob gets in, so it doesn't turn up in the steps
	// counted below.
	rift.ClearPartyMemberEnterQueue();
	ASSERT_TRUE(rift.OnJoinRift("bob", nullptr, Host));
	const auto ann = rift.GetDungeon("ann"), bob = rift.GetDungeon("bob");
	// One buff for each member, chosen by class and in the order of joining: ann is the warrior
	// and bob the rogue.
	EXPECT_THAT(bob->PartyBuffList, ElementsAre(UidOf("skill.rift.warrior.buff.1"), UidOf("skill.rift.rogue.buff.1")));

	std::map<std::string, int64_t> relayed;
	int entered = 0;
	// Steps one member's dungeon and sums up what its log says of the party: damage by listener
	// and source, and the number of arrivals. Steps without a combat log are passed over.
	const auto step = [&](const std::string &id) {
		for(const auto &record : rift.UpdateState(id, Now + 1)) {
			std::vector<CumulativeDamageLogNode *> damages;
			std::vector<PartyMemberDungeonEnterLogNode *> arrivals;
			if(record->CombatLogNode) {
				record->CombatLogNode->GetCombatLogNodesInChildren(damages);
				record->CombatLogNode->GetCombatLogNodesInChildren(arrivals);
			}
			for(const auto *node : damages)
				relayed[id + " hears of " + node->DBId] += node->Damage;
			entered += int(arrivals.size());
		}
	};
	// The order matters. Both members step before the queue is cleared, so that both hear of an
	// arrival, and the pool is brought up to date after both have dealt their damage.
	for(int i = 0; i < 100; ++i, Now += 300) {
		step("ann");
		step("bob");
		rift.ClearPartyMemberEnterQueue();
		rift.OnUpdateRiftInfo();
	}
	// Bob's arrival, heard once in each of the two dungeons.
	EXPECT_EQ(entered, 2);
	// Two entries mean that nobody hears of their own damage. The size has to be checked before
	// the lookups below, since operator[] would add a missing key.
	EXPECT_EQ(relayed.size(), 2u);
	EXPECT_GT(relayed["ann hears of bob"], 0);
	EXPECT_GT(relayed["bob hears of ann"], 0);
	// What the pool lost is exactly what the two dealt, and both copies of the boss show the HP
	// that is left.
	EXPECT_EQ(record->maxHp - record->curHp, int64_t(record->characters[0].damage + record->characters[1].damage));
	EXPECT_EQ(ann->CurStage()->MonsterList[0]->CurHP, record->curHp);
	EXPECT_EQ(bob->CurStage()->MonsterList[0]->CurHP, record->curHp);

	// When one member empties the pool, all win.
	record->curHp = 0;
	rift.OnUpdateRiftInfo();
	EXPECT_EQ(ann->State(), FinishStageByOther);
	// One step leads from FinishStageByOther to Win. After the completion, three more steps are
	// enough for Rift to let go of the dungeon.
	for(const char *id : {"ann", "bob"}) {
		step(id);
		EXPECT_EQ(rift.GetDungeon(id)->State(), Win);
		rift.OnRiftDungeonCompleted(id);
		for(int i = 0; i < 3; ++i, Now += 300)
			step(id);
		EXPECT_FALSE(rift.GetDungeon(id));
	}
	EXPECT_FALSE(record->characters[0].isChallenging);
	EXPECT_EQ(record->characters[0].tryCount, 1u);
	// Ann's dungeon is gone by now, so the stop ends in a complaint and not in an exception.
	rift.OnRiftDungeonStop("ann");
	EXPECT_THAT(TestWorld::Complaints, Contains("invalid Rift Dungeon State"));
	// More than 2000 ms must lie between two updates. The refused call doesn't restart the wait,
	// or the one a millisecond later would fail too.
	EXPECT_TRUE(rift.UpdateRiftInfo(Now));
	EXPECT_FALSE(rift.UpdateRiftInfo(Now + 2000));
	EXPECT_TRUE(rift.UpdateRiftInfo(Now + 2001));
	EXPECT_TRUE(rift.IsOver(record->endTimestamp + 1));
}

TEST_F(DungeonsTest, TwoPartiesMeetInTheArena)
{
	DungeonArena dungeon(Host);
	dungeon.Random.SetSeed(1);
	dungeon.CharacterId = "ann";
	dungeon.TargetId = "bob";
	const auto make = [&](size_t member, CombatSideType side) {
		UnitPtr unit = dungeon.CreateCharacter(*Host.Members[member]);
		unit->CombatSideType = side;
		return unit;
	};
	EXPECT_FALSE(dungeon.EnterArena({make(0, CombatSideType::Player)}, {}));
	const auto first = dungeon.EnterArena({make(0, CombatSideType::Player)}, {make(1, CombatSideType::Enemy)});
	ASSERT_TRUE(first);
	EXPECT_GT(first->CurTick, 0u);
	// One enemy was given, and companions fill that side up to four as well. They must take over
	// its CombatSideType.
	EXPECT_EQ(static_cast<const SharedArena &>(*first->SharedInstance).SharedEnemies.size(), 4u);
	for(const UnitPtr &enemy : dungeon.EnemyList)
		EXPECT_EQ(enemy->CombatSideType, CombatSideType::Enemy);
	EXPECT_THAT(Play(dungeon, EnterCombat), ElementsAre(Exploration, Exploring));
	// The 28 steps of 300 ms make 8.4 seconds before EnterCombat.
	EXPECT_EQ(Steps.size(), 28u);
	EXPECT_THAT(Play(dungeon, Destroy), ElementsAre(EnterCombat, InCombat, FinishStage, RewardCompleted));
	EXPECT_EQ(Host.Told.size(), 1u);
	EXPECT_THAT(Host.Told[0], HasSubstr("Arena"));
}

TEST_F(DungeonsTest, SuddenDeathDoublesAndDoubles)
{
	// Opens up the combat clock, so that the test can jump in time without a fight.
	struct Clocked : DungeonArena {
		using DungeonArena::DungeonArena;
		void SetCombatTick(uint64_t tick) { _curCombatTick = tick; }
	} dungeon(Host);
	// From 30 seconds of combat on the damage doubles, and again every 10 seconds: 30,000 gives 2
	// and 40,000 gives 4. Doubling on up to 10,000,000 would pass the range of a float, so the
	// factor stops at 2147483647.
	const std::pair<uint64_t, float> cases[] = {{29'999, 1}, {30'000, 2}, {39'999, 2}, {40'000, 4}, {10'000'000, 2147483647}};
	for(const auto &[tick, factor] : cases) {
		DamageSkillCompLogNode node;
		node.Damage = 10;
		dungeon.SetCombatTick(tick);
		dungeon.ApplyDungeonFeature(node);
		EXPECT_EQ(node.Damage, 10 * factor) << tick;
	}
}

TEST_F(DungeonsTest, TheTutorialStopsToExplain)
{
	// Two stages and three pauses, found by prefix and number. The middle pause has a command that
	// isn't known, so Load complains about it and goes on.
	World.Add<GameData::TutorialDungeonInfoSpec>(
	    "lesson", "isSolo: true pausePrefix: 'pause' pauseCount: 3 stagePrefix: 'lesson' stageCount: 2");
	// The second uid names no monster. Levels go by the place in the finished list, so the second
	// entry of MonsterList has level 20.
	World.Add<GameData::TutorialStageInfoSpec>("lesson.1", "monsterUids: @rat monsterUids: @nobody monsterUids: @king "
	                                                       "monsterLevels: 10 monsterLevels: 20 monsterLevels: 30 isSolo: true");
	World.Add<GameData::TutorialStageInfoSpec>("lesson.2", "monsterUids: @ogre monsterLevels: 1 isBossScene: true");
	World.Add<GameData::GuidePauseInfoSpec>("pause.1", "pauseCommand: 'PauseCommand_Dungeon' stepCount: 1 param0: 'EnterCombat' "
	                                                   "nextGuideUid: 11");
	World.Add<GameData::GuidePauseInfoSpec>("pause.2", "pauseCommand: 'PauseCommand_Nothing' stepCount: 1");
	// Fires at the second matching event, as its stepCount is 2.
	World.Add<GameData::GuidePauseInfoSpec>("pause.3",
	                                        "pauseCommand: 'PauseCommand_UnitFSM' stepCount: 2 param0: 'Actioning' "
	                                        "param1: 'OnEnter' pauseTargetType: 'PauseTarget_Knight' nextGuideUid: 12");
	DungeonTutorial dungeon(Host);
	dungeon.Random.SetSeed(1);
	// The party is ann alone. The first stage is solo and adds nobody, while the second isn't and
	// fills the party up to four.
	const std::vector<UnitPtr> party = {Host.CreateUnitList(dungeon)[0]};
	dungeon.SetOwner(party[0].get());
	ASSERT_TRUE(dungeon.Load(UidOf("lesson")));
	EXPECT_THAT(TestWorld::Complaints, Contains("Invalid pause command type (PauseCommand_Nothing)"));
	dungeon.EnterDungeon(party, 0);

	Play(dungeon, [&] { return dungeon.IsPause(); });
	EXPECT_EQ(dungeon.CharList.size(), 1u);
	EXPECT_EQ(dungeon.CurStage()->MonsterList[1]->Level, 20u);
	ASSERT_TRUE(Steps.back()->PauseLogNode);
	EXPECT_EQ(Steps.back()->PauseLogNode->NextGuideUid, 11u);
	// The type belongs to the pause that comes next, pause.3, and not to the one that has just
	// stopped the dungeon. After the last pause it is None.
	EXPECT_EQ(dungeon.GetPauseTargetType(), PauseTargetType::PauseTarget_Knight);
	const size_t steps = Steps.size();
	// Five seconds go by without a single step, because the dungeon stands still until Resume.
	Play(
	    dungeon, [] { return false; }, 5);
	EXPECT_EQ(Steps.size(), steps);

	dungeon.Resume();
	Play(dungeon, [&] { return dungeon.IsPause(); });
	// The event came from a unit during the step.
	ASSERT_TRUE(Steps.back()->PauseLogNode);
	EXPECT_EQ(Steps.back()->PauseLogNode->NextGuideUid, 12u);
	EXPECT_EQ(dungeon.GetPauseTargetType(), PauseTargetType::PauseTarget_None);

	dungeon.Resume();
	const auto states = Play(dungeon, Destroy);
	EXPECT_EQ(dungeon.State(), Destroy);
	EXPECT_THAT(states, Contains(InBossScene));
	EXPECT_EQ(dungeon.CharList.size(), 4u);
	// The tutorial went through both of its stages without telling the host a result.
	EXPECT_TRUE(Host.Told.empty());
}

TEST_F(DungeonsTest, PausesCountTheUnitsThatTheyMean)
{
	DungeonAdventure dungeon(Host);
	const UnitPtr ann = Host.CreateUnitList(dungeon)[0];
	// The code is 1 higher when the unit's DbId is the given id, 35 against 34. Without a unit it
	// is 0.
	EXPECT_EQ(PauseComp::GetTargetCode(ann.get(), "ann"), 35);
	EXPECT_EQ(PauseComp::GetTargetCode(ann.get(), ""), 34);
	EXPECT_EQ(PauseComp::GetTargetCode(nullptr, "ann"), 0);
	PauseComp step;
	step.Command = PauseCommandType::PauseCommand_Dungeon;
	step.Params[0] = 30;
	// StepCount isn't set yet, so this match neither fires nor counts. If it counted, the next one
	// would already be the second.
	EXPECT_FALSE(step.CheckCondition(nullptr, "", {30}));
	step.StepCount = 2;
	EXPECT_FALSE(step.CheckCondition(nullptr, "", {30}));
	// Extra or different arguments are no match, but they don't undo the match before them either,
	// so one more is enough.
	EXPECT_FALSE(step.CheckCondition(nullptr, "", {30, 1, 1}));
	EXPECT_FALSE(step.CheckCondition(nullptr, "", {20}));
	EXPECT_TRUE(step.CheckCondition(nullptr, "", {30}));
	// A pause fires once; the same event does nothing afterwards.
	EXPECT_FALSE(step.CheckCondition(nullptr, "", {30}));

	// A unit that leaves a state, or enters it with another kind of skill, is not the one that is meant.
	PauseComp strike;
	strike.Command = PauseCommandType::PauseCommand_UnitFSM;
	strike.StepCount = 1;
	std::ranges::copy(std::array{5, 1, 2}, strike.Params);
	// Each set is wrong in one place. None of them uses up the single count, so the right event
	// still fires after them.
	for(const auto &args : {std::array{4, 1, 2}, {5, 2, 2}, {5, 1, 3}})
		EXPECT_FALSE(strike.CheckCondition(ann.get(), "", {args[0], args[1], args[2]})) << testing::PrintToString(args);
	EXPECT_TRUE(strike.CheckCondition(ann.get(), "", {5, 1, 2}));
}

TEST_F(DungeonsTest, CompanionsTakeEmptyPlaces)
{
	DungeonAdventure dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	Enter(dungeon);
	// Class and id of the units in order: "1ann" is a member, while "3" is a companion, which has
	// no DbId.
	const auto classes = [&] {
		std::string text;
		for(const UnitPtr &unit : dungeon.CharList)
			text += std::to_string(unit->ClassType) + (unit->DbId.empty() ? "" : unit->DbId) + " ";
		return text;
	};
	EXPECT_EQ(classes(), "1ann 2bob 3 4 ");
	const TavroPosition place = dungeon.CharList[0]->Position;
	dungeon.LeaveDungeon("nobody");
	// Companions have an empty DbId, so an empty id must not send one of them away.
	dungeon.LeaveDungeon("");
	dungeon.LeaveDungeon("ann");
	// The companion that steps in has ann's class and index, and stands at her X position.
	EXPECT_EQ(classes(), "1 2bob 3 4 ");
	EXPECT_EQ(dungeon.CharList[0]->Position.X, place.X);
	// The last character can't leave.
	dungeon.LeaveDungeon("bob");
	EXPECT_EQ(classes(), "1 2bob 3 4 ");
	// The host heard of one change: the departures that were refused told it nothing.
	ASSERT_EQ(Host.Reliefs.size(), 1u);
	EXPECT_EQ(Host.Reliefs[0].first, dungeon.CharList[0].get());
	EXPECT_FALSE(dungeon.AddExternalSkill(0, 1));
	EXPECT_FALSE(dungeon.AddExternalSkill(1, 0));
}

TEST_F(DungeonsTest, CompanionsMirrorOnlyADeckThatWasTakenUp)
{
	struct : Listener {
		bool HasDecks = true;
		std::unique_ptr<Deck> GetPersonalDeck(Unit &unit) override
		{
			auto deck = std::make_unique<Deck>();
			deck->CharacterId = unit.DbId;
			deck->ActiveSkills.assign(4, Skill::Create(UidOf("slash"), unit));
			return HasDecks ? std::move(deck) : nullptr;
		}
	} host;
	host.Members = Host.Members;
	DungeonAdventure dungeon(host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	Enter(dungeon);
	// The order counts. In the second round ann keeps the four skills of the first, since no deck
	// came to replace them. The companion ends up without skills, because it mirrors a deck that
	// is taken up in the same update and not the skills that ann still has.
	for(const bool hasDecks : {true, false}) {
		host.HasDecks = hasDecks;
		dungeon.UpdateCharacters(false);
		EXPECT_EQ(dungeon.CharList[0]->ActiveSkills.size(), 4u);
		EXPECT_EQ(dungeon.CharList[3]->ActiveSkills.empty(), !hasDecks);
	}
}

TEST_F(DungeonsTest, DecksComeFromTheRecords)
{
	auto bob = std::make_shared<SharedMemberInfo>(*Host.Members[1]);
	bob->skills = {{}, {}};
	bob->skills[0].uid = bob->skills[1].uid = UidOf("slash.item");
	bob->skills[0].baseUid = bob->skills[1].baseUid = UidOf("slash.base");
	// This record belongs to another character, so bob's deck has to ignore it.
	bob->skills[0].characterId = "somebody";
	bob->skills[1].characterId = "bob";
	bob->skills[1].level = 7;
	// Of several records of one skill line the highest level counts, then the highest grade.
	World.Add<GameData::SkillInfoSpec>("slash.2", "skillType: 'Active'");
	World.Add<GameData::SkillItemSpec>("slash.item.2", "skillUid: @slash.2 baseUid: @slash.base");
	// The record made above has level 7 too but no grade set, so slash.item.2 wins by its grade.
	// The last one has the best grade and still loses, as its level is 6.
	for(const auto &[item, level, grade] : {std::tuple{"slash.item.2", 7u, 2u}, {"slash.item", 6u, 3u}}) {
		SharedSkillInfo record = bob->skills[1];
		record.uid = UidOf(item);
		record.level = level;
		record.grade = grade;
		bob->skills.push_back(record);
	}
	DungeonAdventure dungeon(Host);
	bob->skillSlots.emplace_back().slotDbId = "slot";
	bob->skillSlots[0].mastery = 300;
	// These are base uids, each standing for a skill line. The 0 and the unknown uid fall away,
	// which leaves two skills. The slot id set below gives its mastery of 300 to the first skill
	// alone.
	bob->characterSetting.Place.skillUids = {UidOf("slash.base"), 0, UidOf("unknown"), UidOf("slash.base")};
	bob->characterSetting.Place.slotIds[0] = "slot";
	Host.Members[1] = bob;
	const UnitPtr unit = Host.CreateUnitList(dungeon)[1];
	ASSERT_EQ(unit->ActiveSkills.size(), 2u);
	EXPECT_EQ(unit->ActiveSkills[0]->Level(), 7u);
	EXPECT_EQ(unit->ActiveSkills[0]->Def.Uid, UidOf("slash.2"));
	EXPECT_EQ(Host.CreateSkillFromItem(static_cast<Character &>(*unit), UidOf("slash.base"))->Def.Uid, UidOf("slash.2"));
	EXPECT_EQ(unit->ActiveSkills[0]->Actor.Mastery, 300u);
	EXPECT_EQ(unit->ActiveSkills[1]->Actor.Mastery, 0u);

	// The leader's loadout decides the others' skills. A member that isn't in it uses its own loadout.
	auto ann = std::make_shared<SharedMemberInfo>(*Host.Members[0]);
	// Bob's place in ann's loadout has no skills, so with ann as leader he gets none, though his
	// own loadout would give him two.
	ann->characterSoloPartySetting.Places[2].characterId = "bob";
	Host.Members[0] = ann;
	// An empty place in a deck is a null pointer. The deck keeps its size of four, so the skills
	// have to be counted one by one.
	const auto count = [](const std::unique_ptr<Deck> &deck) {
		return std::count_if(deck->ActiveSkills.begin(), deck->ActiveSkills.end(),
		                     [](const auto &skill) { return skill != nullptr; });
	};
	EXPECT_EQ(count(Host.GetSoloPartyDeck("ann", *unit)), 0);
	EXPECT_EQ(count(Host.GetSoloPartyDeck("bob", *unit)), 2);
	EXPECT_EQ(Host.GetSoloPartyDeck("ann", *unit)->ActiveSkills.size(), 4u);
}

TEST_F(DungeonsTest, MembersAreMadeFromTheServersMessages)
{
	DBSchema::DBCharacter character;
	character.set_dbid("ann");
	character.set_uid(5);
	character.set_nickname("Ann");
	character.SetSTMaxHP(12);
	character.add_experttalents(77);
	character.set_skinuid(9);
	// Some fields change their form on the way: the stat for MaxHP lands in StatPoints[0], and the
	// number of the skin becomes text.
	const auto info = FromMessage<SharedCharInfo>(character);
	EXPECT_EQ(info.dbId, "ann");
	EXPECT_EQ(info.uid, 5u);
	EXPECT_EQ(info.nickname, "Ann");
	EXPECT_EQ(info.StatPoints[0], 12);
	EXPECT_THAT(info.expertTalents, ElementsAre(77));
	EXPECT_EQ(info.skinUid, "9");
	DBSchema::DBCharacterSoloPartySetting setting;
	// The numbers in the setters' names are the indexes: character1 is Places[1] and its skill2 is
	// skillUids[2].
	setting.set_character1id("bob");
	setting.set_character1skill2uid(3);
	const auto places = FromMessage<SharedPartySettingInfo>(setting).Places;
	EXPECT_EQ(places[1].characterId, "bob");
	EXPECT_EQ(places[1].skillUids[2], 3u);
}

TEST_F(DungeonsTest, APartyKnowsWhenSomebodyCameOrWent)
{
	Party party;
	EXPECT_FALSE(party.AddOrUpdate(std::make_shared<SharedMemberInfo>()));
	for(const auto &member : Host.Members)
		EXPECT_TRUE(party.AddOrUpdate(std::make_shared<SharedMemberInfo>(*member)));
	EXPECT_TRUE(party.IsPartyUpdated());
	party.OnPartyUpdated();
	// Fresh data for somebody who is already in is no change of the party, though it moves the
	// entry to the end of the list.
	party.AddOrUpdate(std::make_shared<SharedMemberInfo>(*Host.Members[0]));
	EXPECT_FALSE(party.IsPartyUpdated());
	EXPECT_EQ(party.MemberInfos().back()->character->dbId, "ann");
	// A removal counts as a change even when nobody has that id, while the number of members stays
	// at 2.
	party.RemoveMember("nobody");
	EXPECT_TRUE(party.IsPartyUpdated());
	EXPECT_EQ(party.MemberCount(), 2);
}

TEST_F(DungeonsTest, BrokenStagesAreRefused)
{
	World.Add<GameData::InstanceLabyrinthInfoSpec>("short", "bossUids: @king bossUids: @king bossLevels: 10");
	World.Add<GameData::InstanceLabyrinthInfoSpec>("spare", "bossUids: @king bossLevels: 10 bossLevels: 10");
	World.Add<GameData::InstanceMineInfoSpec>("long", "bossUids: @king bossLevels: 10 bossLevels: 10");
	World.Add<GameData::InstanceBastionInfoSpec>("unknown", "bossUids: @nobody");
	World.Add<GameData::InstanceRiftInfoSpec>("empty", "");
	World.Add<GameData::InstanceBastionInfoSpec>("quiet", "");
	World.Add<GameData::AdventureStageInfoSpec>("uneven", "minionUids: @rat");
	World.Add<GameData::AdventureStageInfoSpec>("gap", "minionUids: @nobody minionUids: @rat minionLevels: 10 minionLevels: 20");
	DungeonAdventure dungeon(Host);
	// The last value is the number of monsters, or -1 when no stage comes back. The rules differ
	// by class: one boss with two levels passes in the labyrinth and fails in the mine, an unknown
	// uid fails a bastion but is skipped among an adventure's minions, and a bastion may have no
	// bosses where a rift may not.
	const std::tuple<ObjectClass, const char *, int> cases[] = {
	    {ObjectClass::StageInstanceLabyrinth, "short", -1}, {ObjectClass::StageInstanceLabyrinth, "spare", 1},
	    {ObjectClass::StageInstanceMine, "long", -1},       {ObjectClass::StageInstanceBastion, "unknown", -1},
	    {ObjectClass::StageInstanceRift, "empty", -1},      {ObjectClass::StageInstanceBastion, "quiet", 0},
	    {ObjectClass::StageAdventureMinion, "uneven", -1},  {ObjectClass::StageAdventureMinion, "gap", 1},
	    {ObjectClass::StageInstanceChapter, "missing", -1}, {ObjectClass::StageInstance, "any", -1}};
	for(const auto &[type, key, monsters] : cases) {
		const auto stage = Stage::Load(dungeon, type, UidOf(key));
		EXPECT_EQ(stage ? int(stage->MonsterList.size()) : -1, monsters) << key;
	}
	// The unknown minion uses up no level: the rat stands second in the table and gets the first
	// level, 10.
	EXPECT_EQ(Stage::Load(dungeon, ObjectClass::StageAdventureMinion, UidOf("gap"))->MonsterList[0]->Level, 10u);

	// The formation goes by the number of monsters, so six rats use base.6. It has one position,
	// and too few positions are an exception and not just a refused stage.
	World.Add<GameData::ArtFormationInfoSpec>("art_formation.base.6", "monsterPositions: '[[1, 2]]'");
	World.Add<GameData::InstanceBastionInfoSpec>("crowd", "bossUids: @rat bossUids: @rat bossUids: @rat bossUids: @rat "
	                                                      "bossUids: @rat bossUids: @rat");
	EXPECT_THROW(Stage::Load(dungeon, ObjectClass::StageInstanceBastion, UidOf("crowd")), TavroException);
	EXPECT_FALSE(dungeon.Load(UidOf("nowhere")));
	// The answer for an empty record is -1, which can't be mixed up with a pool that has run down
	// to 0.
	EXPECT_EQ(Rift::GetRiftMonsterHP({}), -1);
	DungeonInstance instance(Host);
	EXPECT_FALSE(instance.Load(nlohmann::json{{"characterId", "ann"}}));
}

TEST_F(DungeonsTest, AStoppedDungeonStaysStopped)
{
	DungeonWorldBoss boss(Host);
	ASSERT_TRUE(boss.Load(UidOf("cave")));
	boss.InitBossHP(1000, 1000);
	Play(Enter(boss), InBossScene);
	// The stop comes during the boss scene.
	Play(
	    boss, [] { return false; }, 1);
	// From here on the dungeon runs in Destroy, and after thirty more seconds there is still just
	// one report.
	boss.OnWorldBossDungeonStop();
	EXPECT_THAT(Play(
	                boss, [] { return false; }, 30),
	            ElementsAre(Destroy));
	EXPECT_THAT(Host.Told, ElementsAre("WorldBoss lost"));

	// A stopped arena fight counts as the target's win.
	DungeonArena arena(Host);
	arena.CharacterId = "ann";
	arena.TargetId = "bob";
	arena.IsWin = true;
	arena.OnArenaDungeonStop();
	Host.AnswerReports(arena);
	EXPECT_EQ(Host.Told.back(), "Arena lost");
}

TEST_F(DungeonsTest, AWaitLastsUntilTheHostHasTheData)
{
	struct : Listener {
		// Accepts says whether a request is taken at all, and IsDone whether its data has come.
		// Asked keeps the last request.
		bool Accepts = true, IsDone = false;
		std::vector<RequestParam> Asked;
		bool RequestData(const std::string &, const std::vector<RequestParam> &params, const char *) override
		{
			Asked = params;
			return Accepts;
		}
		bool IsRequestCompleted() override { return IsDone; }
	} slow;
	slow.Members = Host.Members;
	DungeonAdventure dungeon(slow), refused(slow);
	ASSERT_TRUE(dungeon.Load(UidOf("road")) && refused.Load(UidOf("road")));
	// The two minutes run out without the data, and the dungeon is still waiting in Exploration.
	EXPECT_THAT(Play(Enter(dungeon), EnterStage), ElementsAre(Exploration));
	EXPECT_EQ(dungeon.State(), Exploration);
	ASSERT_EQ(slow.Asked.size(), 5u);
	EXPECT_EQ(slow.Asked[0].RequestKey, "ann");
	EXPECT_EQ(slow.Asked[4].RequestType, RedisRequestType::RoomDeckInfo);
	slow.IsDone = true;
	// The host doesn't answer the result, so the dungeon asks to be destroyed.
	Play(dungeon, [&] { return slow.IsDestroyed; });
	// Play steps through the fixture's Host, while this dungeon reports to the other one, so the
	// result stays open and the state remains Win.
	EXPECT_EQ(dungeon.State(), Win);
	EXPECT_TRUE(slow.IsDestroyed);
	// A request that isn't accepted is an error, unlike one that takes long.
	slow.Accepts = false;
	EXPECT_THROW(Play(Enter(refused), EnterStage), TavroException);
}

TEST_F(DungeonsTest, AnExternalSkillActsUntilItIsRemoved)
{
	// A basePercent of -0.25 takes a quarter off, so an attack speed of 1000 becomes 750.
	World.Add(R"(passive swift: passiveType: 'Stat' passiveSubType: 'ST_AttackSpeed' basePercent: -0.25
	             effect wind: onPassive: @swift
	             skill wind.passive: skillType: 'External' -> FriendAll wind)");
	World.Add<GameData::LevelInfoSpec>("structure_level.0", "maxHP: 1");
	DungeonAdventure dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("road")));
	ASSERT_TRUE(dungeon.AddExternalSkill(UidOf("wind.passive"), 1));
	// Reads the speed at the end of a fight, while the skill still acts, and goes on to
	// Exploration so that the next call gets a fight of its own.
	const auto speedInNextFight = [&] {
		Play(dungeon, InCombat);
		Play(dungeon, FinishStage);
		const int64_t speed = dungeon.CharList[0]->AttackSpeed();
		Play(dungeon, Exploration);
		return speed;
	};
	Enter(dungeon);
	EXPECT_EQ(speedInNextFight(), 750);
	EXPECT_TRUE(dungeon.RemoveExternalSkill(UidOf("wind.passive")));
	EXPECT_EQ(speedInNextFight(), 1000);
}

TEST_F(DungeonsTest, ADealerIsRelievedByAClassThatThePartyLacks)
{
	// The third member's class, and the classes once the rogue has left.
	for(const auto &[third, classes] : {std::pair{2, "1324"}, {3, "1234"}}) {
		Host.Members.resize(2);
		auto cid = std::make_shared<SharedMemberInfo>();
		cid->character = std::make_shared<SharedCharInfo>(*Host.Members[0]->character);
		cid->character->dbId = "cid";
		cid->character->uid = UidOf("character.pc.", third);
		Host.Members.push_back(cid);
		// Bob's level differs from the others', which shows whether the companions' level still
		// takes him into account after he has left.
		for(const auto &member : Host.Members)
			member->character->level = member->character->dbId == "bob" ? 10 : 20;
		DungeonAdventure dungeon(Host);
		ASSERT_TRUE(dungeon.Load(UidOf("road")));
		const ObjectId bob = Enter(dungeon).CharList[1]->ObjectId;
		dungeon.LeaveDungeon("bob");
		std::string found;
		for(const UnitPtr &unit : dungeon.CharList)
			found += std::to_string(unit->ClassType);
		// With cid as a second member of class 2, the other dealer class, 3, comes in at bob's
		// index. With cid as class 3 the order stays 1234, and the host is told of no newcomer.
		EXPECT_EQ(found, classes);
		EXPECT_EQ(Host.Reliefs.back(), std::pair(third == 2 ? dungeon.CharList[1].get() : nullptr, bob));
		// Companions match those who remain, even when nobody replaces the leaver.
		EXPECT_EQ(dungeon.CharList[3]->Level, 20u);
	}
}

TEST_F(DungeonsTest, DamageToTheWorldBossAddsUpWhileAReportIsOutstanding)
{
	Host.Answers = false;
	DungeonWorldBoss dungeon(Host);
	ASSERT_TRUE(dungeon.Load(UidOf("cave")));
	constexpr int64_t hp = 100'000'000;
	dungeon.InitBossHP(hp, hp);
	Play(Enter(dungeon), InCombat);
	const Unit &boss = *dungeon.CurStage()->MonsterList[0];
	Play(dungeon, [&] { return boss.CurHP < hp - 100'000; });
	// While the first report is unanswered no second one is sent, and the damage dealt meanwhile
	// is saved up.
	ASSERT_EQ(Host.Damages.size(), 1u);
	// Answers with a pool that this party alone has lowered, which makes way for the next report.
	dungeon.OnWorldBossDamage(hp - Host.Damages[0], Host.Damages[0]);
	Play(dungeon, [&] { return Host.Damages.size() == 2; });
	// The second report holds what was dealt since the first, so nothing is lost or counted twice.
	// at() throws if that report never came.
	EXPECT_EQ(Host.Damages[0] + Host.Damages.at(1), hp - boss.CurHP);

	// The formation depends on the number of mages.
	for(const UnitPtr &unit : dungeon.CharList)
		unit->ClassType = GameData::CT_Warrior;
	std::string formations;
	// The key is read before the unit becomes a mage, so the loop sees 0, 1, 2 and 3 mages, which
	// gives the formations 2, 1, 3 and 1.
	for(const UnitPtr &unit : dungeon.CharList) {
		formations += dungeon.GetFormationKey(dungeon.CharList).back();
		unit->ClassType = GameData::CT_Mage;
	}
	EXPECT_EQ(formations, "2131");
}

TEST_F(DungeonsTest, AnAffixActsOnTheMonsters)
{
	World.Add(R"(passive swift: passiveType: 'Stat' passiveSubType: 'ST_AttackSpeed' basePercent: -0.25
	             effect wind: onPassive: @swift
	             skill wind.passive: -> EnemyAll wind)");
	DungeonInstance dungeon(Host);
	LoadInstance(dungeon, GameData::DCT_Chapter, "chapter.1", {UidOf("wind.passive")});
	Play(Enter(dungeon, "chapter.1"), FinishStage);
	// The king's 1600 less a quarter. The skill aims at EnemyAll, which for an affix means the
	// monsters.
	EXPECT_EQ(dungeon.CurStage()->MonsterList[0]->AttackSpeed(), 1200);
}

TEST_F(DungeonsTest, ARiftBuffsThePartyAndItsEnragedBossHealsThePool)
{
	// Clears the fixture's tables so that AddWorld can fill them with other values. The heroes get
	// 3,000,000 HP to live past the minute after which the boss uses its skill.
	GameDataManager::Instance().EmptyTables();
	World.Add(R"(passive swift: passiveType: 'Stat' passiveSubType: 'ST_AttackSpeed' basePercent: -0.25
	             effect wind: onPassive: @swift
	             skill skill.rift.warrior.buff.1: skillType: 'Passive' onPassive { targetType: 'FriendAll' skillCompUid: @wind }
	             active mend: onActiveType: 'HealAtkFactor' baseAmount: 50000)");
	AddWorld(3'000'000, "onActive { targetType: 'Self' skillCompUid: @mend }");
	const auto record = MakeRiftRecord();
	Rift rift;
	rift.JoinRift("ann", "key", Host);
	ASSERT_TRUE(rift.OpenRift(record));
	// Set after OpenRift, which puts in HP of its own, and before ann joins the fight.
	record->curHp = record->maxHp = 100'000'000;
	ASSERT_TRUE(rift.OnJoinRift("ann", nullptr, Host));
	const auto dungeon = rift.GetDungeon("ann");
	// What is left plus the damage dealt exceeds the maximum by the amount healed: with 80 of 100
	// left after 30 damage, 10 were healed.
	const auto healed = [&] { return record->curHp + int64_t(record->characters[0].damage) - record->maxHp; };
	// Stops at the first heal, or after 400 steps of 300 ms, which is two minutes.
	for(int i = 0; i < 400 && !healed(); ++i) {
		rift.UpdateState("ann", Now += 300);
		rift.OnUpdateRiftInfo();
	}
	EXPECT_EQ(dungeon->CharList[0]->AttackSpeed(), 750);
	EXPECT_GE(healed(), 50'000);
	// The heal has to come between 60 and 63 seconds of combat.
	EXPECT_NEAR(double(dungeon->CurCombatTick()), 61'500, 1'500);
}

} // namespace
} // namespace Tavro
