#include "EndToEnd/Relay.h"
#include "Players/BarePlayer.h"
#include "Players/FirstSteps.h"
#include "Players/Veteran.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Engine/Device/Device.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroTime.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

using namespace Protocol;

/// Faults of servers and connections, and interruptions of the game, during the first fight.
struct ConnectionTest : testing::Test {
	ConnectionTest()
	{
		Player.BeforeAnswer = [this](const std::string &path) {
			if(path == "/character/select")
				for(auto &[id, hero] : Player.Server.Game.Ledger.Heroes)
					ShowAround(hero);
		};
		PlayToFirstHero(Player, "Hilde", "Bramwell");
		WaitForFight();
	}
	~ConnectionTest() override { EXPECT_EQ(World::failures, _failures); }

	static UserManager &User() { return *UserManager::Instance(); }
	static Ref<CombatViewManager> View()
	{
		return CombatSceneRoot::Instance ? CombatSceneRoot::Instance->CombatViewManager() : nullptr;
	}
	StandIn::CombatServer &Combat() { return *Player.Server.Game.Combat; }
	/// Waits until steps of the fight arrive and are shown.
	void WaitForFight()
	{
		Player.WaitForScene(SceneType::Combat);
		WaitFor(DungeonState::Exploration);
		WaitFor(DungeonState::InCombat);
	}
	void WaitFor(DungeonState state, float seconds = 120)
	{
		Player.WaitUntil(
		    NamesOf<DungeonState>().NameOf(int(state)), [=] { return View() && View()->PreviousDungeonState() == state; },
		    seconds);
	}
	bool IsAsked() { return Player.CanTap("BtnDualYes"); }
	void WaitForQuestion()
	{
		Player.WaitUntil("the question", [this] { return IsAsked(); });
		EXPECT_THAT(Player.Words(), testing::HasSubstr("The connection was lost"));
	}
	/// Waits for the restarted game, and continues with the same hero.
	void ComeBack()
	{
		Player.WaitForScene(SceneType::Launcher);
		Player.Tap("SurimakCI");
		SignIn(Player, "Hilde");
		Player.WaitForScene(SceneType::CharacterSelect);
		Player.Tap("CharacterStartButton");
	}

	/// Requests so far, by path.
	AutoPlayer Player{PackedWorld()};

private:
	const int _failures = World::failures;
};

TEST_F(ConnectionTest, ALostConnectionComesBack)
{
	const Ref<CombatViewManager> view = View();
	int &starts = Player.Asked["/adventure/start"];
	EXPECT_EQ(starts, 1);
	EXPECT_EQ(Combat().Arrivals, 1);

	// The client reconnects automatically, and the fight goes on, as does the chat on the chosen channel.
	DungeonManager::Instance().ChangeChattingChannel(2);
	Player.Run(.5f);
	Combat().HangUp();
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 2; });
	Player.Run(2);
	EXPECT_FALSE(IsAsked());
	EXPECT_EQ(View(), view);
	DungeonManager::Instance().GetChattingChannelList();
	WaitFor(DungeonState::Exploration);
	EXPECT_EQ(User().ChannelIndex(), 2);
	EXPECT_EQ(starts, 2);

	// The server is gone: after one attempt the player is asked once.
	const int port = std::exchange(Player.Server.Game.CombatPort, 1);
	Combat().HangUp();
	WaitForQuestion();
	EXPECT_EQ(starts, 3);
	for(const bool isPaused : {true, false, true, false}) {
		Device::Get().SetPaused(isPaused);
		Player.Run(.2f);
	}
	Player.Tap("BtnDualYes");
	WaitForQuestion();
	EXPECT_EQ(starts, 4);
	Player.Server.Game.CombatPort = port;
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 3; });
	Player.Run(2);
	EXPECT_FALSE(IsAsked());
	WaitFor(DungeonState::Exploration);
	WaitFor(DungeonState::InCombat);

	// After three failed retries the game restarts.
	Player.Server.Game.CombatHost = "gone.invalid";
	Combat().HangUp();
	for(int i = 0; i < 3; ++i) {
		WaitForQuestion();
		Player.Tap("BtnDualYes");
	}
	Player.WaitForScene(SceneType::Launcher);
	Player.Server.Game.CombatHost = "127.0.0.1";
	ComeBack();
	WaitForFight();
	EXPECT_EQ(Combat().Arrivals, 4);
}

TEST_F(ConnectionTest, ASilentServerIsGivenUp)
{
	Relay relay(Player);
	Combat().HangUp();
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 2; });
	WaitFor(DungeonState::Exploration);
	int &starts = Player.Asked["/adventure/start"];
	EXPECT_EQ(starts, 2);

	relay.IsSilent = true;
	Player.Run(55);
	EXPECT_EQ(starts, 2);
	Player.WaitUntil(
	    "a new connection", [&] { return starts == 3; }, 10);
	// Nobody answers there, either.
	Player.Run(25);
	EXPECT_FALSE(IsAsked());
	WaitForQuestion();

	relay.IsSilent = false;
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 3; });
	WaitFor(DungeonState::Exploration);
}

