#include "EndToEnd/VisitTest.h"
#include "Players/BarePlayer.h"
#include "Players/FirstSteps.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/UI/Character/CharacterDeletePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Settings/GameSettingPopup.h"
#include "Client/UI/Settings/GameSystemInfoSection.h"
#include "Client/UI/Settings/PreferencesPopup.h"
#include "Client/UI/Settings/QornIdpConnection.h"
#include "Client/qorn/ResultCode.h"
#include "DevServer/PlatformStandIn.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace testing;
using Protocol::ResponseInfo;
using Qorn::ResultCode;
using enum Qorn::ResultCode;

struct AccountTest : VisitTest {
	~AccountTest() override { AppVersionInfo::Instance().Mode = ServerMode::Development; }

	void ComeToTitle()
	{
		Player.Start();
		Player.Tap("SurimakCI");
	}
	void OpenSettings(bool account)
	{
		Player.ClosePopups();
		PopUp<GameSettingPopup>();
		if(account)
			Player.Tap("InformationTab");
		Player.Run(.5f);
	}
	void WaitForRestart()
	{
		Player.WaitUntil("the start", [&] { return Player.CanTap("SurimakCI"); });
	}
};

TEST_F(AccountTest, APhoneSignsUpByItselfThroughEveryMishap)
{
	auto &phone = Player.Phone();
	phone.Failures = {{"AccountV2.setup", int(AccountV2InvalidCertification)},
	                  {"AccountV2.checkMaintenance", int(AccountV2NetworkError)},
	                  {"AccountV2Helper.signIn", int(AccountV2ConflictPlayer)}};
	Player.Refusals["/user/check"] = ResponseInfo::ER_USER_NOT_EXISTS;
	ComeToTitle();
	// The maintenance is checked again, and the data are downloaded.
	Press({"BtnDualYes", "BtnDualYes", "TouchToStartSection"});

	// The other account can't be read: the player may try again.
	phone.Failures = {{"AccountV2Helper.signIn", int(AccountV2HelperImplifiedLoginFail)}};
	Press({"BtnDualYes"});
	Player.WaitForScene(SceneType::CharacterCreate);
	EXPECT_THAT(phone.Asked, IsSupersetOf({"AccountV2.showSignIn", "StoreV2.getProductInfo", "Analytics.sendEvent"}));
	EXPECT_EQ(User().User->PlayerId(), phone.PlayerId);
	EXPECT_EQ(User().User->Did(), phone.Did);

	// After a restart the platform is not asked for the player again.
	phone.Asked.clear();
	SettingManager::RestartGame();
	WaitForRestart();
	Press({"SurimakCI", "TouchToStartSection"});
	Player.WaitForScene(SceneType::CharacterCreate);
	EXPECT_THAT(phone.Asked, Not(Contains(HasSubstr("ignIn"))));
}

TEST_F(AccountTest, AResetLeavesNothingOfTheFormerSettings)
{
	DeviceSetting &former = SettingManager::Instance().DeviceData();
	former.Lang = "ko";
	former.VolumeBG = 0;
	former.Resolution = 0;
	former.HighFrame = false;
	ComeToTitle();
	Press({"BtnDualYes", "OptionButton", "ResetButton"});
	Player.TapWords(Lang("lang.common.yes"));
	Press({"BtnDualYes", "TouchToStartSection"});
	// Signing in writes the settings.
	Player.Write("Nickname", "Hilde");
	Press("SignUpButton");
	Player.WaitForScene(SceneType::CharacterCreate);
	const DeviceSetting kept = DeviceSetting::Load();
	EXPECT_EQ(kept.Nickname, "Hilde");
	EXPECT_EQ(kept.Lang, "en");
	EXPECT_EQ(kept.VolumeBG, .5f);
	EXPECT_EQ(kept.Resolution, 2);
	EXPECT_TRUE(kept.HighFrame);
}

TEST_F(AccountTest, ThePlatformMayEndTheGame)
{
	Player.Phone().Failures["AccountV2.setup"] = int(AccountV2AgreementFail_DoExit);
	ComeToTitle();
	Player.WaitUntil("the end", [] { return Device::Get().IsQuitting(); });
	SingletonBase::ApplicationIsQuitting = false;
}

