#include "EndToEnd/Overhear.h"
#include "EndToEnd/VisitTest.h"
#include "Players/FirstSteps.h"
#include "Players/Neighbour.h"
#include "Players/Visits/Contests.h"
#include "Players/Visits/Town.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Party/PartySetupSection.h"
#include "Client/UI/RedDot/ChatRedDot.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Settings/GameSettingPopup.h"
#include "Client/UI/Settings/QornIdpConnection.h"
#include "Client/qorn/ResultCode.h"
#include "DevServer/PlatformStandIn.h"
#include "Engine/UI/DropDown.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroTime.h"

// Less common uses of the party, the chat, the shops and the account.

namespace Tavro {
namespace {

using namespace testing;
using namespace Protocol;
using Qorn::ResultCode;

struct SideRoadsTest : VisitTest {
	~SideRoadsTest() override { AppVersionInfo::Instance().Mode = ServerMode::Development; }

	void Press(std::initializer_list<const char *> names)
	{
		for(const char *name : names) {
			Player.Tap(name);
			Player.Run(.5f);
		}
	}
	void Choose(const char *list, int place)
	{
		Player.Find(list)->Get<DropDown>()->SetValue(place);
		Player.Run(.5f);
	}
	void ComeToTitle()
	{
		Player.Start();
		Player.Tap("SurimakCI");
		if(IsAskedToDownload(Player))
			Player.Tap("BtnDualYes");
		Player.WaitUntil("the title", [&] { return Player.CanTap("TouchToStartSection"); });
	}
	void OpenAccount()
	{
		Player.ClosePopups();
		PopUp<GameSettingPopup>();
		Press({"InformationTab"});
	}
	static bool IsLit(RedDotTag tag)
	{
		const TagStatus *status = RedDotManager::Instance()->GetStatus(tag);
		return status && status->Check(false, 0);
	}
};

TEST_F(SideRoadsTest, ThePartyListIsFilteredAndAsksForMoreWhenPulled)
{
	Player.Arrive();
	const auto asked = Overhear<ReqPartySuggest>(Player);
	Press({"PartyButton", "PartyListTab"});
	Choose("SearchFilter", 2);
	ASSERT_EQ(asked->size(), 2u);
	EXPECT_EQ(asked->back().Filter(), GameData::PPAT_Manual);

	Choose("SearchFilter", 0);
	const size_t before = asked->size();
	for(int pull = 0; pull < 4 && asked->size() == before; ++pull)
		Player.Drag({540, 600}, {540, 1400});
	Player.Run(1.5f);
	EXPECT_GT(asked->size(), before);
	EXPECT_THAT(Player.Words(), Not(ContainsRegex("Ember Watch.*Ember Watch")));
}

TEST_F(SideRoadsTest, TheSearchForMembersSendsTheFreeRolesAndTheCondition)
{
	Player.Arrive();
	const auto asked = Overhear<ReqPartyCharacterSuggest>(Player);
	Press({"PartyButton", "InviteElem"});
	EXPECT_THAT(asked->back().FilterRole(), ElementsAre(GameData::RT_Dealer, GameData::RT_Healer));
	EXPECT_EQ(asked->back().FilterAuto(), GameData::PPATA_Anybody);
	Press({"OptionDealer"});
	Choose("PublicOption", 1);
	EXPECT_THAT(asked->back().FilterRole(), ElementsAre(GameData::RT_Healer));
	EXPECT_EQ(asked->back().FilterAuto(), GameData::PPATA_SameChapter);
	Player.ClosePopups();

	const auto invited = Overhear<ReqPartyJoinInvite>(Player);
	const std::string id = Player.Server.Neighbours.Find("Yarrow")->Id();
	User().RequestCharacterInfo(id);
	Player.Run(1);
	Press({"PartyButton"});
	ASSERT_EQ(invited->size(), 1u);
	EXPECT_EQ(invited->back().InviteCharacterId(), id);
}

TEST_F(SideRoadsTest, OnlyTheCaptainSetsTheConditionAndDismissesAManager)
{
	Player.Arrive();
	GatherParty(Player);
	Press({"PartyButton", "SetupTab"});
	if(World::Find<PartySetupSection>()->NeedAccept->IsOn())
		Press({"NeedAccept"});
	Choose("PublicCondition", 1);
	Press({"SaveButton"});
	EXPECT_EQ(User().Party->AcceptAutoType(), "PPATA_SameChapter");

	for(const char *command : {"ManagerButton", "RedrawManagerButton", "LeaderButton"}) {
		Player.Run(2);
		Player.Tap("MemberInfo", 1);
		Press({command, "BtnDualYes"});
		EXPECT_EQ(User().Party->ManagerIds().size(), command == std::string("ManagerButton")) << command;
	}
	Press({"SetupTab"});
	const PartySetupSection &form = *World::Find<PartySetupSection>();
	EXPECT_EQ(form.PublicCondition->Value(), 1);
	EXPECT_FALSE(form.PublicCondition->Interactable || form.SaveButton->Interactable || form.PartyName->Interactable);
}

TEST_F(SideRoadsTest, TheChatStartsAsItWasLeftAndHasATabForTheParty)
{
	Player.Arrive([](StandIn::Hero &hero) {
		SettingItem &state = *hero.State.AddSettingItems();
		state.SetKey(TavroString::Format("chatOpenState_{0}", SceneType::Combat));
		state.SetValue(0);
	});
	ChatView &chat = *ChatView::Instance;
	EXPECT_FALSE(chat.IsOpened());
	Press({"ChatButton"});
	EXPECT_FALSE(Player.CanTap("PartyChatTab"));
	GatherParty(Player);
	Press({"PartyChatTab"});
	Player.Write("ChatInput", "between us");
	Press({"SendButton"});
	EXPECT_THAT(Player.Words(), HasSubstr("between us"));
	Press({"ChannelTab"});
	EXPECT_THAT(Player.Words(), Not(HasSubstr("between us")));

	ChattingMessage message = User().GetChattingMessages(ChattingType::Party)->back();
	message.CharacterId = User().Party->Character1Id();
	for(int i = 0; i < 2; ++i) {
		message.TimeStamp += 1000;
		User().OnUpdateChattingMessage(message);
	}
	const auto count = Player.Find("PartyChatTab")->Below<ChatRedDot>()->NewMessageCountLabel;
	EXPECT_TRUE(count->IsActiveAndEnabled());
	EXPECT_EQ(count->Text(), "2");
}

TEST_F(SideRoadsTest, AReceiptThatTheStoreFailedToFinishPaysOnlyOnce)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	const int letters = Player.Hero().Mail.Mails().size();
	PackageShopPopup::OpenShop(false);
	Player.Run(1);
	phone.Failures["StoreV2.transactionFinish"] = int(ResultCode::StoreV2VaxiFinishFail);
	Player.Tap("PurchaseButton", 1);
	Press({"YesButton"});
	EXPECT_EQ(phone.Unfinished.size(), 1u);

