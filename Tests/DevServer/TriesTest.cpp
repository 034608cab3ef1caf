#include "HeadlessTest.h"

#include "DevServer/Requests/Tries.h"
#include "Rules/Instances.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace Protocol;

/// A hero before the places outside the adventure.
struct TriesTest : HeadlessTest {
	template <class Request> Request Make()
	{
		Request request;
		request.SetCharacterId(Hero.Id());
		return request;
	}
	DBSchema::DBInstanceProcess StartLabyrinth()
	{
		auto start = Make<ReqInstanceStart>();
		start.SetInstanceSettingId(Hero.State.InstanceLabyrinths().at(0).Dbid());
		start.set_instancedungeontype(GameData::DCT_Labyrinth);
		return Ask(start).InstanceProcess();
	}

	void OnGains(const ResInstanceFinish &gains) { ToldGems = gains.Character().BlueGem(); }
	int64_t ToldGems = 0;

	StandIn::Hero &Hero = *Server.Game.Ledger.FindHero(Begin("Hilde").Character().Dbid());
	const std::shared_ptr<TavroClientConnection> Link = Join(Hero.Id());
};

TEST_F(TriesTest, APriceThatLedToNoFightIsGivenBackOnce)
{
	const auto match = Ask(Make<ReqArenaMatch>());
	DBSchema::DBRiftStone &stone = *Hero.State.AddRiftStones();
	stone.SetUid(UidOf("rift_stone.fire.1"));
	stone.SetCount(1);
	auto open = Make<ReqInstanceRiftOpen>();
	open.SetRiftStoneUid(stone.Uid());
	Ask(open);
	GameData::RiftMemberInfo &member = Hero.State.MutableInstanceRifts()->at(0).MutableMemberInfo()->at(0);
	// The third try costs gems.
	member.SetTryCount(2);

	std::vector<TavroErrorCode> joins;
	const auto note = [&](TavroErrorCode code, const std::string &, const std::string &, const std::string &, const auto &) {
		joins.push_back(code);
	};
	Link->OnJoinWorldBoss = {this, note};
	Link->OnJoinRift = {this, note};
	Link->OnJoinArena = {this, note};
	const std::tuple<const char *, std::function<std::string()>, std::function<void(const std::string &)>> places[] = {
	    {"world boss",
	     [&] {
		     auto start = Make<ReqInstanceWorldBossStart>();
		     start.SetInstanceSettingId(Hero.State.InstanceWorldBosses().at(0).Dbid());
		     return Ask(start).DungeonKey();
	     },
	     [&](const std::string &key) { Link->CS_JOIN_WORLD_BOSS("", Hero.Id(), key); }},
	    {"rift",
	     [&] {
		     auto start = Make<ReqInstanceRiftStart>();
		     start.SetInstanceSettingId(Hero.State.InstanceRifts().at(0).Dbid());
		     return Ask(start).DungeonKey();
	     },
	     [&](const std::string &key) { Link->CS_JOIN_RIFT("", Hero.Id(), key); }},
	    {"arena",
	     [&] {
		     auto start = Make<ReqArenaStartBattle>();
		     start.SetDungeonKey(match.DungeonKey());
		     return Ask(start).DungeonKey();
	     },
	     [&](const std::string &key) { Link->CS_JOIN_ARENA("", Hero.Id(), key, ""); }}};
	const auto owned = [&] {
		int chances = Hero.Arena.ArenaInfo().ChanceCount() - int(member.TryCount());
		for(const DBSchema::DBInstanceProcess &run : Hero.State.InstanceProcesses())
			chances -= run.WorldBossTryCount();
		return std::pair(chances, Hero.State.Character().BlueGem());
	};
	NetworkManager::Instance().RegisterPacketHandler(static_cast<TriesTest *>(this), &TriesTest::OnGains);
	for(const auto &[place, start, join] : places) {
		const auto before = owned();
		start();
		const auto after = owned();
		EXPECT_NE(after, before) << place;
		start();
		EXPECT_EQ(owned(), after) << place;
		for(int look = 0; look < 2; ++look) {
			Ask(Make<ReqInstanceCheck>());
			EXPECT_EQ(owned(), before) << place;
		}
		EXPECT_EQ(ToldGems, place == std::string("rift") ? before.second : 0);
		ToldGems = 0;
		joins.clear();
		join(start());
		RunUntil([&] { return !joins.empty(); }, 5);
		Ask(Make<ReqInstanceCheck>());
		Ask(Make<ReqCharacterSelect>());
		EXPECT_EQ(owned(), after) << place;
		EXPECT_THAT(joins, testing::ElementsAre(TavroErrorCode::Success)) << place;
		// The connection is lost, and he starts again.
		start();
		if(place == std::string("world boss"))
			EXPECT_GT(owned().second, after.second) << "what he has done there is rewarded";
		else
			EXPECT_EQ(owned(), after) << place;
		Ask(Make<ReqInstanceCheck>());
		ToldGems = 0;
	}
	// The answer to the start may have been on its way for long.
	const auto &[place, start, join] = places[0];
	const std::string key = start();
	Ask(Make<ReqCharacterSelect>());
	joins.clear();
	join(key);
	RunUntil([&] { return !joins.empty(); }, 5);
	EXPECT_THAT(joins, testing::ElementsAre(TavroErrorCode::InstanceInvalidDungeonInfo));
}

