#include "PlayerTest.h"

#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/Dungeon/DungeonProxyServer.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Character.h"
#include "SocketConnection/BinaryPacketTranslator.h"
#include "SocketConnection/MainThreadDispatcher.h"
#include "SocketConnection/PacketFields.h"
#include "SocketConnection/TavroPacketId.h"
#include "Utils/TavroException.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace Tavro {
namespace {

/// A warrior and a mage in a party, in the packed world.
class FightsOnTheDevice : public PlayerTest {
protected:
	FightsOnTheDevice()
	{
		GameDataManager::Instance().LoadLocalGameDataFilesFromPath(PackedWorld() + "/GameData", 1);
		SignIn([](Protocol::ResCharacterSelect &answer) {
			for(const auto &[id, uid] : {std::pair{"C1", "character.pc.1"}, {"C2", "character.pc.3"}}) {
				DBCharacter &character = *answer.AddMemberInfo()->MutableCharacter();
				character.SetDbid(id);
				character.SetUid(UidOf(uid));
				character.SetLevel(10);
			}
			for(const char *line : {"cleave", "bash", "wall"}) {
				DBSkill &skill = *answer.AddSkills();
				skill.SetDbid(line);
				skill.SetCharacterId("C1");
				skill.SetUid(Item(line));
				skill.SetBaseUid(Item(line));
			}
			*answer.MutableMemberInfo()->at(0).MutableSkills() = answer.Skills();
			answer.MutableCharacterSetting()->SetSkill0Uid(Item("cleave"));
			answer.MutableCharacterSoloPartySetting()->SetCharacter1Id("C1");
			answer.MutableCharacterSoloPartySetting()->SetCharacter1Skill0Uid(Item("bash"));
			answer.MutableCharacterCoPartySetting()->SetCharacter0Id("C1");
			answer.MutableCharacterCoPartySetting()->SetCharacter0Skill0Uid(Item("wall"));
		});
	}
	static uint64_t Item(const char *line) { return UidOf("skill_item.warrior.", line, ".fire.1"); }

