#include "EndToEnd/Overhear.h"
#include "EndToEnd/VisitTest.h"
#include "Players/BarePlayer.h"
#include "Players/FirstSteps.h"
#include "Players/Visits/Town.h"

#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/TavroAudioSource.h"
#include "Client/Managers/VersionManager.h"
#include "Client/SceneManagement/Scenes/CharacterSelectSceneRoot.h"
#include "Client/SceneManagement/Scenes/LoginSceneRoot.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Archeology/ArcheologyLabPopup.h"
#include "Client/UI/Attendance/AttendanceRewardSelectPopup.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Guide/GuideViewPopup.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"
#include "Client/UI/World/MysteryBox.h"
#include "Client/qorn/ResultCode.h"
#include "DevServer/PlatformStandIn.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/ScrollArea.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroFile.h"

#include <fstream>

namespace Tavro {
namespace {

using namespace Protocol;
using testing::HasSubstr;

struct ScenesTest : VisitTest {
	/// Signs in with an existing warrior, and goes to the character selection.
	StandIn::Hero &ComeToSelection()
	{
		StandIn::Hero &hero = BarePlayer{Player.Server}.Begin("Hilde", "Bramwell");
		ComeToTitle();
		SignIn(Player, "Hilde");
		Player.WaitForScene(SceneType::CharacterSelect);
		return hero;
	}
	void ComeToTitle()
	{
		Player.Start();
		Player.Tap("SurimakCI");
		Player.Tap("BtnDualYes");
	}
	/// Whether a voice is playing that outlives its scene.
	static bool HasLastingVoice()
	{
		return std::ranges::any_of(World::FindAll<TavroAudioSource>(), [](const Ref<TavroAudioSource> &source) {
			return source->AudioType == TavroAudioType::Voice && source->Owner().Scene()->Place() == 0;
		});
	}
	/// Whether the hero on the stage reacts to a press and a release at these distances from his middle.
	bool Reacts(Vec2 press, Vec2 release)
	{
		const Ref<LobbyCharacterController> hero = World::Find<LobbyCharacterController>();
		UnitModelResource &model = *hero->Owner().Get<UnitModelResource>();
		model.UnitAnimator()->SetInteger(UnitModelResource::AnimActionType, 0);
		const Vec2 middle =
		    hero->GetTargetCamera()->View().ToScreen(model.Owner().ToWorld(model.GetUnitCollider()->Center)).Flat();
		for(const Touch touch : {Touch{0, middle + press, TouchPhase::Began}, Touch{0, middle + release, TouchPhase::Ended}}) {
			Input::Get().Put(touch);
			Player.Frame();
		}
		return model.ActionType() == ActionType::Touch;
	}
};

TEST_F(ScenesTest, AnEmptyAnswerLeavesTheStartButtonAliveAndTheVoiceOutlivesTheScene)
{
	ComeToSelection();
	Player.Refusals["/character/select"] = ResponseInfo::ER_OK;
	Player.Tap("CharacterStartButton");
	Player.Run(1);
	ASSERT_EQ(Player.Asked["/character/select"], 1);
	Player.Refusals.clear();
	Player.Tap("CharacterStartButton");
	Player.WaitUntil("the voice", HasLastingVoice);
	Player.WaitForScene(SceneType::Combat);
	EXPECT_TRUE(HasLastingVoice());
	Player.Run(3);
}

TEST_F(ScenesTest, ASecondHeroSkipsTheTutorialAfterAnEmptyAnswerAndComesFirstNextTime)
{
	ComeToSelection();
	User().User->SetCanSkipTutorial(true);
	Player.Tap("CharacterCreateButton");
	Player.WaitForScene(SceneType::CharacterCreate);
	Player.Run(1);
	Player.TapAt(StandsAt(1));
	Player.Write("NickNameInput", "Corvin");
	Player.Refusals["/character/new"] = ResponseInfo::ER_OK;
	Player.Tap("CharacterCreateButton");
	Player.Tap("BtnClose");
	Player.Run(.5f);
	EXPECT_EQ(Player.Asked["/character/new"], 0);
	Player.Tap("CharacterCreateButton");
	Player.Tap("BtnDualYes");
	Player.Run(1);
	ASSERT_EQ(User().Characters.size(), 1u);
	Player.Refusals.clear();
	Player.Tap("CharacterCreateButton");
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the voice", HasLastingVoice);
	Player.WaitForScene(SceneType::Combat);
	EXPECT_TRUE(User().CurrentCharacter()->SkipTutorial());
	const std::string second = User().CharacterId;

	SettingManager::ChangeCharacter();
	Player.WaitForScene(SceneType::CharacterSelect);
	CharacterSelectSceneRoot &scene = *CharacterSelectSceneRoot::Instance;
	EXPECT_EQ(scene.CurrentCharacterId(), second);
	Player.Run(1);
	Player.TapAt(scene.CharacterToggleGroup->GetToggle(1)->Owner().ScreenArea().Center());
	EXPECT_EQ(scene.CurrentCharacterId(), User().Characters[1]->Dbid());
	Player.PressBackKey();
	Player.WaitUntil("the launcher", [&] { return Player.CanTap("SurimakCI"); });
}

TEST_F(ScenesTest, AHeroReactsOnlyToATapOnHimself)
{
	ComeToSelection();
	Player.Run(1);
	EXPECT_TRUE(Reacts({}, {}));
	const Vec2 beside{-400, 0};
	EXPECT_FALSE(Reacts(beside, beside));
	EXPECT_FALSE(Reacts(beside, {}));
	EXPECT_FALSE(Reacts({}, beside));
	UIManager::Instance()->ShowDialogPopup("", "In the way");
	Player.Run(.5f);
	EXPECT_FALSE(Reacts({}, {}));
}

TEST_F(ScenesTest, AHeroReactsInHisHallAndOnHisCard)
{
	Player.Arrive();
	const auto info = std::make_shared<Protocol::UserCharacterInfo>();
	*info->MutableCharacter() = *User().CurrentCharacter();
	UIManager::Instance()->OpenCharacterInfoPopup(info);
	Player.Run(1);
	EXPECT_TRUE(Reacts({}, {}));
	Player.ClosePopups();
	Player.GoTo(SceneType::Character);
	Player.Run(1);
	EXPECT_TRUE(Reacts({}, {}));
}

TEST_F(ScenesTest, TheGemShopOpensInFrontOfThePopupThatLackedGems)
{
	Player.Arrive([](StandIn::Hero &hero) {
		hero.State.MutableCharacter()->SetBlueGem(0);
		hero.State.MutableCharacter()->SetRedGem(0);
	});
	EnterFacility(Player, "ArcheologyButton");
	for(const char *button : {"ExploreButton", "CompleteButton", "BtnDualYes", "PackageTab"})
		Player.Tap(button);
	Player.PressBackKey();
	Player.Run(.5f);
	EXPECT_FALSE(World::Find<PackageShopPopup>(true));
	EXPECT_TRUE(World::Find<ArcheologyLabPopup>());
}

TEST_F(ScenesTest, AnErrorOfTheServerOrTheLineEndsInARestart)
{
	ComeToTitle();
	for(const auto onError : {&UIManager::OnServerError, &UIManager::OnNetworkError}) {
		Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
		(*UIManager::Instance().*onError)(PacketInfo(), ResponseInfo::ER_SERVER_ERROR);
		Player.Tap("BtnDone");
		Player.Tap("SurimakCI");
	}
}

TEST_F(ScenesTest, TheMapGoesToAShortCutOnlyWithItsFirstScroll)
{
	Player.Arrive();
	Player.GoTo(SceneType::World);
	Player.Run(2);
	WorldSceneRoot &map = *WorldSceneRoot::Instance;
	const Vec2 before = map.MapScrollView->Pushed();
	map.SetWorldScrollShortCut("world_chapter0_instancedungeon");
	Player.Run(2);
	EXPECT_EQ(map.MapScrollView->Pushed(), before);
	Player.GoTo(SceneType::Combat);
	Player.GoTo(SceneType::World);
	Player.Run(2);
	EXPECT_NEAR(map.ChapterNodes[0]->Area.Center().y, map.MapScrollView->Owner().Area.Center().y, 2);
}

TEST_F(ScenesTest, TheTitleWaitsForTheNetworkAndOffersSeveralServers)
{
	Player.Net.Serve(Player.Server.Address() + "/connect/", [this](const WebRequest &) {
		return WebAnswer{200, "<connect><element url='http://a' name_en='Nameless' server_id=''/><element url='" +
		                          Player.Server.Address() + "' name_en='Home'/></connect>"};
	});
	Device::Get().IsNetworkReachable = false;
	Player.Start();
	Player.Tap("SurimakCI");
	Player.Tap("BtnDone");
	Device::Get().IsNetworkReachable = true;
	Player.Tap("BtnDone");
	const auto waitForChoice = [this] { Player.WaitUntil("the servers", [&] { return Player.CanTap("ServerList"); }); };
	waitForChoice();
	LoginSceneRoot &title = *World::Find<LoginSceneRoot>();
	// A server without an id leads back to the launcher.
	title.OnSelectServer();
	Player.Tap("BtnDualYes");
	waitForChoice();
	title.OnServerChanged(1);
	EXPECT_EQ(SettingManager::Instance().DeviceData().ServerIndex, 1);
	title.OnSelectServer();
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
	title.SetInitProgress();
	EXPECT_THAT(Player.Words(), HasSubstr(TextDataManager::GetStaticText("lang.common.data.init")));
}

TEST_F(ScenesTest, ADevelopersServersStandInForAMissingList)
{
	Player.Net.Serve(Player.Server.Address() + "/connect/", [](const WebRequest &) { return WebAnswer{404}; });
	VersionManager::Instance().ServerList.clear();
	TavroFile::WriteFile(Device::Get().DataFolder(), "server_setting.json",
	                     R"({"ServerList": [{"Name": "Home", "ServerId": "1", "Url": ")" + Player.Server.Address() +
	                         R"("}, {"Name": "Away", "ServerId": "2", "Url": "http://away"}]})");
	// From a longer list.
	SettingManager::Instance().DeviceData().ServerIndex = 7;
	Player.Start();
	Player.Tap("SurimakCI");
	Player.WaitUntil("the servers", [&] { return Player.CanTap("ServerList"); });
	EXPECT_THAT(Player.Words(), HasSubstr("Home"));
	World::Find<LoginSceneRoot>()->OnSelectServer();
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
}