TEST_F(AccountTest, SavingChangesOnlyWhatThePlayerHasSeen)
{
	auto &phone = Player.Phone();
	phone.AgreesAtNight = true;
	Player.Arrive();
	phone.Failures["Push.getRemotePush"] = int(PushNetworkError);
	OpenSettings(false);
	Press({"FrameLow", "SaveButton"});
	EXPECT_THAT(Player.Words(), HasSubstr("Saved."));
	EXPECT_EQ(Device::Get().FrameRate, 30);
	EXPECT_THAT(phone.Asked, Not(Contains("Push.setRemotePush")));
	EXPECT_EQ(Player.Asked["/user/savegamesetting"], 0);

	OpenSettings(false);
	EXPECT_FALSE(Player.CanTap("PushNight"));
	phone.Failures["Push.setRemotePush"] = int(PushNetworkError);
	phone.LastCalls.clear();
	Press({"PushAll", "PushExplore", "SaveButton", "BtnDone", "SaveButton"});
	EXPECT_TRUE(phone.LastCalls.contains("Push.unregisterLocalPush")) << "the device still has the old reminder";
	EXPECT_FALSE(phone.LastCalls.contains("Push.registerLocalPush"));
	EXPECT_FALSE(phone.AgreesToNotices);
	EXPECT_TRUE(phone.AgreesAtNight);
	EXPECT_FALSE(User().User->PushMail());
	EXPECT_EQ(Player.Asked["/user/savegamesetting"], 1);
	EXPECT_FALSE(SettingManager::Instance().UserData()->GameSetting.PushConnect);
	EXPECT_TRUE(SettingManager::Instance().UserData()->GameSetting.PushExplore);
}

TEST_F(AccountTest, WhatTheDiskDoesNotTakeIsNotSaved)
{
	Player.Arrive();
	std::filesystem::create_directories(Device::Get().DataFolder() + "/device_settings.new/full");
	const auto save = [this](const char *change) {
		Press({change, "SaveButton"});
		EXPECT_THAT(Player.Words(), AllOf(HasSubstr("could not be saved"), Not(HasSubstr("Saved."))));
		Press("BtnDone");
		EXPECT_TRUE(Player.CanTap("SaveButton"));
	};
	OpenSettings(false);
	save("FrameLow");
	Player.ClosePopups();
	PopUp<PreferencesPopup>();
	save("FrameHigh");
}

TEST_F(AccountTest, TheLastLinkGoesAfterTwoQuestionsAndAnotherAccountStartsAnew)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	OpenSettings(true);
	Player.Tap("Connections", 1);
	Press({"BtnDualYes", "BtnDualYes"});
	EXPECT_THAT(Player.Words(), HasSubstr("You are a guest now"));
	Press({"BtnDone"});
	EXPECT_FALSE(Player.CanTap("LogoutButton"));

	Press({"Connections"});
	EXPECT_THAT(phone.Providers, ElementsAre(1));
	EXPECT_TRUE(Player.CanTap("LogoutButton"));

	phone.Failures = {{"AccountV2Helper.connect", int(AccountV2ConflictPlayer)},
	                  {"AccountV2Helper.showConflict", int(AccountV2PlayerChange)}};
	Player.Tap("Connections", 2);
	WaitForRestart();
	EXPECT_EQ(QornSDKManager::playerId(), 2002);
}

TEST_F(AccountTest, ThePortraitIsFetchedOnceUnlessItsFileIsBroken)
{
	const std::string address = Player.Phone().ImageUrl = "http://pictures.test/me";
	int fetched = 0;
	Player.Net.Serve("http://pictures.test", [&](const WebRequest &) {
		++fetched;
		const auto png = Pixels(8, 8).Encode();
		return WebAnswer{200, {png.begin(), png.end()}};
	});
	Player.Arrive();
	OpenSettings(true);
	OpenSettings(true);
	EXPECT_EQ(fetched, 1);
	EXPECT_EQ(World::Find<GameSystemInfoSection>()->Portrait->Sprite.Picture->Width, 8);
	const auto file = GameSystemInfoSection::PortraitFile(address);
	TavroFile::WriteFile(file.parent_path().string(), file.filename().string(), "no picture");
	OpenSettings(true);
	EXPECT_EQ(fetched, 2);
}

