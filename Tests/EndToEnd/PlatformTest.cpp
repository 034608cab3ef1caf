#include "EndToEnd/VisitTest.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/qorn/ResultCode.h"
#include "DevServer/PlatformStandIn.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace testing;
using Manager = QornSDKManager;
using enum Qorn::ResultCode;

struct PlatformTest : VisitTest {
	~PlatformTest() override { AppVersionInfo::Instance().Mode = ServerMode::Development; }

	StandIn::PlatformStandIn &Phone = Player.Phone();
};

TEST_F(PlatformTest, ThePlayerIsToldWhatHasFailed)
{
	Player.Arrive();
	Player.ClosePopups();
	const struct {
		const char *Call;
		Qorn::ResultCode Code;
		void (*Start)();
		/// The key of the message.
		const char *Text;
	} cases[] = {
	    {"StoreV2.marketConnect", StoreV2FailMarketConnect, [] { User().StartRoutine(Manager::ConnectMarket()); },
	     "lang.error.link.desc.google"},
	    {"StoreV2.purchase", StoreV2VaxiPurchaseNetworkError, [] { Manager::Purchase("p", {}); },
	     "Vaxi Market에 구매 처리 중 문제가 발생하였습니다."},
	    {"StoreV2.purchase", StoreV2PlayStorePending, [] { Manager::Purchase("p", {}); }, "lang.purchase.error.desc.pending"},
	    {"StoreV2.purchase", StoreV2NeedMarketConnect, [] { Manager::Purchase("p", {}); }, "lang.error.desc.google.login.please"},
	    {"StoreV2.restore", StoreV2FailToRestore, [] { Manager::Restore({}); }, "lang.error.desc.google.while.purchase.restore"},
	    {"StoreV2.transactionFinish", StoreV2PlayStoreFinishFail, [] { Manager::PurchaseFinished("p", {}); },
	     "lang.error.desc.check.abnormal.purchase.path.or.contact.qorn"},
	    {"StoreV2.transactionMultiFinish", StoreV2PlayStoreFinishFail, [] { Manager::MultiPurchaseFinished({"p"}, {}); },
	     "lang.error.desc.check.abnormal.purchase.path.or.contact.qorn"},
	    {"AccountV2.showSignIn", AccountV2ResponseFailProviderUserID, [] { Manager::ShowSignIn({}); },
	     "lang.qorn.error.desc.no.receive.provider.user.info"},
	    {"AccountV2.showSignIn", AccountV2NetworkError, [] { Manager::ShowSignIn({}); },
	     "lang.qorn.error.desc.fail.server.connect"}};
	for(const auto &one : cases) {
		Phone.Failures[one.Call] = int(one.Code);
		one.Start();
		Player.Look(one.Call);
		const std::string text = TextDataManager::GetText(one.Text);
		EXPECT_NE(text, one.Text);
		EXPECT_THAT(Player.Words(), HasSubstr(text)) << one.Call;
		Player.Tap("BtnDone");
		Player.Run(.5f);
	}

	// Builds without a store don't connect to one.
	AppVersionInfo::Instance().Mode = ServerMode::Zuz;
	Phone.Failures["StoreV2.purchase"] = int(StoreV2NeedMarketConnect);
	Manager::Purchase("p", {});
	Player.Run(.5f);
	EXPECT_FALSE(Player.CanTap("BtnDone"));
}

TEST_F(PlatformTest, AViewHoldsItsCallUntilThePlayerChooses)
{
	std::vector<std::string> opened;
	Phone.IsSignedIn = false;
	Phone.OnView = [&](const std::string &title, const auto &, const auto &choose) {
		opened.push_back(title);
		choose(0);
	};
	Player.Arrive();
	Player.ClosePopups();
	Manager::ShowTerms({});
	Manager::ShowCommunity({});
	Player.Run(.5f);
	EXPECT_THAT(opened, ElementsAre("Sign in", "Terms", "Community"));

	for(const auto &[button, text] :
	    {std::pair(1, "lang.purchase.error.desc.cancel"), {2, "lang.error.desc.google.processing.purchase"}}) {
		Phone.OnView = [button = size_t(button)](const auto &, const auto &, const auto &choose) { choose(button); };
		Manager::Purchase("lantern.gem.1", {});
		Player.Run(.5f);
		EXPECT_THAT(Player.Words(), HasSubstr(TextDataManager::GetText(text)));
		Player.Tap("BtnDone");
		Player.Run(.5f);
	}
	EXPECT_THAT(Phone.Unfinished, IsEmpty());
}

