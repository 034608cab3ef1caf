/*
 * Plays whole fights through the client's network layer, from the request that starts one to the
 * reward that ends it. Each test creates a player, joins a room over a combat connection and
 * collects the steps that arrive in callbacks while RunUntil advances the clock. The lambdas write
 * to local variables of the test, so the order is always the same: set the callbacks, send the
 * request or join, run frames, then look at what was collected. Fights are simulated, so their
 * limits are in seconds of the test's clock.
 */
#include "HeadlessTest.h"

#include <nlohmann/json.hpp>

namespace Tavro {
namespace {

using namespace Protocol;
using FirstFightTest = HeadlessTest;

TEST_F(FirstFightTest, FromSignUpToTheRewardOfTheFirstStage)
{
	ReqUserSignIn signIn;
	signIn.SetNickname("Hilde");
	Ask(signIn, false);
	EXPECT_EQ(Refused, ResponseInfo::ER_USER_NOT_EXISTS);
	ReqUserSignUp signUp;
	signUp.SetNickname("Hilde");
	Ask(signUp, false);
	// The same sign-in that was refused above now succeeds. It is sent without authentication
	// because the token comes with this answer.
	const ResUserSignIn player = Ask(signIn, false);
	EXPECT_FALSE(player.Token().empty());
	EXPECT_TRUE(player.Characters().empty());

	ReqCharacterNew birth;
	birth.SetUid(UidOf("character.pc.1"));
	birth.SetNickname("힐데");
	const std::string id = Ask(birth).Character().Dbid();
	ReqCharacterSelect select;
	select.SetCharacterId(id);
	// This answer is a copy from before the fight. The gold check at the end needs it as the
	// starting value.
	const ResCharacterSelect state = Ask(select);
	EXPECT_EQ(state.Skills().size(), 4);
	EXPECT_EQ(state.Equips().size(), 6);
	EXPECT_EQ(state.MemberInfo().size(), 1);
	EXPECT_EQ(state.User().CurrentCharacterId(), id);
	EXPECT_EQ(state.Party().StageUid(), UidOf("adventure_stage.chapter1.1"));

	// The fight: a snapshot to begin with, then a step for every 300 ms.
	const auto link = Join(id);
	// Steps of the whole test pile up here, so the last element is the current state and older
	// fights stay in front of it.
	std::vector<std::shared_ptr<DungeonLogNode>> steps;
	link->OnAdventureCombatLog = {
	    this, [&](const std::string &, const auto &nodes) { steps.insert(steps.end(), nodes.begin(), nodes.end()); }};
	ASSERT_TRUE(Road);
	ASSERT_EQ(Road->SharedCharacters.size(), 4u);
	// Builds a condition for RunUntil. The wanted state is captured by value because the parameter
	// is gone by the time the condition is evaluated; the steps are captured by reference so that
	// new ones are seen.
	const auto hasPassed = [&](DungeonState state) {
		return [&, state] { return !steps.empty() && steps.back()->DungeonState == state; };
	};
	ASSERT_TRUE(RunUntil(hasPassed(DungeonState::InCombat), 60));
	ASSERT_TRUE(RunUntil(hasPassed(DungeonState::RewardCompleted), 120));
	for(const auto &step : steps)
		EXPECT_EQ(step->DungeonId(), Road->objectId);
	// The last steps include the state in which the party cheers.
	EXPECT_EQ(steps[steps.size() - 2]->DungeonState, DungeonState::Win);

	ReqAdventureStageFinish finish;
	finish.SetCharacterId(id);
	finish.SetStageUid(UidOf("adventure_stage.chapter1.1"));
	const ResAdventureStageFinish reward = Ask(finish);
	EXPECT_GT(reward.Adventure().GoldDelta(), 0);
	// The gain is reported in two places and must agree with the balance: 100 gold before and a
	// gain of 30 would have to give 130.
	EXPECT_EQ(reward.ResourceChange().Gold().Delta(), reward.Adventure().GoldDelta());
	EXPECT_EQ(reward.Character().Gold(), state.Character().Gold() + reward.Adventure().GoldDelta());
	EXPECT_EQ(reward.MemberInfo().size(), 1);
	// A second report brings no reward.
	EXPECT_EQ(Ask(finish).Adventure().GoldDelta(), 0);

	// The boss opens the next stage.
	ReqAdventureChallengeStart challenge;
	challenge.SetCharacterId(id);
	challenge.SetStageUid(finish.StageUid());
	EXPECT_TRUE(Ask(challenge).Success());
	// The first challenge is still pending, so the same request is turned down.
	EXPECT_FALSE(Ask(challenge).Success());
	// The steps of the first fight also end in RewardCompleted, so the state alone could be true
	// at once. IsChallenging tells the boss fight from them.
	ASSERT_TRUE(RunUntil(
	    [&] { return steps.back()->DungeonState == DungeonState::RewardCompleted && steps.back()->IsChallenging; }, 300));
	ReqAdventureChallengeFinish done;
	done.SetCharacterId(id);
	EXPECT_EQ(Ask(done).Party().StageUid(), UidOf("adventure_stage.chapter1.2"));
}

TEST_F(FirstFightTest, ANewChapterIsAnotherRoad)
{
	const std::string id = Begin("Bramwell").Character().Dbid();
	// This is the server's own record, not a copy from an answer, so the changes below take effect
	// without a request. They have to be made before Join, which starts the adventure from them.
	ResCharacterSelect &state = Server.Game.Ledger.FindHero(id)->State;
	state.MutableCharacter()->SetLevel(150);
	state.MutableParty()->SetStageUid(UidOf("adventure_stage.chapter1.20"));
	const auto link = Join(id);
	// Kept by value, to compare the road of the next chapter with the one joined here.
	const ObjectId former = Road->objectId;
	std::shared_ptr<SharedDungeon> road;
	ObjectId seen;
	link->OnUpdateDungeonInfo = {this, [&](auto dungeon) { road = dungeon; }};
	// Each step names its road. The new road's id must turn up here as well, which shows that the
	// fight has moved there and not just been announced.
	link->OnAdventureCombatLog = {this, [&](const std::string &, const LogNodes &steps) { seen = steps.back()->DungeonId(); }};
	ReqAdventureChallengeStart challenge;
	challenge.SetCharacterId(id);
	challenge.SetStageUid(UidOf("adventure_stage.chapter1.20"));
	EXPECT_TRUE(Ask(challenge).Success());
	// The new road arrives without a request for it, once the boss fight is over; 300 seconds are
	// at most 6000 frames of 50 ms.
	ASSERT_TRUE(RunUntil([&] { return road != nullptr; }, 300));
	EXPECT_EQ(road->uid, UidOf("adventure_dungeon.2"));
	EXPECT_FALSE(road->objectId == former);
	EXPECT_TRUE(RunUntil([&] { return seen == road->objectId; }, 5));
	ReqAdventureChallengeFinish finish;
	finish.SetCharacterId(id);
	// Stage 20 is the last of its chapter here, so the party goes on to stage 1 of chapter 2 and
	// the chapter changes along with it.
	const ResAdventureChallengeFinish news = Ask(finish);
	EXPECT_EQ(news.Party().ChapterUid(), UidOf("chapter.2"));
	EXPECT_EQ(news.Adventure().MaxStageUid(), UidOf("adventure_stage.chapter2.1"));
}

TEST_F(FirstFightTest, PlacesOffTheRoad)
{
	const std::string id = Begin("Corvin").Character().Dbid();
	const auto link = Join(id);
	// Every kind of place feeds the same two lists, so one helper can wait for any fight, and the
	// joins can be judged together at the end.
	std::vector<std::shared_ptr<DungeonLogNode>> steps;
	std::vector<TavroErrorCode> joins;
	const auto take = [&](const auto &nodes) { steps.insert(steps.end(), nodes.begin(), nodes.end()); };
	link->OnInstanceCombatLog = {this, [&](const std::string &, uint64_t, uint64_t, const auto &nodes) { take(nodes); }};
	link->OnWorldBossCombatLog = {this, [&](const std::string &, const std::string &, const auto &nodes) { take(nodes); }};
	link->OnRiftCombatLog = link->OnWorldBossCombatLog;
	link->OnJoinInstance = {this,
	                        [&](TavroErrorCode code, const std::string &, const std::string &, auto) { joins.push_back(code); }};
	link->OnJoinWorldBoss = {this, [&](TavroErrorCode code, const std::string &, const std::string &, const std::string &, auto) {
		                         joins.push_back(code);
	                         }};
	link->OnJoinRift = link->OnJoinWorldBoss;
	const auto fight = [&] {
		// The steps of the former place end in RewardCompleted too. Without this the wait would be
		// over before the new fight began.
		steps.clear();
		EXPECT_TRUE(RunUntil([&] { return !steps.empty() && steps.back()->DungeonState == DungeonState::RewardCompleted; }, 900));
	};

	ReqInstanceCheck check;
	check.SetCharacterId(id);
	ReqInstanceCloseAndOpen open;
	open.SetCharacterId(id);
	open.SetChapterUid(UidOf("chapter.1"));
	open.set_instancedungeontype(GameData::DCT_Chapter);
	// The chapter and mine dungeons have to be opened first; their ids come from these answers.
	// The labyrinth and bastion are taken from the list of places further down.
	const std::string chapter = Ask(open).InstanceChapter().Dbid();
	open.set_instancedungeontype(GameData::DCT_Mine);
	const std::string mine = Ask(open).InstanceMine().Dbid();
	const ResInstanceCheck places = Ask(check);
	for(const auto &[type, setting] : {std::pair{GameData::DCT_Labyrinth, places.InstanceLabyrinths()[0].Dbid()},
	                                   {GameData::DCT_Bastion, places.InstanceBastions()[0].Dbid()},
	                                   {GameData::DCT_Chapter, chapter},
	                                   {GameData::DCT_Mine, mine}}) {
		ReqInstanceStart start;
		start.SetCharacterId(id);
		start.SetInstanceSettingId(setting);
		start.set_instancedungeontype(type);
		start.SetStageUid(UidOf("instance_mine.chapter1.1"));
		const auto run = Ask(start).InstanceProcess();
		ASSERT_EQ(run.DungeonSettingId(), setting) << Refused;
		// The bastion is joined by the call that takes its parameters as JSON, the others by the
		// one with separate arguments, so both ways in are covered.
		if(type == GameData::DCT_Bastion)
			link->CS_JOIN_INSTANCE("", id,
			                       nlohmann::json({{"characterId", id},
			                                       {"dungeonId", setting},
			                                       {"dungeonUid", run.DungeonUid()},
			                                       {"stageUid", run.StageUid()},
			                                       {"dungeonType", run.DungeonType()},
			                                       {"grade", run.Grade()},
			                                       {"level", run.Level()},
			                                       {"affix", nullptr}})
			                           .dump());
		else
			link->CS_JOIN_INSTANCE2("", id, setting, run.DungeonUid(), run.StageUid(), run.DungeonType(), run.Grade(),
			                        run.Level(), run.Affix1(), run.Affix2(), run.Affix3(), run.Affix4());
		fight();
		// The state before RewardCompleted tells how the fight ended. Either result is accepted
		// here.
		const bool isWin = steps[steps.size() - 2]->DungeonState == DungeonState::Win;
		ReqInstanceFinish finish;
		finish.SetCharacterId(id);
		finish.SetInstanceProcessId(run.Dbid());
		const ResInstanceFinish reward = Ask(finish);
		EXPECT_EQ(reward.InstanceProcess().Dbid(), run.Dbid());
		// Items or resources must be there exactly when the fight was won: a defeat with a reward
		// fails, and so does a victory without one.
		EXPECT_EQ(reward.Items().size() + reward.ResourceChange().ByteSizeLong() > 0, isWin) << type;
	}

	ReqInstanceWorldBossStart boss;
	boss.SetCharacterId(id);
	boss.SetInstanceSettingId(places.InstanceWorldBosses()[0].Dbid());
	link->CS_JOIN_WORLD_BOSS("", id, Ask(boss).DungeonKey());
	fight();
	// The list fetched before the fight still has the boss's full health, and a new check has to
	// show less.
	EXPECT_LT(Ask(check).InstanceWorldBosses()[0].CurrentHp(), places.InstanceWorldBosses()[0].MaxHp());

	// The stone is put straight into the hero's record, since opening a rift takes one that he
	// owns.
	DBSchema::DBRiftStone &stone = *Server.Game.Ledger.FindHero(id)->State.AddRiftStones();
	stone.SetDbid("stone");
	stone.SetUid(UidOf("rift_stone.fire.1"));
	stone.SetCount(1);
	ReqInstanceRiftOpen openRift;
	openRift.SetCharacterId(id);
	openRift.SetRiftStoneUid(stone.Uid());
	ReqInstanceRiftStart rift;
	rift.SetCharacterId(id);
	rift.SetInstanceSettingId(Ask(openRift).InstanceRift().Dbid());
	link->CS_JOIN_RIFT("", id, Ask(rift).DungeonKey());
	fight();

	link->OnArenaCombatLog = link->OnWorldBossCombatLog;
	link->OnJoinArena = {
	    this, [&](TavroErrorCode code, const std::string &, const std::string &, const std::string &, const auto &arena) {
		    joins.push_back(code);
		    EXPECT_EQ(arena->SharedEnemies.size(), 4u);
	    }};
	ReqArenaMatch match;
	match.SetCharacterId(id);
	ReqArenaStartBattle battle;
	battle.SetCharacterId(id);
	// The key from the match starts the battle and is used again to finish it. The join takes the
	// key that the start returns.
	battle.SetDungeonKey(Ask(match).DungeonKey());
	link->CS_JOIN_ARENA("", id, Ask(battle).DungeonKey(), "");
	fight();
	ReqArenaFinishBattle finish;
	finish.SetCharacterId(id);
	finish.SetDungeonKey(battle.DungeonKey());
	// Who wins is left open, so the points may have gone up or down, but they must have moved.
	EXPECT_NE(Ask(finish).ArenaInfo().RankingPoint(), 1000);

	EXPECT_THAT(joins, testing::Each(TavroErrorCode::Success));
	// Four instances, the world boss, the rift and the arena make seven. The count is needed
	// because an empty list would pass the check above.
	EXPECT_EQ(joins.size(), 7u);
}

} // namespace
} // namespace Tavro
