#include "Client/qorn/AccountV2.h"
#include "Client/qorn/Analytics.h"
#include "Client/qorn/IAP.h"
#include "Client/qorn/Promotion.h"
#include "Client/qorn/Push.h"
#include "Client/qorn/Services.h"
#include "Client/qorn/StoreV2.h"
#include "Engine/Device/NativeBridge.h"
#include "Engine/Objects/World.h"

#include <gmock/gmock.h>

namespace Tavro::Qorn {
namespace {

using namespace testing;
using AccountV2::ProviderType;

/// Notes the last call, and replies what it is told to.
struct Echo : NativeBridge {
	std::string Call(const std::string &text) override { return Heard = text, Reply; }
	std::string Heard, Reply;
};

struct QornTest : Test {
	QornTest() { QornPlugin::InitPlugin(); }
	~QornTest() override
	{
		World::Find<QornPlugin>()->Owner().DestroyNow();
		NativeBridge::Drop();
	}
	/// To the last call; later members win.
	void Answer(const std::string &members = "", const std::string &result = R"("resultAPI":{})")
	{
		const Json call = Parse(Native.Heard);
		const Json head = {{"class", call["class"]}, {"method", call["method"]}, {"handler", At(call, "handler")}};
		std::string text = Print(head);
		text.back() = ',';
		QornPlugin::callEngine(text + result + (members.empty() ? "" : ",") + members + "}");
	}
	/// What the last call has added to the head.
	std::string Sent() const { return Native.Heard.substr(Native.Heard.find("\"tavro\"") + 7); }