TEST_F(ConnectionTest, RefusalsAreNoDeadEnd)
{
	// The combat server refuses the player.
	Combat().Refuses = TavroErrorCode::TooManyJoinUser;
	Combat().HangUp();
	WaitForQuestion();
	Combat().Refuses = TavroErrorCode::Success;
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 2; });
	Player.Run(2);

	// The game server refuses to name a combat server.
	Player.Refusals["/adventure/start"] = ResponseInfo::ER_PARTY_NOT_EXISTS;
	Combat().HangUp();
	WaitForQuestion();
	Player.Refusals.clear();
	Player.Tap("BtnDualYes");
	Player.Tap("BtnDone");
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 3; });
	// The game server's answer names no combat server.
	Player.Refusals["/adventure/start"] = ResponseInfo::ER_OK;
	Combat().HangUp();
	WaitForQuestion();
	Player.Refusals.clear();
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 4; });

	// The boss can be called again after a refusal.
	WaitFor(DungeonState::Exploration);
	Player.Refusals["/adventure/challengestart"] = ResponseInfo::ER_CANNOT_ENTER_DUNGEON;
	CombatSceneRoot::Instance->AdventureChallengeStart();
	Player.Tap("BtnDone");
	Player.Refusals.clear();
	Player.Tap("ChallengeButton");
	Player.WaitUntil("the boss", [] { return DungeonManager::Instance().IsChallenging(); });

	// After a refusal, the character selection works again.
	SettingManager::RestartGame();
	Combat().Refuses = TavroErrorCode::TooManyJoinUser;
	ComeBack();
	WaitForQuestion();
	Player.Tap("BtnDualNo");
	Player.Run(1);
	Player.Tap("CharacterStartButton");
	WaitForQuestion();
	Combat().Refuses = TavroErrorCode::Success;
	// The first request for mail and news blocks touches.
	Player.Run(2);
	Player.Tap("BtnDualYes");
	Player.WaitForScene(SceneType::Combat);
	Player.Run(3);
	EXPECT_FALSE(IsAsked());
	EXPECT_EQ(Combat().Arrivals, 5);
}

TEST_F(ConnectionTest, WhoGoesOfflineWhileSettingOutIsAskedOnce)
{
	SettingManager::RestartGame();
	const int port = std::exchange(Player.Server.Game.CombatPort, 1);
	Player.AfterAnswer = [](const std::string &path) { Device::Get().IsNetworkReachable &= path != "/adventure/start"; };
	ComeBack();
	WaitForQuestion();
	EXPECT_FALSE(Player.CanTap("BtnDone"));
	Player.AfterAnswer = nullptr;
	Device::Get().IsNetworkReachable = true;
	Player.Server.Game.CombatPort = port;
	Player.Tap("BtnDualYes");
	WaitForFight();
}

TEST_F(ConnectionTest, AnotherPartyIsAnotherRoom)
{
	BarePlayer friendly{Player.Server, {}};
	ReqUserSignUp signUp;
	signUp.SetNickname("Corvin");
	friendly.Ask(signUp);
	ReqUserSignIn signIn;
	signIn.SetNickname("Corvin");
	friendly.Token = friendly.Ask(signIn).Token();
	ReqCharacterNew birth;
	birth.SetUid(UidOf("character.pc.1"));
	birth.SetNickname("Corvin");
	ReqCharacterSelect select;
	select.SetCharacterId(friendly.Ask(birth).Character().Dbid());
	const std::string partyId = friendly.Ask(select).Party().Dbid();

	ReqPartyJoin join;
	join.SetCharacterId(User().CharacterId);
	join.SetPartyId(partyId);
	NetworkManager::Instance().SendRequest(join);
	Player.WaitUntil("the new room", [&] { return Combat().Arrivals == 2; });
	Player.Run(5);
	EXPECT_EQ(Combat().Arrivals, 2);
	EXPECT_EQ(Player.Asked["/adventure/start"], 1);
	EXPECT_EQ(User().RoomId(), partyId);
	WaitForFight();
	EXPECT_EQ(User().ViewPartyId, partyId);
}