	Player.ClosePopups();
	PackageShopPopup::OpenShop(false);
	Player.Run(1);
	EXPECT_EQ(Player.Asked["/package/buy"], 2);
	EXPECT_EQ(Player.Hero().Mail.Mails().size(), letters + 1);
	EXPECT_THAT(Player.Words(), Not(HasSubstr("Whatever was bought")));
	Press({"BtnDone"});
}

TEST_F(SideRoadsTest, MedalsAreClaimedStepByStepAndMithrilIsReported)
{
	Player.Phone();
	Player.Arrive(DoSomeMissions);
	EnterFacility(Player, "MissionButton");
	const auto claims = Overhear<ReqMissionMedalReward>(Player);
	Press({"PurchaseButton", "YesButton"});
	Player.Run(3);
	const auto rowOf = [](int step) { return UidOf("mission_reward.season1.", step); };
	for(int place = 0; place < 3 && !User().CheckAnalyticHappened(AnalyticEvent::MithrilComplete); ++place) {
		Player.Tap("RewardRight", place);
		Player.Run(1);
	}
	ASSERT_FALSE(claims->empty());
	EXPECT_TRUE(claims->back().IsSpecial());
	EXPECT_EQ(claims->back().MedalRewardUid(), rowOf(3));
	EXPECT_TRUE(User().CheckAnalyticHappened(AnalyticEvent::MithrilComplete));

	Player.Tap("RewardLeft", 1);
	Player.Run(1);
	EXPECT_FALSE(claims->back().IsSpecial());
	EXPECT_EQ(User().MissionReward->RewardUids().size(), 2);
	EXPECT_TRUE(UIManager::Instance()->IsPopupOpened("ItemAcquirementPopup"));
}

TEST_F(SideRoadsTest, ANewSeasonIsAnnouncedOnce)
{
	Player.Arrive(
	    [](StandIn::Hero &hero) { hero.State.MutableMissionReward()->SetStartTimestamp(TavroTime::UtcNowULong() - 1); });
	Player.GoTo(SceneType::Lobby);
	Player.WaitUntil("the season's notice", [&] { return Player.CanTap("MoveButton"); });
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.mission.season.start")));
	EXPECT_EQ(SettingManager::Instance().CharacterData()->MissionRewardDbId, User().MissionReward->Dbid());
	EXPECT_FALSE(User().NeedNewMissionAlert);
}

TEST_F(SideRoadsTest, TheShopIsPolledWhenTheMarketRestocks)
{
	Player.Arrive();
	Player.Run(5);
	ResShopItemList shops;
	auto &market = *shops.MutableShopInfo()->AddResetInfo();
	market.SetShopType(GameData::Shop_Market);
	market.SetResetTimestamp(TavroTime::UtcNowULong() + 4'000);
	RedDotManager::Instance()->OnShopCheck(shops);
	const int polls = Player.Asked["/shop/itemlist"];
	Player.Run(4);
	EXPECT_EQ(Player.Asked["/shop/itemlist"], polls);
	Player.Run(10);
	EXPECT_EQ(Player.Asked["/shop/itemlist"], polls + 1);
}

TEST_F(SideRoadsTest, TheNightSwitchIsForKoreaInKorean)
{
	auto &phone = Player.Phone();
	Player.Arrive();
	SettingManager::Instance().SetCurrentLanguage("ko");
	PopUp<GameSettingPopup>();
	Player.Run(.5f);
	Press({"PushNight", "SaveButton"});
	EXPECT_TRUE(phone.AgreesAtNight);
}

TEST_F(SideRoadsTest, TheModeDecidesWhichLinksAreOfferedAndAFailedUnlinkIsTold)
{
	auto &phone = Player.Phone();
	phone.Providers = {1, 3};
	Player.Arrive();
	for(const auto &[mode, count] : {std::pair(ServerMode::Zuz, 1u), {ServerMode::Xarn, 2u}, {ServerMode::Development, 3u}}) {
		AppVersionInfo::Instance().Mode = mode;
		OpenAccount();
		EXPECT_EQ(World::FindAll<QornIdpConnection>().size(), count) << int(mode);
	}
	phone.Failures["AccountV2Helper.disconnect"] = int(ResultCode::AccountV2NetworkError);
	Press({"Connections", "BtnDualYes"});
	EXPECT_THAT(Player.Words(), HasSubstr(Lang("lang.error.desc.disconnect.fail.qorn.login")));
	EXPECT_EQ(phone.Providers.size(), 2u);
}

TEST_F(SideRoadsTest, TheTitleSavesPreferencesAndFetchesItsDataAnewAfterAReset)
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

TEST_F(SideRoadsTest, ADeveloperSignsInWithHisTestAccountAndIsToldWhyAHeroStays)
{
	const StandIn::Hero &hero = Neighbour{Player.Server}.Begin("Hilde", "Bramwell");
	Player.Server.Game.Ledger.Accounts.at(hero.State.Character().UserId()).State.MutableUser()->SetPlayerId(77);
	TavroFile::WriteFile(Device::Get().DataFolder(), "server_setting.json",
	                     R"({"TestQornLogin": true, "PlayerId": 77, "QornToken": "t", "ServerList": [{"Url": ")" +
	                         Player.Server.Address() + R"(", "ServerId": "1"}]})");
	ComeToTitle();
	Press({"TouchToStartSection", "HackButton"});
	Player.WaitForScene(SceneType::CharacterSelect);

	for(const auto &[code, reason] : {std::pair(ResponseInfo::ER_CHARACTER_DELETE_PARTY, "Leave the party first."),
	                                  {ResponseInfo::ER_CHARACTER_DELETE_MAIL, "There is still something in the mail."},
	                                  {ResponseInfo::ER_CHARACTER_DELETE_TIME, "A character can be deleted a day after"}}) {
		Player.Refusals["/character/delete"] = code;
		Press({"DeleteButton"});
		Player.Write("ConfirmInput", Lang("lang.common.delete.now"));
		Press({"YesButton"});
		EXPECT_THAT(Player.Words(), HasSubstr(reason));
		Press({"BtnDone"});
	}
	EXPECT_EQ(User().Characters.size(), 1u);
}

TEST_F(SideRoadsTest, TheLeagueThatIsChosenGoesWithTheNewHero)
{
	Player.Server.Game.HasLeagues = true;
	Neighbour{Player.Server}.Begin("Hilde", "Bramwell");
	ComeToTitle();
	SignIn(Player, "Hilde");
	Player.WaitForScene(SceneType::CharacterSelect);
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

} // namespace
} // namespace Tavro