TEST_F(ScenesTest, TheTitleNeedsAFolderToWriteTo)
{
	// A file in place of the folder: not even the superuser can write into it.
	const std::string folder = Device::Get().DataFolder();
	std::filesystem::remove_all(folder);
	std::ofstream(folder).put('x');
	Player.Start();
	Player.Tap("SurimakCI");
	Player.WaitUntil("the notice", [&] { return Player.CanTap("BtnDualYes"); });
	EXPECT_THAT(Player.Words(), HasSubstr(TextDataManager::GetStaticText("lang.common.desc.folder.fail.write")));
	std::filesystem::remove(folder);
	Player.Tap("BtnDualYes");
	Player.Run(1);
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
}

TEST_F(ScenesTest, AnOutdatedBuildOnlyOffersTheUpdate)
{
	Player.Net.Serve(Player.Server.Address() + "/version/", [](const WebRequest &) {
		return WebAnswer{
		    200, "<version><element device='win32' min='98.0.0' cur='99.0.0' review='97.0.0' review2='97.0.0'/></version>"};
	});
	const ServerMode mode = std::exchange(AppVersionInfo::Instance().Mode, ServerMode::Release);
	ComeToTitle();
	AppVersionInfo::Instance().Mode = mode;
	EXPECT_TRUE(Device::Get().IsQuitting());
	SingletonBase::ApplicationIsQuitting = false;
}