TEST_F(ConnectionTest, AReconnectMayLeadToAnotherRoom)
{
	BarePlayer friendly{Player.Server, {}};
	const std::string partyId = friendly.Begin("Corvin", "Corvin").PartyId();
	// The player joins from another device while this one is offline.
	Player.BeforeAnswer = [&](const std::string &path) {
		if(path != "/adventure/start")
			return;
		ReqPartyJoin join;
		join.SetCharacterId(User().CharacterId);
		join.SetPartyId(partyId);
		BarePlayer{Player.Server, Player.Server.Game.Ledger.Accounts.at(User().UserId).State.Token()}.Ask(join);
	};
	Combat().HangUp();
	Player.WaitUntil("the new room", [&] { return Combat().Arrivals == 2; });
	Player.BeforeAnswer = nullptr;
	WaitForFight();
	EXPECT_EQ(User().RoomId(), partyId);
	EXPECT_EQ(Combat().Arrivals, 2) << "the new room is joined once";
}

TEST_F(ConnectionTest, AReconnectFromTownLeavesThePlayerThere)
{
	Player.Tap("TerritoryButton");
	Player.WaitForScene(SceneType::Lobby);
	Player.Run(1);
	Combat().HangUp();
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 2; });
	Player.Run(.5f);
	EXPECT_THAT(Player.Words(), testing::HasSubstr(TextDataManager::GetText("lang.network.server.success")));
	EXPECT_EQ(TavroSceneManager::Instance().CurrentSceneType, SceneType::Lobby);
}

TEST_F(ConnectionTest, TheQuestionIsSeenWhereverThePlayerIs)
{
	const int port = Player.Server.Game.CombatPort;
	const auto loseServer = [&] {
		Player.Server.Game.CombatPort = 1;
		Combat().HangUp();
		WaitForQuestion();
	};
	// The village was being loaded when the question came.
	loseServer();
	TavroSceneManager::Instance().LoadScene(SceneType::Lobby, Scene::Additive);
	Player.WaitForScene(SceneType::Lobby);
	WaitForQuestion();

	// The loading screen waits for a fight that doesn't come.
	SettingManager::RestartGame();
	Player.Server.Game.CombatPort = port;
	ComeBack();
	Player.WaitUntil("the fight's scene", [] { return TavroSceneManager::Instance().IsLoadingFight(); });
	loseServer();
	Player.Server.Game.CombatPort = port;
	Player.Tap("BtnDualYes");
	WaitForFight();
}

TEST_F(ConnectionTest, NoRewardIsLostOrTakenTwice)
{
	const auto &hero = *Player.Server.Game.Ledger.FindHero(User().CharacterId);
	const auto gold = [&] { return hero.State.Character().Gold(); };
	const int64_t before = gold();
	Player.Lost = "/adventure/stagefinish";
	Player.WaitUntil(
	    "the end of the stage", [this] { return Player.Asked[Player.Lost] == 1; }, 120);
	const int64_t after = gold();
	EXPECT_GT(after, before);
	Player.WaitUntil("the notice", [this] { return Player.CanTap("BtnDone"); });
	Player.Lost.clear();
	Player.Tap("BtnDone");
	ComeBack();
	WaitForFight();
	EXPECT_GE(gold(), after);
	EXPECT_EQ(User().CurrentCharacter()->Gold(), gold());
}

TEST_F(ConnectionTest, WhoComesBackSeesThePresent)
{
	// In the background the game stands still, while the fight goes on at the server.
	Device::Get().SetPaused(true);
	Player.Frame();
	for(int i = 0; i < 600; ++i) {
		DeviceClock::Advance(std::chrono::milliseconds(100));
		Player.Server.Update();
	}
	Device::Get().SetPaused(false);
	// Missed steps are played faster, or skipped.
	Player.Run(1);
	DungeonManager &fights = DungeonManager::Instance();
	EXPECT_LT(fights.LogCount(DungeonType::Adventure), 60) << "of 200";
	Player.WaitUntil(
	    "the present",
	    [&] {
		    return ElapsedMs(TavroTime::UtcNowULong(), fights.LastLog(DungeonType::Adventure)->CurTick) < 1000 &&
		           fights.LogCount(DungeonType::Adventure) < 10;
	    },
	    20);
	EXPECT_EQ(Combat().Arrivals, 1);

	// No network for a while.
	Device::Get().IsNetworkReachable = false;
	Combat().HangUp();
	Player.Tap("BtnDone");
	Player.Run(1);
	Device::Get().IsNetworkReachable = true;
	Player.Tap("BtnDone");
	Player.WaitUntil("the way back", [&] { return Combat().Arrivals == 2; });
	Player.Run(2);

	// The game is restarted while it connects: that connection has no effect any more.
	Combat().HangUp();
	Player.WaitUntil("a new connection", [this] { return Player.Asked["/adventure/start"] == 3; });
	SettingManager::RestartGame();
	Player.Run(5);
	EXPECT_EQ(TavroSceneManager::Instance().CurrentSceneType, SceneType::Login);
	EXPECT_EQ(Combat().Arrivals, 2);
	Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
	SignIn(Player, "Hilde");
	Player.WaitForScene(SceneType::CharacterSelect);
	Player.Tap("CharacterStartButton");
	WaitForFight();
}

} // namespace
} // namespace Tavro
