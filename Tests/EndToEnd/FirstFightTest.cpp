#include "DevServer/DevServer.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "SocketConnection/MainThreadDispatcher.h"
#include "SocketConnection/TavroClientConnection.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroLogClient.h"
#include "Utils/Uid.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

using namespace Protocol;

/// A player's side of the line, without screens, against the stand-in servers in the same process. The clock moves by a
/// frame at a time, so an hour of fights takes seconds.
struct FirstFightTest : testing::Test, INetworkUIHandler, Mortal {
	FirstFightTest()
	{
		TavroLog::Initialize(std::make_shared<TavroLogClient>());
		DeviceClock::Stop(DateTime(2026, 5, 1, 12));
		Server.Join(Net);
		NetworkSystem::Instance().RefreshServerUrl(Server.Address());
		NetworkManager::Instance().RefreshServerUrl();
		NetworkManager::Instance().RegisterUIHandler(this);
	}
	~FirstFightTest() override
	{
		DeviceClock::Resume();
		Network::Drop();
	}
	void OnTavroError(const PacketInfo &, ErrorCode code) override { Refused = code; }

	void Frame()
	{
		DeviceClock::Advance(std::chrono::milliseconds(50));
		Server.Update();
		Net.Update(0.05);
		MainThreadDispatcher::Instance().Update();
	}
	bool RunUntil(const auto &isReached, int seconds)
	{
		for(int frame = 0; frame < seconds * 20 && !isReached(); ++frame)
			Frame();
		return isReached();
	}
	/// The answer; empty when the server refuses, which `Refused` tells.
	template <class Request> typename Request::Answer Ask(const Request &request, bool needAuth = true)
	{
		typename Request::Answer answer;
		bool isOver = false;
		Refused = {};
		NetworkManager::Instance().SendRequest(request, {this, [&](const typename Request::Answer &given) { answer = given; }},
		                                       {.NeedAuth = needAuth, .OnEnded = {this, [&](bool) { isOver = true; }}});
		EXPECT_TRUE(RunUntil([&] { return isOver; }, 40));
		return answer;
	}

	LoopbackNetwork &Net = Network::Use<LoopbackNetwork>();
	StandIn::DevServer Server{TAVRO_WORLD};
	ErrorCode Refused{};
};

TEST_F(FirstFightTest, FromSignUpToTheRewardOfTheFirstStage)
{
	ReqUserSignIn signIn;
	signIn.SetNickname("Hilde");
	Ask(signIn, false);
	EXPECT_EQ(Refused, ResponseInfo::ER_USER_NOT_EXISTS);
	ReqUserSignUp signUp;
	signUp.SetNickname("Hilde");
	Ask(signUp, false);
	const ResUserSignIn player = Ask(signIn, false);
	EXPECT_FALSE(player.Token().empty());
	EXPECT_TRUE(player.Characters().empty());

	ReqCharacterNew birth;
	birth.SetUid(UidOf("character.pc.1"));
	birth.SetNickname("힐데");
	const std::string id = Ask(birth).Character().Dbid();
	ReqCharacterSelect select;
	select.SetCharacterId(id);
	const ResCharacterSelect state = Ask(select);
	EXPECT_EQ(state.Skills().size(), 4);
	EXPECT_EQ(state.Equips().size(), 6);
	EXPECT_EQ(state.MemberInfo().size(), 1);
	EXPECT_EQ(state.User().CurrentCharacterId(), id);
	EXPECT_EQ(state.Party().StageUid(), UidOf("adventure_stage.chapter1.1"));

	ReqAdventureStart start;
	start.SetCharacterId(id);
	const ResAdventureStart road = Ask(start);
	ASSERT_FALSE(road.CombatServerInfo().RoomId().empty());

	// The fight: a snapshot to begin with, then a step for every 300 ms.
	std::shared_ptr<SharedDungeon> dungeon;
	std::vector<std::shared_ptr<DungeonLogNode>> steps;
	const auto link = TavroClientConnection::Make();
	link->OnJoinAdventure = {
	    this, [&](TavroErrorCode, const std::string &, const std::string &, auto, auto, auto, auto joined) { dungeon = joined; }};
	link->OnAdventureCombatLog = {
	    this, [&](const std::string &, const auto &nodes) { steps.insert(steps.end(), nodes.begin(), nodes.end()); }};
	link->Connect(road.CombatServerInfo().Host(), int(road.CombatServerInfo().Port()),
	              {this, [&](bool isConnected) {
		               ASSERT_TRUE(isConnected);
		               link->CS_JOIN_ADVENTURE(road.CombatServerInfo().RoomId(), id, 1, road.JoinExistRoom());
	               }});
	ASSERT_TRUE(RunUntil([&] { return dungeon != nullptr; }, 5));
	ASSERT_EQ(dungeon->SharedCharacters.size(), 4u);
	const auto hasPassed = [&](DungeonState state) {
		return [&, state] { return !steps.empty() && steps.back()->DungeonState == state; };
	};
	ASSERT_TRUE(RunUntil(hasPassed(DungeonState::InCombat), 60));
	ASSERT_TRUE(RunUntil(hasPassed(DungeonState::RewardCompleted), 120));
	for(const auto &step : steps)
		EXPECT_EQ(step->DungeonId(), dungeon->objectId);
	// The player sees the party cheer.
	EXPECT_EQ(steps[steps.size() - 2]->DungeonState, DungeonState::Win);

	ReqAdventureStageFinish finish;
	finish.SetCharacterId(id);
	finish.SetStageUid(UidOf("adventure_stage.chapter1.1"));
	const ResAdventureStageFinish reward = Ask(finish);
	EXPECT_GT(reward.Adventure().GoldDelta(), 0);
	EXPECT_EQ(reward.ResourceChange().Gold().Delta(), reward.Adventure().GoldDelta());
	EXPECT_EQ(reward.Character().Gold(), state.Character().Gold() + reward.Adventure().GoldDelta());
	EXPECT_EQ(reward.MemberInfo().size(), 1);
	// Once is enough.
	EXPECT_EQ(Ask(finish).Adventure().GoldDelta(), 0);

	// The boss opens the next stage.
	ReqAdventureChallengeStart challenge;
	challenge.SetCharacterId(id);
	challenge.SetStageUid(finish.StageUid());
	EXPECT_TRUE(Ask(challenge).Success());
	EXPECT_FALSE(Ask(challenge).Success());
	ASSERT_TRUE(RunUntil(
	    [&] { return steps.back()->DungeonState == DungeonState::RewardCompleted && steps.back()->IsChallenging; }, 300));
	ReqAdventureChallengeFinish done;
	done.SetCharacterId(id);
	EXPECT_EQ(Ask(done).Party().StageUid(), UidOf("adventure_stage.chapter1.2"));
}

} // namespace
} // namespace Tavro