TEST_F(ScenesTest, AFailedAccountCheckInTownEndsTheGame)
{
	Player.Phone().Failures["AccountV2.checkBlacklist"] = int(Qorn::ResultCode::AccountV2NetworkError);
	Player.Arrive();
	Player.Tap("TerritoryButton");
	Player.WaitUntil("the end", [] { return Device::Get().IsQuitting(); });
	SingletonBase::ApplicationIsQuitting = false;
}

TEST_F(ScenesTest, AFullBagLeadsToWhereRoomIsMade)
{
	Player.Arrive();
	GoHome(Player);
	while(!User().MaxEquipReached())
		User().Equips.push_back(User().Equips[0]);
	EnterFacility(Player, "BlackSmithButton");
	Player.Tap("BtnDualYes");
	EXPECT_TRUE(World::Find<RefineryPopup>());
	Player.ClosePopups();

	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	DBSkill copy = *own->SkillMap().begin()->second;
	while(int(own->SkillCount()) < TavroConfig::MaxSkillCount()) {
		copy.SetDbid("copy" + std::to_string(own->SkillCount()));
		own->UpdateSkill(copy);
	}
	EnterFacility(Player, "TowerButton");
	Player.Tap("BtnDualYes");
	Player.WaitUntil("the camp", [] { return bool(World::Find<TrainingCampPopup>()); });
}

TEST_F(ScenesTest, TheAttendancePopupHidesWhileAGuideSpeaks)
{
	Player.Arrive();
	UIManager &ui = *UIManager::Instance();
	ui.CheckAndOpenAttendancePopup(SceneType::Combat, true);
	const RoutineHandle wait = ui.StartRoutine(ui.WaitForAttendancePopupCloseAvoidingGuide(SceneType::Combat));
	Player.Run(1);
	const auto guide = ui.OpenPopup<GuideViewPopup>(UILayer::TopModalLayer);
	Player.Run(.3f);
	EXPECT_FALSE(World::Find<AttendanceRewardSelectPopup>());
	guide->Owner().DestroyNow();
	Player.Run(.3f);
	EXPECT_TRUE(World::Find<AttendanceRewardSelectPopup>() && wait);
	Player.ClosePopups();
	Player.Run(.3f);
	EXPECT_FALSE(wait);
}