TEST_F(TriesTest, AFightIsRewardedOnceThoughItsPlayerWasGone)
{
	Hero.State.MutableCharacter()->SetLevel(60);
	const DBSchema::DBInstanceProcess run = StartLabyrinth();
	Link->CS_JOIN_INSTANCE2("", Hero.Id(), run.DungeonSettingId(), run.DungeonUid(), run.StageUid(), run.DungeonType(),
	                        run.Grade(), run.Level(), 0, 0, 0, 0);
	const auto hasCome = [&](auto state) { return [&, state] { return Hero.Tries.at(run.DungeonSettingId()).State == state; }; };
	ASSERT_TRUE(RunUntil(hasCome(StandIn::Hero::Try::Joined), 5));
	Link->Disconnect();
	auto finish = Make<ReqInstanceFinish>();
	finish.SetInstanceProcessId(run.Dbid());
	EXPECT_FALSE(Ask(finish).HasInstanceProcess());
	EXPECT_EQ(Refused, ResponseInfo::ER_OK) << "it is only undecided";
	// The fight goes on when he can't start again.
	auto retry = Make<ReqInstanceStart>();
	retry.SetInstanceSettingId(run.DungeonSettingId());
	Ask(retry);
	EXPECT_EQ(Refused, ResponseInfo::ER_CANNOT_FIND_INSTANCE);
	ASSERT_TRUE(RunUntil(hasCome(StandIn::Hero::Try::Won), 300));
	// Another fight may follow.
	auto duel = Make<ReqArenaStartBattle>();
	duel.SetDungeonKey(Ask(Make<ReqArenaMatch>()).DungeonKey());
	Ask(duel);
	const ResInstanceFinish result = Ask(finish), again = Ask(finish);
	EXPECT_GT(result.ResourceChange().AncientCoin().Delta(), 0);
	EXPECT_EQ(result.InstanceProcess().DungeonFloor(), 2);
	EXPECT_EQ(again.ResourceChange().AncientCoin().Delta(), 0);
	EXPECT_EQ(again.InstanceProcess().DungeonFloor(), 2);

	// Nobody asks for the results of the next floors.
	const auto win = [&] { Hero.Tries.at(StartLabyrinth().DungeonSettingId()).State = StandIn::Hero::Try::Won; };
	win();
	win();
	EXPECT_EQ(Hero.State.InstanceProcesses().at(0).DungeonFloor(), 3);
	// He sees on the map what has become of them.
	EXPECT_EQ(Ask(Make<ReqInstanceCheck>()).InstanceProcess().at(0).DungeonFloor(), 4);
	win();
	DeviceClock::Advance(std::chrono::hours(3 * 24));
	const int64_t coins = Hero.State.Character().AncientCoin(), more = Ask(Make<ReqCharacterSelect>()).Character().AncientCoin();
	EXPECT_GT(more, coins);
	EXPECT_EQ(Ask(Make<ReqCharacterSelect>()).Character().AncientCoin(), more);
	// The server may end before he comes back, and in the middle of a fight.
	const int chances = Ask(Make<ReqArenaInfo>()).ArenaInfo().ChanceCount();
	win();
	Ask(duel);
	Hero.Tries.at(duel.DungeonKey()).State = StandIn::Hero::Try::Joined;
	const auto file = std::filesystem::temp_directory_path() / "tavro-tries";
	std::filesystem::remove(file);
	{
		StandIn::DevServer other(PackedWorld());
		other.Keep(file);
		other.Game.Ledger = Server.Game.Ledger;
	}
	StandIn::Ledger ledger;
	ASSERT_TRUE(ledger.Load(file));
	EXPECT_GT(ledger.FindHero(Hero.Id())->State.Character().AncientCoin(), more);
	EXPECT_EQ(ledger.FindHero(Hero.Id())->Arena.ArenaInfo().ChanceCount(), chances);
	std::filesystem::remove(file);
}

TEST_F(TriesTest, BelowTheLastFloorOfALabyrinthLiesTheNext)
{
	const std::string id = StartLabyrinth().DungeonSettingId();
	Hero.State.MutableInstanceProcesses()->at(0).SetStageUid(UidOf("instance_labyrinth.1.15"));
	Hero.Tries.at(id).State = StandIn::Hero::Try::Won;
	const DBSchema::DBInstanceProcess run = StartLabyrinth();
	EXPECT_EQ(run.DungeonFloor(), 16);
	EXPECT_EQ(run.StageUid(), UidOf("instance_labyrinth.2.1"));
	EXPECT_EQ(run.DungeonUid(), UidOf("instance_dungeon.labyrinth.2"));
}

TEST_F(TriesTest, ADragonFightThatOutlastsTheDayIsRanked)
{
	auto start = Make<ReqInstanceWorldBossStart>();
	start.SetInstanceSettingId(Hero.State.InstanceWorldBosses().at(0).Dbid());
	StandIn::Hero::Try &fight = Hero.Tries[Ask(start).DungeonKey()];
	fight.State = StandIn::Hero::Try::Joined;
	DeviceClock::Advance(std::chrono::hours(12));
	EXPECT_EQ(Ask(Make<ReqMailList>()).Mails().size(), 0);
	Hero.State.MutableInstanceProcesses()->at(0).AddWorldBossDamages(500);
	fight.State = StandIn::Hero::Try::Lost;
	EXPECT_EQ(Ask(Make<ReqMailList>()).Mails().size(), 1);
}

} // namespace
} // namespace Tavro