	Echo &Native = NativeBridge::Use<Echo>();
	std::vector<std::string> Told;
};

TEST_F(QornTest, ATextCantBreakOutOfItsCall)
{
	LocalPush push;
	push.noticeId = 2;
	push.title = "\",\"msg\":\"x\\\n";
	Push::registerLocalPush(push, {});
	const Json call = Json::parse(Native.Heard);
	EXPECT_THAT(Native.Heard, StartsWith(R"({"targetObject":"QornPlugin","class":"Push","method":"registerLocalPush",)"));
	EXPECT_FALSE(call.contains("handler"));
	EXPECT_EQ(call["localPush"].size(), 15u);
	EXPECT_EQ(call["localPush"]["title"], push.title);
	EXPECT_EQ(call["localPush"]["msg"], "");
	EXPECT_EQ(call["localPush"]["noticeID"], 2);
	EXPECT_TRUE(call["localPush"]["icon_color"].is_null());
}

TEST_F(QornTest, CallsAreSpelledAsTheNativeSideReadsThem)
{
	const std::pair<void (*)(), const char *> cases[] = {
	    {[] { Promotion::setAdditionalInfo(R"({\"a\":\"1\"})"); }, R"(,"setAdditionalInfo":"{\"a\":\"1\"}"})"},
	    {[] {
		     DataStore::set({{"a", "b"}}, {});
	     },
	     R"(,"data":"{\"a\":\"b\"}"})"},
	    {[] { Logger::log("\t\"é"); }, R"(,"tag":"","level":"L","msg":"\t\"\u00e9"})"},
	    {[] {
		     Logger::setLogFilter({LogType::Info, LogType::None});
	     },
	     R"(,"logFilter":{"coreLog":"Info","serviceLog":"None"}})"},
	    {[] {
		     Push::unregisterLocalPushes({3, 4});
	     },
	     R"(,"noticeIDs":["3","4"]})"},
	    {[] { StoreV2::transactionMultiFinish({}, {}); }, R"(,"marketPidList":null})"},
	    {[] { AccountV2::connect(ProviderType::GOOGLE, {}); }, R"(,"providerType":"GOOGLE"})"},
	    {[] { AccountV2::Helper::showConflict(AccountV2::Helper::ConflictSingleViewInfo(7), {}); },
	     R"(,"playerData":{"player_id":7,"game_data":{}}})"},
	    {[] { Promotion::getBannerInfo(PromotionCampaignType::ALL, PromotionBannerType::ROLLING, {}); },
	     R"(,"campaignType":"all","bannerType":"rolling"})"},
	    {[] { Configuration::getPermissionViewData(QORNLanguage(16)); }, R"(,"language":""})"}};
	for(const auto &[call, fields] : cases) {
		call();
		EXPECT_EQ(Sent(), fields);
	}
}

TEST_F(QornTest, GettersHaveTheirDefaults)
{
	for(const char *reply : {"", "{", "[1]", R"({"getZone":"real","getHttpReadTimeout":"9","getPlayerInfo":3})"}) {
		Native.Reply = reply;
		EXPECT_EQ(Configuration::getZone(), ZoneType::SANDBOX);
		EXPECT_EQ(Configuration::getHttpReadTimeout(), 15);
		EXPECT_EQ(AccountV2::getPlayerInfo().playerId, 0);
		EXPECT_EQ(StoreV2::getSelectedMarket(), StoreV2Type::NOT_SELECTED);
		EXPECT_EQ(Promotion::getOfferwallState(), OfferwallState::UNKNOWN);
		EXPECT_ANY_THROW(Configuration::getQornTheme());
	}
	Native.Reply = R"({"getZone":"REAL","storev2Type":"qornstore","offerwallState":"enabled","idpList":["GOOGLE","3"]})";
	EXPECT_EQ(Configuration::getZone(), ZoneType::REAL);
	EXPECT_EQ(StoreV2::getSelectedMarket(), StoreV2Type::GOOGLE_PLAYSTORE);
	EXPECT_EQ(Promotion::getOfferwallState(), OfferwallState::ENABLED);
	EXPECT_THAT(AccountV2::Helper::getIDPList(), ElementsAre(ProviderType::GOOGLE, ProviderType::GUEST));
}

TEST_F(QornTest, AnAnswerReachesItsCallerOnceOrNobody)
{
	const auto ask = [&] { AccountV2::signOut([&](const ResultAPI &) { Told.push_back("out"); }); };
	ask();
	for(const char *noise : {"", "\"", "\"\\", "{}", "null", R"({"class":7,"handler":"0"})"})
		QornPlugin::callEngine(noise);
	QornPlugin::callEngine(std::string(100'000, '[') + std::string(100'000, ']'));
	for(const char *other : {R"("class":"accountv2")", R"("class":"ProviderApple")", R"("class":"Analytics")", R"("handler":-1)"})
		Answer(other);
	EXPECT_THAT(Told, IsEmpty());
	Answer();
	Answer();
	EXPECT_THAT(Told, SizeIs(1));

	// These use the handler up.
	ask();
	Answer("", R"("noResult":1)");
	Answer();
	ask();
	Answer(R"("method":"connect")");
	Answer();
	EXPECT_THAT(Told, SizeIs(1));
}

TEST_F(QornTest, AViewTellsEachEventOnceAndAListenerStays)
{
	Promotion::showNews("", [&](const ResultAPI &, PromotionEventType event) { Told.push_back(Name(event)); });
	for(const std::string event : {"open", "CLOSE", "CLOSE", "EXIT", "", "START_PLAYBACK"})
		Answer(R"("promotionEventType":")" + event + '"');
	EXPECT_THAT(std::exchange(Told, {}), ElementsAre("OPEN", "CLOSE", "START_PLAYBACK"));

	for(const char *name : {"first", "second"})
		AccountV2::setProviderChangedListener([&, name](const auto &...) { Told.push_back(name); });
	Answer();
	Answer(R"("handler":-1)");
	EXPECT_THAT(Told, ElementsAre("second", "second"));
}

TEST_F(QornTest, ResultsKnowSuccessAndExit)
{
	const struct {
		const char *Text, *Names;
		bool IsSuccess, NeedsExit;
	} cases[] = {{"{}", "SUCCESS Success", true, false},
	             {R"({"errorCode":5})", "UNKNOWN Success", true, false},
	             {R"({"errorCode":-8,"code":-12})", "RESPONSE_FAIL CommonUnknown", false, false},
	             {R"({"errorCode":12,"code":-6110000})", "ITEM_PENDING StoreV2QornStoreSuccess", true, false},
	             {R"({"errorCode":-6,"code":-6100311})", "CANCELED StoreV2CancelPayment", false, false},
	             {R"({"errorCode":-8,"code":-1200053})", "RESPONSE_FAIL AccountV2MaintenanceActionDone", false, false},
	             {R"({"errorCode":-8,"code":-6000021})", "RESPONSE_FAIL IAPDialogTimeover_DoExit", false, true}};
	for(const auto &one : cases) {
		const auto result = Value<ResultAPI>(Parse(one.Text));
		EXPECT_EQ(Name(result.errorCode) + " " + Name(result.code), one.Names);
		EXPECT_EQ(result.isSuccess(), one.IsSuccess) << one.Text;
		EXPECT_EQ(result.needExit(), one.NeedsExit) << one.Text;
	}
}

TEST_F(QornTest, ProofsStayAsTheyCameAndOutOfTheLog)
{
	std::vector<std::optional<StoreV2Receipt>> receipts;
	StoreV2::restore([&](const ResultAPI &, const auto &found) { receipts = found; });
	Answer(R"("storev2ReceiptList":[{"bypassInfo":"a\/b\"\\secret","purchaseTime":5,"product":{"marketPid":"p"}},)"
	       R"({"type":"NOT_SELECTED"}])");
	ASSERT_TRUE(receipts.size() == 2 && receipts[0] && !receipts[1]);
	EXPECT_EQ(receipts[0]->bypassInfo, R"(a\/b\"\\secret)");
	EXPECT_EQ(receipts[0]->product.marketPid, "p");
	EXPECT_THAT(receipts[0]->marketFields, ElementsAre(Pair("purchaseTime", "5")));
	EXPECT_THAT(toString(*receipts[0]), Not(HasSubstr("secret")));