TEST_F(ScenesTest, TheTitleSavesPreferencesAndFetchesItsDataAnewAfterAReset)
{
	ComeToTitle();
	Press({"OptionButton", "PreferenceButton", "FrameLow", "SaveButton"});
	EXPECT_EQ(Device::Get().FrameRate, 30);
	Press({"ResetButton"});
	Player.TapWords(Lang("lang.common.yes"));
	Player.WaitUntil("the download question", [&] { return Player.CanTap("BtnDualYes"); });
	Press({"BtnDualYes"});
	Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
	SignIn(Player, "Hilde");
}

TEST_F(ScenesTest, ADeveloperSignsInWithHisTestAccountAndIsToldWhyAHeroStays)
{
	const StandIn::Hero &hero = BarePlayer{Player.Server}.Begin("Hilde", "Bramwell");
	Player.Server.Game.Ledger.Accounts.at(hero.State.Character().UserId()).State.MutableUser()->SetPlayerId(77);
	TavroFile::WriteFile(Device::Get().DataFolder(), "server_setting.json",
	                     R"({"TestQornLogin": true, "PlayerId": 77, "QornToken": "t", "ServerList": [{"Url": ")" +
	                         Player.Server.Address() + R"(", "ServerId": "1"}]})");
	ComeToTitle();
	Press({"TouchToStartSection", "HackButton"});
	Player.WaitForScene(SceneType::CharacterSelect);

	for(const auto &[code, reason] : {std::pair(ResponseInfo::ER_CHARACTER_DELETE_PARTY, "Leave the party first."),
	                                  {ResponseInfo::ER_CHARACTER_DELETE_MAIL, "There is still something in the mail."},
	                                  {ResponseInfo::ER_CHARACTER_DELETE_TIME, "A hero was deleted only recently."}}) {
		Player.Refusals["/character/delete"] = code;
		Press({"DeleteButton"});
		Player.Write("ConfirmInput", Lang("lang.common.delete.now"));
		Press({"YesButton"});
		EXPECT_THAT(Player.Words(), HasSubstr(reason));
		Press({"BtnDone"});
	}
	EXPECT_EQ(User().Characters.size(), 1u);
}

TEST_F(ScenesTest, TheLeagueThatIsChosenGoesWithTheNewHero)
{
	Player.Server.Game.HasLeagues = true;
	ComeToSelection();
	Player.Tap("CharacterCreateButton");
	Player.WaitForScene(SceneType::CharacterCreate);
	Player.Run(1);
	Player.TapAt(StandsAt(1));
	Player.Write("NickNameInput", "Corvin");
	const auto births = Overhear<ReqCharacterNew>(Player);
	// The league is the default, so choose the main server: only that differs from making no choice.
	ASSERT_FALSE(User().Leagues.empty());
	Press({"LeagueButton"});
	Player.Tap("Prefab", 1);
	Player.TapWords(Lang("lang.common.check"));
	Press({"CharacterCreateButton"});
	ASSERT_EQ(births->size(), 1u);
	EXPECT_EQ(births->back().LeagueId(), "");
	Player.WaitForScene(SceneType::Combat);
	Player.Run(3);
}

TEST_F(ScenesTest, NobodyIsBornIntoALeagueThatHasEnded)
{
	Player.Server.Game.HasLeagues = true;
	ComeToSelection();
	DeviceClock::Advance(std::chrono::hours(15 * 24));
	Player.Tap("CharacterCreateButton");
	Player.WaitForScene(SceneType::CharacterCreate);
	Player.Run(1);
	Player.TapAt(StandsAt(1));
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.league.server.main")));
	Press({"LeagueButton"});
	ASSERT_FALSE(User().Leagues.empty());
	EXPECT_FALSE(Player.CanTap("Prefab", 1));

	// It may also end while the player looks for a name.
	Player.ClosePopups();
	User().Leagues[0]->SetEndTimestamp(TavroTime::UtcNowULong() + 5'000);
	Press({"LeagueButton"});
	Player.Tap("Prefab");
	Player.TapWords(Lang("lang.common.check"));
	Player.Write("NickNameInput", "Corvin");
	const auto births = Overhear<ReqCharacterNew>(Player);
	Player.Run(5);
	Press({"LeagueButton"});
	EXPECT_THAT(Player.Words(), HasSubstr("Main Road | Main Road")) << "the only one is chosen";
	Player.ClosePopups();
	Press({"CharacterCreateButton"});
	ASSERT_EQ(births->size(), 1u);
	EXPECT_EQ(births->back().LeagueId(), "");
}

} // namespace
} // namespace Tavro