TEST_F(AccountTest, DeletingNamesWhoIsInTheWayAndEndsInARestart)
{
	Player.Arrive();
	OpenSettings(true);
	EXPECT_FALSE(Player.CanTap("Connections"));
	Player.Hero().Mail.MutableMails()->Clear();
	DBMail &purchase = *Player.Hero().Mail.AddMails();
	purchase.SetIsProductMail(true);
	purchase.AddRewardItems();
	Press({"DeleteAccount", "BtnDualYes"});
	EXPECT_THAT(Player.Words(), HasSubstr(": " + User().CurrentCharacter()->Nickname()));
	Press({"OkButton"});
	Player.Hero().Mail.MutableMails()->Clear();

	Protocol::ResUserCheckDelete refusal;
	for(const auto &[name, code] : {std::pair("Ann", 501), {"Bob", 502}, {"Cat", 501}}) {
		auto &state = *refusal.AddCharacterDeleteStates();
		state.SetCharacterNickname(name);
		state.SetErrorCode(ResponseInfo::ErrorCode(code));
	}
	PopUp<UserDeletePopup>(refusal.CharacterDeleteStates());
	Player.Look("refusal");
	EXPECT_THAT(Player.Words(), HasSubstr(": Ann, Cat |"));

	Player.Refusals["/user/delete"] = ResponseInfo::ER_ITEM_NOT_ENOUGH;
	Press({"OkButton", "DeleteAccount", "BtnDualYes", "BtnDone"});
	Player.Refusals.clear();
	const std::string id = User().User->Dbid();
	Press({"DeleteAccount", "BtnDualYes"});
	// The fight behind goes on, and its reports would be refused.
	Player.Run(60);
	EXPECT_THAT(Player.Words(), Not(HasSubstr(UIManager::GetErrorText(ResponseInfo::ER_NO_AUTH))));
	Press({"BtnDone"});
	WaitForRestart();
	EXPECT_FALSE(Player.Server.Game.Ledger.Accounts.contains(id));
}

TEST_F(AccountTest, TheCreditsEndInTownAndTheRoadGoesOn)
{
	Player.Arrive();
	OpenSettings(true);
	Player.Tap("CreditButton");
	Player.WaitForScene(SceneType::StaffRoll);
	Press({"BgButton", "BtnDualNo"});
	EXPECT_TRUE(User().GetSettingItem("StaffRollShown"));
	EXPECT_EQ(TavroSceneManager::Instance().CurrentSceneType, SceneType::StaffRoll);
	Player.WaitForScene(SceneType::Lobby);
	Player.Run(1);
	Player.GoTo(SceneType::Combat);
	Player.WaitUntil("the road", [&] { return Player.CanTap("TerritoryButton"); });
}

TEST_F(AccountTest, WhoHasSeenTheTutorialMaySkipItWithHisNextHero)
{
	Player.Arrive();
	Player.Hero().State.MutableTutorialProcesses()->Clear();
	User().SaveTutorialProcess(UidOf("guide_tutorial.begin"));
	Player.Run(.5f);
	OpenSettings(true);
	Press({"ChangeCharacterButton"});
	Player.WaitForScene(SceneType::CharacterSelect);
	Player.Tap("CharacterCreateButton");
	Player.WaitForScene(SceneType::CharacterCreate);
	Player.Run(1);
	Player.TapAt(StandsAt(1));
	Player.Write("NickNameInput", "Second");
	Press({"CharacterCreateButton", "BtnDualYes"});
	Player.WaitForScene(SceneType::Combat);
	EXPECT_EQ(User().CurrentCharacter()->Nickname(), "Second");
	EXPECT_TRUE(User().SkipTutorial());
}

TEST_F(AccountTest, APhoneMayRetryWhatGotNoAnswerUnlessTheErrorRestartsTheGame)
{
	Player.Phone();
	const auto offersRetry = HasSubstr("Try again?");
	// A response without the answer in it.
	Player.Refusals["/user/exists"] = ResponseInfo::ER_OK;
	ComeToTitle();
	Press({"BtnDualYes", "TouchToStartSection"});
	Player.WaitUntil("the retry box", [&] { return Player.CanTap("BtnDualYes"); });
	EXPECT_THAT(Player.Words(), offersRetry);

	Player.Refusals["/user/exists"] = ResponseInfo::ER_USER_NOT_EXISTS;
	Press({"BtnDualYes", "BtnDone"});
	EXPECT_THAT(Player.Words(), offersRetry);

	Player.Refusals["/user/exists"] = ResponseInfo::ER_SERVER_ERROR;
	Press({"BtnDualYes"});
	Player.Tap("BtnDone");
	Player.WaitUntil("the start", [&] {
		EXPECT_THAT(Player.Words(), Not(offersRetry));
		return Player.CanTap("SurimakCI");
	});
}