	nlohmann::json Settings = {{"characterId", "C1"},
	                           {"dungeonId", ""},
	                           {"dungeonUid", UidOf("instance_dungeon.test.1")},
	                           {"stageUid", UidOf("instance_chapter.chapter2.1")},
	                           {"dungeonType", 5},
	                           {"grade", 1},
	                           {"level", 1},
	                           {"affix", nullptr}};
	struct : DungeonProxyLocal {
		using DungeonProxyLocal::FindDungeon;
	} Proxy;
};

TEST_F(FightsOnTheDevice, TakeTheSavedLoadoutsAndTheStones)
{
	const auto join = [&]() -> Character & {
		Proxy.JoinInstance("", "C1", Settings);
		return dynamic_cast<Character &>(*Proxy.FindDungeon(DungeonType::Instance)->CharList.at(0));
	};
	Character &warrior = join();
	ASSERT_EQ(warrior.ActiveSkills.size(), 1u);
	EXPECT_EQ(warrior.ActiveSkills[0]->DbId, "bash");
	EXPECT_EQ(Proxy.GetPersonalDeck(warrior)->ActiveSkills[0]->DbId, "cleave");
	EXPECT_EQ(Proxy.GetCoPartyDeck(warrior)->ActiveSkills[0]->DbId, "wall");
	EXPECT_EQ(Proxy.GetUnitName(DungeonType::Instance, "C1"), warrior.Name());
	// The mage is in no loadout of the player's, and gets none of the warrior's skills.
	for(const UnitPtr &unit : warrior.Dungeon.CharList)
		if(unit->DbId == "C2") {
			EXPECT_TRUE(unit->ActiveSkills.empty());
		}

	const auto *spec = *GameDataManager::GetDataList<GameData::BindingStoneInfoSpec>().begin();
	const int64_t without = warrior.GetStat(spec->StatType());
	const auto stone = std::make_shared<DBBindingStone>();
	stone->SetUid(spec->Uid());
	stone->SetLevel(1);
	User().BindingStones = {stone};
	EXPECT_EQ(join().GetStat(spec->StatType()), without + int64_t(spec->StatValue()));

	const int64_t critDmg = join().CritDmg();
	User().MemberInfos[0]->MutableAlmanacStat()->SetSTCritDmg(7);
	EXPECT_EQ(join().CritDmg(), critDmg + 7);

	EXPECT_THROW(Proxy.UpdateState(DungeonType::Rift), TavroException);
}

TEST_F(FightsOnTheDevice, ATestMayBeFoughtAloneAndInHaste)
{
	Settings["buffEndTimestamp"] = Now + Hour;
	Proxy.JoinTest(Settings, false);
	const Dungeon &dungeon = *Proxy.FindDungeon(DungeonType::Test);
	ASSERT_EQ(dungeon.CharList.size(), 1u);
	EXPECT_EQ(dungeon.CharList[0]->DbId, "C1");
	EXPECT_TRUE(Proxy.FindDungeon(DungeonType::Test)->RemoveExternalSkill(UidOf("skill.common.haste.1")));
}

TEST_F(FightsOnTheDevice, AnAdventureMakesNoStepsWhileItIsPaused)
{
	Proxy.JoinAdventure("room", "C1", false);
	EXPECT_EQ(Proxy.GetUnit("C2")->ClassType, GameData::CT_Mage);
	Dungeon &dungeon = *Proxy.FindDungeon(DungeonType::Adventure);
	dungeon.UpdateState(Now);
	Proxy.Pause();
	EXPECT_TRUE(Proxy.IsPause());
	EXPECT_TRUE(dungeon.UpdateState(Now + 1000).empty());
	Proxy.Resume();
	EXPECT_FALSE(dungeon.UpdateState(Now + 2000).empty());
}

TEST_F(FightsOnTheDevice, AStepIsShownASecondAfterItWasMade)
{
	for(const auto &[age, isDue] : {std::pair{999, false}, {1000, true}, {-5000, true}}) {
		const auto step = std::make_shared<DungeonLogNode>();
		step->CurTick = TavroTime::UtcNowULong() - uint64_t(int64_t(age));
		step->SharedInstance = std::make_shared<SharedArena>();
		FightFeed &feed = *Proxy.Feed(DungeonType::Adventure);
		feed.Clear();
		feed.Snapshot = std::make_shared<SharedDungeon>();
		feed.Push({step});
		EXPECT_EQ(Proxy.UpdateState(DungeonType::Adventure) == step, isDue) << age;
		EXPECT_EQ(feed.Snapshot == nullptr, isDue) << "the snapshot of an arena is none for an adventure";
	}
}

using FightsOnTheServer = PlayerTest;

TEST_F(FightsOnTheServer, DoNotWaitForeverForAConnection)
{
	static_cast<LoopbackNetwork &>(Network::Get()).Delay = 1000;
	Run();
	const auto failures = std::make_shared<int>(0);
	User().OnJoinAdventureFailed.Add({failures, [count = failures.get()] { ++*count; }});
	const auto proxy = std::make_shared<DungeonProxyServer>("localhost", 1);
	proxy->JoinAdventure("room", "C1", false);
	proxy->WatchConnection(29, false);
	EXPECT_TRUE(proxy->IsConnecting());
	proxy->WatchConnection(1, false);
	EXPECT_FALSE(proxy->IsConnecting());
	EXPECT_EQ(*failures, 1);
}

TEST_F(FightsOnTheServer, CountTheirPingsAndKeepAliveChecks)
{
	std::shared_ptr<TcpSocket> server;
	BinaryPacketTranslator translator;
	std::vector<int64_t> numbers;
	const auto note = [&](int32_t id, PacketReader in) {
		const auto keep = [&](auto number) {
			in.Read(number);
			numbers.push_back(number);
		};
		if(TavroPacketId(id) == TavroPacketId::Ping)
			keep(int32_t());
		else if(TavroPacketId(id) == TavroPacketId::CheckConnection)
			keep(int64_t());
	};
	const auto door = Network::Get().Listen(0, [&](std::shared_ptr<TcpSocket> socket) {
		server = std::move(socket);
		server->Receive();
		return TcpHandlers{.Received = [&](std::string_view bytes) { translator.OnReceive(bytes, note); }};
	});
	const auto exchange = [this] {
		Run();
		MainThreadDispatcher::Instance().Update();
		Run();
	};
	const auto proxy = std::make_shared<DungeonProxyServer>("localhost", door->Port);
	proxy->JoinAdventure("room", "C1", false);
	exchange();
	proxy->CheckConnection();
	proxy->CheckConnection();
	// An id above 10,000 gets no answer and starts the count anew.
	for(const int32_t id : {5, 10'000, 10'001, 7})
		server->Send(MakePacket(TavroPacketId::Ping, id, std::string()));
	server->Send(MakePacket(TavroPacketId::CheckConnection, int64_t{1000}, std::string()));
	exchange();
	EXPECT_TRUE(proxy->IsCheckPending()) << "the server has answered only the first";
	EXPECT_THAT(numbers, testing::ElementsAre(1000, 1001, 0, 1, 0));
	proxy->ExitAdventure();
	exchange();
}

} // namespace
} // namespace Tavro