	std::optional<AccountV2::PlayerInfo> player;
	AccountV2::Helper::signIn([&](const ResultAPI &, const auto &found) { player = found; });
	Answer(R"("playerInfo":{"playerId":9007199254740993,"playerToken":"secret","providerInfoData":[{"providerType":3}]})");
	ASSERT_TRUE(player);
	EXPECT_EQ(player->playerId, 9007199254740993);
	EXPECT_EQ(player->playerToken, "secret");
	EXPECT_TRUE(QornExtention::IsSignedInGoogle(&*player));
	EXPECT_THAT(toString(*player), AllOf(HasSubstr("GOOGLE"), Not(HasSubstr("secret"))));
}

TEST_F(QornTest, WhatComesWrappedIsUnwrapped)
{
	DataStore::getUsersData("k", [&](const ResultAPI &, Text, const auto &data) { Told.push_back(data.at(1002)); });
	Answer(R"("usersData":"{\"1001\":\"a\",\"1002\":\"b\"}")");
	DataStore::getUsersData("k", [&](const auto &...) { Told.push_back("no number"); });
	Answer(R"("usersData":"{\"1x\":\"a\"}")");
	ProviderGoogle::getGooglePlayerId([&](const ResultAPI &, Text id, Text code) { Told.push_back(id + code); });
	Answer(R"("googlePlayerId":"aWQ=")");
	Promotion::getAppInvitationData([&](const ResultAPI &, const AppInvitationData &data) {
		EXPECT_THAT(data.qrcode, ElementsAre(10, 255));
		Told.push_back(data.inviteCommonLink + data.toJson()["qrcode"].get<std::string>());
	});
	Answer(R"("appInvitationData":{"qrcode":"0aFF1","inviteCommonLink":"a\/"})");
	IAP::initialize([&](const ResultAPI &, const auto &markets) { Told.push_back(Name(markets.at(1))); });
	Answer(R"("iapTypeList":["ONESTORE","google_playstore","QORN_VAXI"])");
	EXPECT_THAT(Told, ElementsAre("b", "id", "a/0aff", "QORN_VAXI"));
}

} // namespace
} // namespace Tavro::Qorn