TEST_F(AccountTest, ADesktopHasNoPlatformPagesAndRestartsForAnotherLanguage)
{
	Player.Arrive();
	OpenSettings(true);
	Press({"InquiryButton", "TermsButton"});
	EXPECT_THAT(Player.Words(), Not(HasSubstr(Lang("lang.qorn.desc.login.fail"))));
	Press({"LanguageButton"});
	Player.TapWords("한국어");
	Press({"OkButton", "BtnDone"});
	WaitForRestart();
	EXPECT_EQ(SettingManager::Instance().CurrentLanguage(), "ko");
}

TEST_F(AccountTest, AFailedLinkIsToldAndSigningOutRestarts)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	OpenSettings(true);
	phone.Failures["AccountV2Helper.connect"] = int(AccountV2NetworkError);
	Press({"Connections"});
	EXPECT_THAT(Player.Words(), HasSubstr("Qorn did not answer."));
	if(Player.CanTap("BtnDone"))
		Press({"BtnDone"});
	Press({"LogoutButton", "BtnDualYes"});
	WaitForRestart();
	EXPECT_THAT(phone.Asked, Contains("AccountV2Helper.signOut"));
}

TEST_F(AccountTest, AnAnswerAfterTheSignOutBringsTheNextAccountNoHero)
{
	Player.Arrive();
	BarePlayer{Player.Server}.Begin("Corvin", "Corvin");
	Player.Net.Delay = .2f;
	Protocol::ReqCharacterSelect request;
	request.SetCharacterId(User().CharacterId);
	NetworkManager::Instance().SendRequest(request);
	Player.Run(.1f);
	SettingManager::RestartGame();
	WaitForRestart();
	Press("SurimakCI");
	SignIn(Player, "Corvin");
	Player.WaitForScene(SceneType::CharacterSelect);
	EXPECT_EQ(User().Characters.size(), 1u);
}

TEST_F(AccountTest, PaidGoodsInTheMailAndAWaitingTimeKeepACharacter)
{
	Player.Arrive([](StandIn::Hero &hero) {
		DBSchema::DBMail &parcel = *hero.Mail.AddMails();
		parcel.SetIsProductMail(true);
		parcel.AddRewardItems()->SetRewardItemUid(UidOf("reward.redgem.50"));
	});
	OpenSettings(true);
	Press({"DeleteAccount", "BtnDualYes"});
	EXPECT_THAT(Player.Words(), HasSubstr(UIManager::GetErrorText(ResponseInfo::ER_CHARACTER_DELETE_MAIL)));
	EXPECT_EQ(Player.Asked["/user/delete"], 0);
	Player.ClosePopups();

	User().User->SetCharacterDeleteResetTimestamp(TavroTime::UtcNowULong() + (24 * 60 + 30) * 60'000);
	UIManager::Instance()->OpenPopup<CharacterDeletePopup>()->ShowDeletePopup({});
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.character.desc.delete.info", 24, 30, 0)));
}

TEST_F(AccountTest, TheNightSwitchIsForKoreaInKorean)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	SettingManager::Instance().SetCurrentLanguage("ko");
	PopUp<GameSettingPopup>();
	Player.Run(.5f);
	Press({"PushNight", "SaveButton"});
	EXPECT_TRUE(phone.AgreesAtNight);
}

TEST_F(AccountTest, TheLastLinkIsUndoneAfterAWarning)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	OpenSettings(true);
	Press("Connections", 1);
	EXPECT_THAT(Player.Words(), AllOf(HasSubstr("Unlink Google?"), HasSubstr("you can lose your heroes")));
	Player.Picture("last link");
	Press({"BtnDualYes"});
	EXPECT_THAT(phone.Providers, SizeIs(1));
	Press({"BtnDualYes"});
	EXPECT_THAT(phone.Providers, IsEmpty());
}

TEST_F(AccountTest, TheModeDecidesWhichLinksAreOfferedAndAFailedUnlinkIsTold)
{
	auto &phone = Player.Phone();
	phone.Providers = {1, 3};
	Player.Arrive();
	for(const auto &[mode, count] : {std::pair(ServerMode::Zuz, 1u), {ServerMode::Xarn, 2u}, {ServerMode::Development, 3u}}) {
		AppVersionInfo::Instance().Mode = mode;
		OpenSettings(true);
		EXPECT_EQ(World::FindAll<QornIdpConnection>().size(), count) << int(mode);
	}
	phone.Failures["AccountV2Helper.disconnect"] = int(ResultCode::AccountV2NetworkError);
	Press({"Connections", "BtnDualYes"});
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.error.desc.disconnect.fail.qorn.login")));
	EXPECT_EQ(phone.Providers.size(), 2u);
}

} // namespace
} // namespace Tavro