TEST_F(PlatformTest, MaintenanceHoldsTheLogin)
{
	Phone.Maintenance = "Closed until noon";
	Player.Start();
	Player.Tap("SurimakCI");
	Player.WaitUntil("the notice", Manager::MaintenanceNeeded);
	Player.Run(3);
	EXPECT_EQ(Manager::MaintenanceInfoList().at(0).title, Phone.Maintenance);
	EXPECT_THAT(Player.Asked, IsEmpty());
}

TEST_F(PlatformTest, APhoneHearsOfPagesRemindersAndSignOuts)
{
	Player.Arrive();
	const auto last = [&](const char *call) { return std::exchange(Phone.LastCalls[call], {}); };
	EXPECT_THAT(last("Push.registerLocalPush"), AllOf(HasSubstr(R"("after":86400)"), HasSubstr(R"("noticeID":1)")));
	Player.WaitUntil("the notices",
	                 [&] { return Phone.LastCalls["Promotion.showPromotion"].find("NOTICE") != std::string::npos; });
	// The notices wait until the banners are closed, or fail to open.
	for(const Qorn::ResultCode banners : {Success, CommonUnknown}) {
		Phone.Failures["Promotion.showPromotion"] = int(banners);
		User().StartRoutine(Manager::ShowPromotionsOnLoginAsync(true));
		EXPECT_THAT(last("Promotion.showPromotion"), HasSubstr("BANNER"));
		Player.Run(.5f);
		EXPECT_THAT(last("Promotion.showPromotion"), HasSubstr("NOTICE"));
	}
	EXPECT_THAT(last("Promotion.setAdditionalInfo"), HasSubstr(R"({\"characterid\":\")" + User().CharacterId));

	// The first exploration to end is announced, unless that is within half an hour.
	User().Explorations.clear();
	for(const uint64_t minutes : {10, 120, 60}) {
		DBExploration &exploration = *User().Explorations.emplace_back(std::make_shared<DBExploration>());
		exploration.SetProcess("process");
		exploration.SetEndTimestamp(TavroTime::UtcNowULong() + minutes * 60'000);
	}
	User().ResetExplorationPush();
	EXPECT_THAT(last("Push.registerLocalPush"), AllOf(HasSubstr(R"("after":3600)"), HasSubstr(R"("noticeID":2)")));
	SettingManager::Instance().UserData()->GameSetting.PushExplore = false;
	User().ResetExplorationPush();
	EXPECT_EQ(last("Push.registerLocalPush"), "");
	User().Explorations.clear();

	for(const auto &[mode, key] : {std::pair(ServerMode::Release, "360273"), {ServerMode::Xarn, "360380"}}) {
		AppVersionInfo::Instance().Mode = mode;
		Manager::ShowHelp();
		EXPECT_THAT(last("Promotion.showCustomContents"), HasSubstr(key));
	}

	// A guest is signed out only if forced.
	Phone.Providers.clear();
	Manager::UpdatePlayerInfo();
	for(const bool force : {false, true}) {
		Manager::SignOut({}, force);
		Player.Run(.2f);
		EXPECT_EQ(Manager::playerId(), force ? 0 : Phone.PlayerId);
	}
}

TEST_F(PlatformTest, TheTimeZoneIsAskedFor)
{
	Player.Start();
	std::string answer;
	Player.Net.Serve(Manager::Setting("TimeZoneUrl_sandbox"), [&](const WebRequest &) { return WebAnswer{200, answer}; });
	for(const auto &[text, zone] :
	    {std::pair(R"({"result_code":0,"timezone":{"zone_name":"Asia\/Seoul"}})", "Asia/Seoul"), {"<html>", ""}}) {
		answer = text;
		User().StartRoutine(Manager::CheckTimezoneRoutine(Qorn::ZoneType::SANDBOX));
		Player.Run(.5f);
		EXPECT_EQ(Manager::CurrentTimezone().value_or(TimezoneData()).zone_name, zone);
	}
}

} // namespace
} // namespace Tavro
