/*
 * Checks the Qorn calls in both directions: the JSON text that a call hands to the native side,
 * and what the game gets from the text that comes back. A bridge that keeps the last call and
 * returns a prepared reply stands in for the native side. Getters read that reply at once, so it
 * has to be set before the call. Calls with a callback are answered afterwards, by sending text
 * with the last call's header through QornPlugin::callEngine. Single tests take the special cases,
 * and a table of operations runs through one loop that checks both directions for each row.
 */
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

/// Records the last call, and returns the given reply.
struct Echo : NativeBridge {
	std::string Call(const std::string &text) override
	{
		// Each call overwrites the one before, so a test has to look at a call, or answer it,
		// before it makes the next.
		Heard = text;
		return Reply;
	}
	std::string Heard, Reply;
};

struct QornTest : Test {
	QornTest() { QornPlugin::InitPlugin(); }
	// Undoes the setup in reverse: first the object that owns the plugin, then the bridge. The
	// world and the bridge are reached through static functions and so aren't tied to the
	// fixture's life; the next test sets both up again.
	~QornTest() override
	{
		World::Find<QornPlugin>()->Owner().DestroyNow();
		NativeBridge::Drop();
	}
	/// Answers the last call; later members replace earlier ones.
	void Answer(const std::string &members = "", const std::string &result = R"("resultAPI":{})")
	{
		// The answer borrows its header from the call, so it must come before any other call. The
		// handler is read with At because a call without a callback has none, and the index
		// operator of a constant JSON object may not be used for a missing key.
		const Json call = Parse(Native.Heard);
		const Json head = {{"class", call["class"]}, {"method", call["method"]}, {"handler", At(call, "handler")}};
		std::string text = Print(head);
		// The closing brace becomes a comma, and the rest is added as plain text: {"class":"IAP"}
		// turns into {"class":"IAP","resultAPI":{},"balance":7}. Building it as text lets a test
		// repeat a key or send exact escapes, which a JSON object would not preserve.
		text.back() = ',';
		QornPlugin::callEngine(text + result + (members.empty() ? "" : ",") + members + "}");
	}
	/// The fields of the last call, without its header.
	std::string Sent() const { return Native.Heard.substr(Native.Heard.find("\"tavro\"") + 7); }

	// Member initializers run before the constructor's body, so the bridge is already in place
	// when InitPlugin is called.
	Echo &Native = NativeBridge::Use<Echo>();
	// What the callbacks of a test were told, in order. A callback that should stay silent shows
	// up here as an extra entry.
	std::vector<std::string> Told;
};

TEST_F(QornTest, ATextCantBreakOutOfItsCall)
{
	LocalPush push;
	push.noticeId = 2;
	// Pasted in without escaping, this title would end its own string and add a second "msg" with
	// its own text. The checks below want the title back unchanged and "msg" still empty.
	push.title = "\",\"msg\":\"x\\\n";
	Push::registerLocalPush(push, {});
	const Json call = Json::parse(Native.Heard);
	EXPECT_THAT(Native.Heard, StartsWith(R"({"targetObject":"QornPlugin","class":"Push","method":"registerLocalPush",)"));
	// An empty callback leaves the handler out of the call altogether, instead of sending a number
	// that nobody waits for.
	EXPECT_FALSE(call.contains("handler"));
	// The number of fields is fixed, whether they were set or not. Here three members at most
	// differ from a new LocalPush, and still 15 are sent.
	EXPECT_EQ(call["localPush"].size(), 15u);
	EXPECT_EQ(call["localPush"]["title"], push.title);
	EXPECT_EQ(call["localPush"]["msg"], "");
	EXPECT_EQ(call["localPush"]["noticeID"], 2);
	// An unset colour is sent as null and not left out. The key must exist for this line to be
	// valid, since the object is constant.
	EXPECT_TRUE(call["localPush"]["icon_color"].is_null());
}

// Compares the text itself, not the parsed values, so the order of the fields, the escapes and the
// quotes around numbers count too.
TEST_F(QornTest, CallsAreSpelledAsTheNativeSideReadsThem)
{
	const std::pair<void (*)(), const char *> cases[] = {
	    {[] { Promotion::setAdditionalInfo(R"({\"a\":\"1\"})"); }, R"(,"setAdditionalInfo":"{\"a\":\"1\"}"})"},
	    {[] {
		     // The map travels as JSON text inside a string, not as a nested object, which is why
		     // the expected quotes are escaped.
		     DataStore::set({{"a", "b"}}, {});
	     },
	     R"(,"data":"{\"a\":\"b\"}"})"},
	    {[] { Logger::log("\t\"é"); }, R"(,"tag":"","level":"L","msg":"\t\"\u00e9"})"},
	    {[] {
		     Logger::setLogFilter({LogType::Info, LogType::None});
	     },
	     R"(,"logFilter":{"coreLog":"Info","serviceLog":"None"}})"},
	    {[] {
		     // The ids are given as numbers but go out as strings.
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
		// Sent starts right behind the quoted word "tavro", which is 7 characters long with its
		// quotes. The expected texts therefore begin with a comma and end with the brace that
		// closes the call.
		EXPECT_EQ(Sent(), fields);
	}
}

TEST_F(QornTest, GettersHaveTheirDefaults)
{
	// The replies are empty, cut off, no object, and an object whose members have the wrong form:
	// a zone in small letters, a number in quotes and a number where a player should be. None of
	// them may reach the caller as a value.
	for(const char *reply : {"", "{", "[1]", R"({"getZone":"real","getHttpReadTimeout":"9","getPlayerInfo":3})"}) {
		Native.Reply = reply;
		EXPECT_EQ(Configuration::getZone(), ZoneType::SANDBOX);
		// The text "9" isn't converted to a number; the default of 15 stands.
		EXPECT_EQ(Configuration::getHttpReadTimeout(), 15);
		EXPECT_EQ(AccountV2::getPlayerInfo().playerId, 0);
		EXPECT_EQ(StoreV2::getSelectedMarket(), StoreV2Type::NOT_SELECTED);
		EXPECT_EQ(Promotion::getOfferwallState(), OfferwallState::UNKNOWN);
		// The theme has no default. Whoever asks for it must be ready for an exception when the
		// reply doesn't hold one.
		EXPECT_ANY_THROW(Configuration::getQornTheme());
	}
	// How strictly a name is read depends on its type. "enabled" in small letters is accepted as
	// ENABLED, while the "real" of the last loop was not accepted as REAL.
	Native.Reply = R"({"getZone":"REAL","storev2Type":"qornstore","offerwallState":"enabled","idpList":["GOOGLE","3"]})";
	EXPECT_EQ(Configuration::getZone(), ZoneType::REAL);
	// A missing store and an unknown one differ: without the member the result is NOT_SELECTED, as
	// in the loop above, but a name that isn't recognised, such as "qornstore", gives
	// GOOGLE_PLAYSTORE.
	EXPECT_EQ(StoreV2::getSelectedMarket(), StoreV2Type::GOOGLE_PLAYSTORE);
	EXPECT_EQ(Promotion::getOfferwallState(), OfferwallState::ENABLED);
	// The text "3" isn't taken for the provider with that number, so it falls back to GUEST and
	// keeps its place in the list. A real number 3 does mean GOOGLE, as the player in a later test
	// shows.
	EXPECT_THAT(AccountV2::Helper::getIDPList(), ElementsAre(ProviderType::GOOGLE, ProviderType::GUEST));
}

TEST_F(QornTest, AnAnswerReachesItsCallerOnceOrNobody)
{
	// Makes a call that waits for one answer. It is used again below because an answer, even a
	// useless one, can use up the handler.
	const auto ask = [&] { AccountV2::signOut([&](const ResultAPI &) { Told.push_back("out"); }); };
	ask();
	// Text that is no answer: empty, an unfinished string, an object without a header, null, and a
	// header whose class is a number and whose handler is a string. It must neither throw nor
	// disturb the caller who is still waiting.
	for(const char *noise : {"", "\"", "\"\\", "{}", "null", R"({"class":7,"handler":"0"})"})
		QornPlugin::callEngine(noise);
	// Valid JSON, but nested 100,000 deep. Code that called itself once for each level, while
	// reading or while freeing the value, could run out of stack here.
	QornPlugin::callEngine(std::string(100'000, '[') + std::string(100'000, ']'));
	// These members come after the borrowed header and replace parts of it. A class that differs,
	// even just in its capitals, or a handler of -1 finds nobody, and the waiting call isn't used
	// up: the plain answer below still arrives.
	for(const char *other : {R"("class":"accountv2")", R"("class":"ProviderApple")", R"("class":"Analytics")", R"("handler":-1)"})
		Answer(other);
	EXPECT_THAT(Told, IsEmpty());
	Answer();
	// The first answer has taken the handler away, so the same text a second time reaches nobody.
	Answer();
	EXPECT_THAT(Told, SizeIs(1));

	// These use the handler up.
	ask();
	// Here "noResult" takes the place of the result, so the caller hears nothing. The handler is
	// gone all the same, and the correct answer that follows comes too late.
	Answer("", R"("noResult":1)");
	Answer();
	ask();
	// The class and handler fit but the method doesn't. Unlike a wrong class, this uses the
	// handler up, so Told still has its single entry at the end.
	Answer(R"("method":"connect")");
	Answer();
	EXPECT_THAT(Told, SizeIs(1));
}

TEST_F(QornTest, AViewTellsEachEventOnceAndAListenerStays)
{
	// The callback of a view isn't dropped after its first answer, because a view reports several
	// events during its life.
	Promotion::showNews("", [&](const ResultAPI &, PromotionEventType event) { Told.push_back(Name(event)); });
	// Six answers give three entries: "open" is recognised in small letters, the second CLOSE is a
	// repeat, and EXIT and the empty name aren't passed on. START_PLAYBACK still arrives after
	// CLOSE, so closing doesn't remove the handler.
	for(const std::string event : {"open", "CLOSE", "CLOSE", "EXIT", "", "START_PLAYBACK"})
		Answer(R"("promotionEventType":")" + event + '"');
	// The exchange also empties Told, so the second half of the test starts with nothing in it.
	EXPECT_THAT(std::exchange(Told, {}), ElementsAre("OPEN", "CLOSE", "START_PLAYBACK"));

	// The name is captured by value, since the loop's variable is gone when the answers come.
	// Setting the second listener replaces the first.
	for(const char *name : {"first", "second"})
		AccountV2::setProviderChangedListener([&, name](const auto &...) { Told.push_back(name); });
	Answer();
	// A listener is found even with a handler of -1, where an ordinary call such as signOut gets
	// nothing. It also stays after an answer, hence "second" twice.
	Answer(R"("handler":-1)");
	EXPECT_THAT(Told, ElementsAre("second", "second"));
}

TEST_F(QornTest, ResultsKnowSuccessAndExit)
{
	// Names joins the names of both codes with a blank. The rows show that success doesn't need
	// the name SUCCESS: 5 is read as UNKNOWN and 12 as ITEM_PENDING, and both succeed, while -6
	// and -8 fail. Failing isn't enough for an exit either: -1200053 doesn't ask for one, -6000021
	// does.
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
		// The row's text is added to the message, because the line number is the same for each
		// row.
		EXPECT_EQ(result.isSuccess(), one.IsSuccess) << one.Text;
		EXPECT_EQ(result.needExit(), one.NeedsExit) << one.Text;
	}
}

TEST_F(QornTest, ProofsStayAsTheyCameAndOutOfTheLog)
{
	// An entry without a usable receipt stays in the list as an empty optional. So the list keeps
	// its length, and a reader has to test an entry before using it.
	std::vector<std::optional<StoreV2Receipt>> receipts;
	StoreV2::restore([&](const ResultAPI &, const auto &found) { receipts = found; });
	Answer(R"("storev2ReceiptList":[{"bypassInfo":"a\/b\"\\secret","purchaseTime":5,"product":{"marketPid":"p"}},)"
	       R"({"type":"NOT_SELECTED"}])");
	// Stops the test here if the list has another shape, since the lines below read the first
	// entry without asking again.
	ASSERT_TRUE(receipts.size() == 2 && receipts[0] && !receipts[1]);
	// The proof keeps the escapes it had on the wire. Decoding would make a/b"\secret of it, which
	// is no longer the same text, so it has to be cut from the answer as it stands.
	EXPECT_EQ(receipts[0]->bypassInfo, R"(a\/b\"\\secret)");
	EXPECT_EQ(receipts[0]->product.marketPid, "p");
	// A member that the receipt has no field for is kept under its name, as text: the number 5
	// becomes "5". The product and the proof have fields of their own and don't appear here again.
	EXPECT_THAT(receipts[0]->marketFields, ElementsAre(Pair("purchaseTime", "5")));
	// The printed form may end up in a log, so the proof must not be part of it.
	EXPECT_THAT(toString(*receipts[0]), Not(HasSubstr("secret")));

	std::optional<AccountV2::PlayerInfo> player;
	AccountV2::Helper::signIn([&](const ResultAPI &, const auto &found) { player = found; });
	Answer(R"("playerInfo":{"playerId":9007199254740993,"playerToken":"secret","providerInfoData":[{"providerType":3}]})");
	ASSERT_TRUE(player);
	// This id is 2 to the power of 53, plus 1. A double can't hold it and would give
	// 9007199254740992, so the id must stay an integer all the way.
	EXPECT_EQ(player->playerId, 9007199254740993);
	EXPECT_EQ(player->playerToken, "secret");
	EXPECT_TRUE(QornExtention::IsSignedInGoogle(&*player));
	// The token is in the record, as checked above, but not in its text. The provider came as the
	// number 3 and is printed by its name.
	EXPECT_THAT(toString(*player), AllOf(HasSubstr("GOOGLE"), Not(HasSubstr("secret"))));
}

TEST_F(QornTest, WhatComesWrappedIsUnwrapped)
{
	// The data is JSON inside a JSON string, so it is parsed twice. The user ids are keys there,
	// hence text, and become the numbers by which the caller looks them up.
	DataStore::getUsersData("k", [&](const ResultAPI &, Text, const auto &data) { Told.push_back(data.at(1002)); });
	Answer(R"("usersData":"{\"1001\":\"a\",\"1002\":\"b\"}")");
	// "1x" begins with a digit but isn't a number as a whole. Such data doesn't reach the caller
	// at all, so "no number" is missing from the list at the end.
	DataStore::getUsersData("k", [&](const auto &...) { Told.push_back("no number"); });
	Answer(R"("usersData":"{\"1x\":\"a\"}")");
	// The id arrives in Base64: "aWQ=" stands for "id". The answer has no code, which gives an
	// empty text and adds nothing.
	ProviderGoogle::getGooglePlayerId([&](const ResultAPI &, Text id, Text code) { Told.push_back(id + code); });
	Answer(R"("googlePlayerId":"aWQ=")");
	Promotion::getAppInvitationData([&](const ResultAPI &, const AppInvitationData &data) {
		// The picture is sent as hexadecimal digits and read in pairs: 0a is 10 and FF is 255. The
		// odd digit at the end has no partner and is dropped.
		EXPECT_THAT(data.qrcode, ElementsAre(10, 255));
		// toJson writes the bytes back as digits in small letters, so 0aFF1 returns as 0aff.
		Told.push_back(data.inviteCommonLink + data.toJson()["qrcode"].get<std::string>());
	});
	Answer(R"("appInvitationData":{"qrcode":"0aFF1","inviteCommonLink":"a\/"})");
	// Index 1 holds QORN_VAXI, the third name sent: "google_playstore" isn't recognised in small
	// letters and is left out, which moves the later names forward.
	IAP::initialize([&](const ResultAPI &, const auto &markets) { Told.push_back(Name(markets.at(1))); });
	Answer(R"("iapTypeList":["ONESTORE","google_playstore","QORN_VAXI"])");
	EXPECT_THAT(Told, ElementsAre("b", "id", "a/0aff", "QORN_VAXI"));
}

/// What listeners have heard and getters have given, as JSON with blanks in between.
std::optional<std::string> heard;

// Turns a value into JSON for comparing. An empty optional becomes null. Of a list of optionals
// just the first entry is shown, and at throws if there is none, so the table must answer such
// calls with a filled list.
template <class T> Json Plain(const T &value)
{
	if constexpr(requires { value.has_value(); })
		return value ? Plain(*value) : Json();
	else if constexpr(requires { value.front().has_value(); })
		return Json::array({Plain(value.at(0))});
	else
		return ToJson(value);
}
// Joins the values with a blank after each: the provider LINE and a map from "a" to 7 give "LINE"
// {"a":7}, with each part as JSON. Without values it stores an empty text, which still differs
// from nothing heard.
template <class... T> void Note(const T &...values)
{
	heard = (std::string() + ... + (Print(Plain(values)) + " "));
}
// Serves as the callback for nearly any operation: it leaves out the result and notes whatever
// else comes. It captures nothing, so the lambdas in the table can use it and remain plain
// functions.
constexpr auto Hear = [](const ResultAPI &, const auto &...values) { Note(values...); };

namespace Helper = AccountV2::Helper;
Helper::ConflictSingleViewInfo Conflict()
{
	Helper::ConflictSingleViewInfo info(7);
	info.setValue("a", 30);
	// Given as a double to show that a whole value is sent without a fraction, as "1500". The
	// integer above becomes text as well, "30".
	info.setValue("b", 1500.0);
	return info;
}

// One row describes an operation completely, so a new one needs just a row. The same Answer serves
// getters, as the bridge's reply, and callbacks, as a later message. The rows of ProviderApple
// pass a callback and yet expect nothing to be heard.
const struct Operation {
	// The class and method as they are sent, which isn't always the name of the C++ function:
	// IAP::purchase is sent as purchaseReceipt, and setEnableTracker with a text as
	// setEnableTrackerWithName.
	const char *Name;
	// A plain function pointer, so a row can't capture the fixture. That is why the values go to a
	// variable outside it.
	void (*Call)();
	/// The members that the call adds, and those of its answer.
	const char *Sent, *Answer = "";
	/// A part of what the caller gets; null when he gets nothing.
	const char *Heard = nullptr;
} Operations[] = {
    // clang-format off
	{"Configuration.getQornSDKVersion", [] { Note(Configuration::getQornSDKVersion()); }, "", R"("getQornSDKVersion":"a")", R"("a")"},
	{"Configuration.getReferenceSDKVersion", [] { Note(Configuration::getReferenceSDKVersion()); }, "", R"("getReferenceSDKVersion":"a")", R"("a")"},
	{"Configuration.getAppId", [] { Note(Configuration::getAppId()); }, "", R"("getAppId":"a")", R"("a")"},
	{"Configuration.getQornCertificationKey", [] { Note(Configuration::getQornCertificationKey()); }, "", R"("getQornCertificationKey":"a")", R"("a")"},
	{"Configuration.getServerId", [] { Note(Configuration::getServerId()); }, "", R"("getServerId":"a")", R"("a")"},
	{"Configuration.getCompany", [] { Note(Configuration::getCompany()); }, "", R"("getCompany":"a")", R"("a")"},
	{"Configuration.getChannel", [] { Note(Configuration::getChannel()); }, "", R"("getChannel":"a")", R"("a")"},
	{"Configuration.getMarket", [] { Note(Configuration::getMarket()); }, "", R"("getMarket":"a")", R"("a")"},
	{"Configuration.getQornTimeZone", [] { Note(Configuration::getQornTimeZone()); }, "", R"("getQornTimeZone":"a")", R"("a")"},
	{"Configuration.getHttpConnectTimeout", [] { Note(Configuration::getHttpConnectTimeout()); }, "", R"("getHttpConnectTimeout":7)", "7"},
	{"Configuration.getMaxGameLogSize", [] { Note(Configuration::getMaxGameLogSize()); }, "", R"("getMaxGameLogSize":7)", "7"},
	{"Configuration.getAnalyticsSendLimit", [] { Note(Configuration::getAnalyticsSendLimit()); }, "", R"("getAnalyticsSendLimit":7)", "7"},
	{"Configuration.getAnalyticsQueueLimit", [] { Note(Configuration::getAnalyticsQueueLimit()); }, "", R"("getAnalyticsQueueLimit":7)", "7"},
	{"Configuration.getSystemUI", [] { Note(Configuration::getSystemUI()); }, "", R"("getSystemUI":7)", "7"},
	{"Configuration.getAnalyticsSendCycleSeconds", [] { Note(Configuration::getAnalyticsSendCycleSeconds()); }, "", R"("getAnalyticsSendCycleSeconds":1.5)", "1.5"},
	{"Configuration.getAgeGateU13", [] { Note(Configuration::getAgeGateU13()); }, "", R"("getAgeGateU13":true)", "true"},
	{"Configuration.getConfiguration", [] { Note(Configuration::getConfiguration()); }, "", R"("getConfiguration":{"a":1})", R"("{\"a\":1}")"},
	{"Configuration.getPermissions", [] { Note(Configuration::getPermissions()); }, "", R"("getPermissions":{"a":1})", R"("{\"a\":1}")"},
	{"Configuration.getQornTheme", [] { Note(Configuration::getQornTheme()); }, "", R"("qornThemeType":"QORNDARK")", R"("qornDark")"},
	{"Configuration.setAppId", [] { Configuration::setAppId("a"); }, R"("setAppId":"a")"},
	{"Configuration.setZone", [] { Configuration::setZone(ZoneType::REAL); }, R"("setZone":"REAL")"},
	{"Configuration.setPermissions", [] { Configuration::setPermissions({{"a", 1}}); }, R"("setPermissions":{"a":1})"},
	{"Configuration.setCompany", [] { Configuration::setCompany("a"); }, R"("setCompany":"a")"},
	{"Configuration.setChannel", [] { Configuration::setChannel("a"); }, R"("setChannel":"a")"},
	{"Configuration.setMarket", [] { Configuration::setMarket("a"); }, R"("setMarket":"a")"},
	{"Configuration.setHttpConnectTimeout", [] { Configuration::setHttpConnectTimeout(7); }, R"("setHttpConnectTimeout":7)"},
	{"Configuration.setHttpReadTimeout", [] { Configuration::setHttpReadTimeout(7); }, R"("setHttpReadTimeout":7)"},
	{"Configuration.setMaxGameLogSize", [] { Configuration::setMaxGameLogSize(7); }, R"("setMaxGameLogSize":7)"},
	{"Configuration.setAnalyticsSendLimit", [] { Configuration::setAnalyticsSendLimit(7); }, R"("setAnalyticsSendLimit":7)"},
	{"Configuration.setAnalyticsQueueLimit", [] { Configuration::setAnalyticsQueueLimit(7); }, R"("setAnalyticsQueueLimit":7)"},
	{"Configuration.setAnalyticsSendCycleSeconds", [] { Configuration::setAnalyticsSendCycleSeconds(1.5); }, R"("setAnalyticsSendCycleSeconds":1.5)"},
	{"Configuration.setSystemUI", [] { Configuration::setSystemUI(7); }, R"("setSystemUI":7)"},
	{"Configuration.setAgeGateU13", [] { Configuration::setAgeGateU13(true); }, R"("setAgeGateU13":true)"},
	{"Configuration.updateServerId", [] { Configuration::updateServerId("a"); }, R"("updateServerId":"a")"},
	{"Configuration.setQornPermissionViewOn", [] { Configuration::setQornPermissionViewOn(true); }, R"("isOn":true)"},
	{"Configuration.setQornTheme", [] { Configuration::setQornTheme(QornThemeType::qornDark); }, R"("qornThemeType":"qornDark")"},
	{"Configuration.setQornOrientation", [] { Configuration::setQornOrientation("a"); }, R"("qornOrientation":"a")"},
	{"Configuration.setConfigurations", [] { Configuration::setConfigurations(QornConfigType::adjustKey, "a"); }, R"("configType":"adjustKey","value":"a")"},
	{"Configuration.setQornCommunityUrl", [] { Configuration::setQornCommunityUrl("a"); }, R"("qornCommunityUrl":"a")"},
	{"Configuration.getMetaData", [] { Configuration::getMetaData("k", true, Hear); }, R"("key":"k","forceReload":true)", R"("value":"v")", R"("v")"},
	{"Configuration.getPermissionViewData", [] { Note(Configuration::getPermissionViewData(QORNLanguage::QORNLanguageZHT)); }, R"("language":"zh-hant")", R"("data":{"permissions":[{"title":"t"}]})", R"("permissionCategory":"Other")"},
	{"Analytics.sendAnalyticsLog", [] { Note(Analytics::sendAnalyticsLog({{"a", 1}})); }, R"("logData":{"a":1})", R"("sendAnalyticsLog":true)", "true"},
	{"Analytics.setEnableTracker", [] { Analytics::setEnableTracker(TrackingType::SINGULAR, true); }, R"("trackingType":"SINGULAR","isEnable":true)"},
	{"Analytics.setEnableTrackerWithName", [] { Analytics::setEnableTracker("a", false); }, R"("name":"a","isEnable":false)"},
	{"Analytics.sendTutorialComplete", [] { Analytics::sendTutorialComplete(); }, ""},
	{"Analytics.getRemainAnalyticsLogCount", [] { Note(Analytics::getRemainAnalyticsLogCount()); }, "", R"("getRemainAnalyticsLogCount":7)", "7"},
	{"Analytics.sendUserEntryFunnelsLogs", [] { Analytics::sendUserEntryFunnelsLogs("a", "b"); }, R"("funnelTrack":"a","optionTag":"b")"},
	{"Logger.isActivateLogging", [] { Note(Logger::isActivateLogging()); }, "", R"("isActivateLogging":false)", "true"},
	{"Push.unregisterAllLocalPushes", [] { Push::unregisterAllLocalPushes(); }, ""},
	{"Push.requestPushPermission", [] { Push::requestPushPermission(); }, ""},
	{"Push.setForegroundPush", [] { Push::setForegroundPush({false, true}, Hear); }, R"("pushSetting":{"useForegroundRemotePush":false,"useForegroundLocalPush":true})", R"("pushSetting":{"useForegroundRemotePush":false,"useForegroundLocalPush":true})", R"(LocalPush":true)"},
	{"Push.getForegroundPush", [] { Push::getForegroundPush(Hear); }, "", R"("pushSetting":{"useForegroundRemotePush":false,"useForegroundLocalPush":true})", R"(LocalPush":true)"},
	{"DataStore.set", [] { DataStore::set("k", "v", Hear); }, R"("key":"k","value":"v")", "", ""},
	{"DataStore.get", [] { DataStore::get("k", Hear); }, R"("key":"k")", R"("data":[1])", R"("[1]")"},
	{"DataStore.getMyData", [] { DataStore::getMyData(Hear); }, "", R"("myData":"{\"a\":\"b\"}")", R"({"a":"b"})"},
	{"SocialV2.showCommunity", [] { SocialV2::showCommunity(SocialV2::ProviderType::QORN, Hear); }, R"("providerType":"QORN")", "", ""},
	{"SocialV2.showCommunity", [] { SocialV2::showCommunity(SocialV2::ProviderType::QORN, SocialV2::ViewType::Frame, Hear); }, R"("providerType":"QORN","viewType":"Frame")", "", ""},
	{"SocialV2.sharePhoto", [] { SocialV2::sharePhoto(SocialV2::ProviderType::FACEBOOK, Hear); }, R"("providerType":"FACEBOOK")", "", ""},
	{"ProviderGoogle.achievementsReveal", [] { ProviderGoogle::achievementsReveal("a", Hear); }, R"("achievementId":"a")", "", ""},
	{"ProviderGoogle.achievementsUnlock", [] { ProviderGoogle::achievementsUnlock("a", Hear); }, R"("achievementId":"a")", "", ""},
	{"ProviderGoogle.achievementsIncrement", [] { ProviderGoogle::achievementsIncrement("a", 2, Hear); }, R"("incrementalAchievementId":"a","value":2)", "", ""},
	{"ProviderGoogle.showAchievements", [] { ProviderGoogle::showAchievements(Hear); }, "", "", ""},
	{"ProviderGoogle.showLeaderboards", [] { ProviderGoogle::showLeaderboards(Hear); }, "", "", ""},
	{"ProviderGoogle.leaderboardsSubmitScore", [] { ProviderGoogle::leaderboardsSubmitScore("a", 5000000000, Hear); }, R"("leaderboardId":"a","score":5000000000)", "", ""},
	{"ProviderApple.reportScore", [] { ProviderApple::reportScore("7", "a", Hear); }, R"("score":"7","leaderboardIdentifier":"a")"},
	{"ProviderApple.showLeaderboard", [] { ProviderApple::showLeaderboard(Hear); }, ""},
	{"ProviderApple.loadAchievements", [] { ProviderApple::loadAchievements(Hear); }, ""},
	{"ProviderApple.reportAchievement", [] { ProviderApple::reportAchievement("50", true, "a", Hear); }, R"("percent":"50","showsCompletionBanner":true,"achievementIdentifier":"a")"},
	{"ProviderApple.showAchievements", [] { ProviderApple::showAchievements(Hear); }, ""},
	{"ProviderApple.resetAchievements", [] { ProviderApple::resetAchievements(Hear); }, ""},
	{"IAP.showMarketSelection", [] { IAP::showMarketSelection(Hear); }, "", R"("iapTypeList":["ONESTORE"])", "[4]"},
	{"IAP.getShopInfo", [] { IAP::getShopInfo("a", Hear); }, R"("locationCode":"a")", R"("iapShop":{"productList":[{"originalJson":"p"}]},"balance":7)", R"("p"}]} 7)"},
	{"IAP.purchaseReceipt", [] { IAP::purchase("p", "i", Hear); }, R"("pid":"p","additionalInfo":"i")", R"("iapReceipt":{"product":{"gamePid":"p"}})", R"("gamePid":"p")"},
	{"IAP.restoreReceipt", [] { IAP::restore(Hear); }, "", R"("receiptList":[{"iapTransactionId":"t"}])", R"("iapTransactionId":"t")"},
	{"IAP.getBalanceInfo", [] { IAP::getBalanceInfo(Hear); }, "", R"("balance":7)", "7"},
	{"IAP.showCharge", [] { IAP::showCharge(Hear); }, "", R"("balance":7)", "7"},
	{"IAP.checkPromotePurchase", [] { IAP::checkPromotePurchase(Hear); }, "", R"("gamePid":"p")", R"("p")"},
	{"StoreV2.getBalanceInfo", [] { StoreV2::getBalanceInfo(Hear); }, "", R"("balance":7)", "7"},
	{"StoreV2.showCharge", [] { StoreV2::showCharge(Hear); }, "", R"("balance":7)", "7"},
	{"StoreV2.checkPromotePurchase", [] { StoreV2::checkPromotePurchase(Hear); }, "", R"("marketPid":"p")", R"("p")"},
	{"StoreV2.showMarketSelection", [] { StoreV2::showMarketSelection(Hear); }, "", R"("storeV2TypeList":["QORNSTORE","x"])", "[15,2]"},
	{"StoreV2.getSubscriptionProductInfo", [] { StoreV2::getSubscriptionProductInfo(Hear); }, "", R"("storeV2ProductList":[{"coinsReward":3}],"balance":7)", "3}] 7"},
	{"StoreV2.purchaseSubscriptionUpdate", [] { StoreV2::purchaseSubscriptionUpdate("p", "o", "i", Hear); }, R"("marketPid":"p","oldMarketPid":"o","additionalInfo":"i")", R"("storeV2Receipt":{"type":"ONESTORE"})", R"("type":"ONESTORE")"},
	{"StoreV2.restoreSubscription", [] { StoreV2::restoreSubscription(Hear); }, "", R"("storev2ReceiptList":[{"type":"NOT_SELECTED"}])", "[null]"},
	{"AccountV2.reset", [] { AccountV2::reset(); }, ""},
	{"AccountV2.isAutoSignIn", [] { Note(AccountV2::isAutoSignIn()); }, "", R"("isAutoSignIn":true)", "true"},
	{"AccountV2.getAgeGateU13", [] { Note(AccountV2::getAgeGateU13()); }, "", R"("ageGateU13":true)", "true"},
	{"AccountV2.signIn", [] { AccountV2::signIn(ProviderType::LINE, Hear); }, R"("providerType":"LINE")", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2.signInWithAuthKey", [] { AccountV2::signInWithAuthKey("k", Hear); }, R"("authKey":"k")", R"("playerInfo":{})", "null"},
	{"AccountV2.connect", [] { AccountV2::connect(ProviderType::LINE, Hear); }, R"("providerType":"LINE")", R"("conflictPlayer":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2.disconnect", [] { AccountV2::disconnect(ProviderType::LINE, Hear); }, R"("providerType":"LINE")", "", ""},
	{"AccountV2.selectConflict", [] { AccountV2::selectConflict(7, Hear); }, R"("selectedPlayerId":7)", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2.showConflictSelection", [] { AccountV2::showConflictSelection({{"a", 1}}, {{"b", 2}}, Hear); }, R"("currentPlayerData":{"a":1},"conflictPlayerData":{"b":2})", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2.checkProvider", [] { AccountV2::checkProvider(ProviderType::LINE, Hear); }, R"("providerType":"LINE")", R"("providerInfo":{"providerType":10})", R"("providerType":"LINE")"},
	{"AccountV2.getProfile", [] { AccountV2::getProfile({7, 8}, Hear); }, R"("playerIdList":["7","8"])", R"("profileInfoList":[{"playerId":7}])", R"("playerId":7)"},
	{"AccountV2.getProviderFriendsList", [] { AccountV2::getProviderFriendsList(ProviderType::LINE, Hear); }, R"("providerType":"LINE")", R"("providerType":"LINE","providerUserIdList":{"a":7})", R"("LINE" {"a":7})"},
	{"AccountV2.requestPermissionViewData", [] { AccountV2::requestPermissionViewData(Hear); }, "", R"("data":{})", R"("contents":"")"},
	{"AccountV2.requestPermissionViewData", [] { AccountV2::requestPermissionViewData(Hear); }, "", "", "null"},
	{"AccountV2.getQornMurmurixLoginToken", [] { AccountV2::getQornMurmurixLoginToken(Hear); }, "", R"("loginToken":"a\/b")", R"("a/b")"},
	{"AccountV2.showChatbotInquiry", [] { AccountV2::showChatbotInquiry("\"a\"", Hear); }, R"("additionalInfo":"\"a\"")", "", ""},
	{"AccountV2.resolveConflict", [] { AccountV2::resolveConflict(Hear); }, "", "", ""},
	{"AccountV2.showMyInquiry", [] { AccountV2::showMyInquiry(Hear); }, "", "", ""},
	{"AccountV2.showAdultConfirm", [] { AccountV2::showAdultConfirm(Hear); }, "", "", ""},
	{"AccountV2.showDeviceManagement", [] { AccountV2::showDeviceManagement(Hear); }, "", "", ""},
	{"AccountV2.showGameCenterLoginCancelDialog", [] { AccountV2::showGameCenterLoginCancelDialog(Note<bool>); }, "", R"("isDismiss":false)", "true"},
	{"AccountV2Helper.syncAccount", [] { Helper::syncAccount(ProviderType::LINE, Hear); }, R"("providerType":"LINE")", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.showConflict", [] { Helper::showConflict(Hear); }, "", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.switchAccount", [] { Helper::switchAccount(Hear); }, "", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.resolveConflict", [] { Helper::resolveConflict(Hear); }, "", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.showLeaderboard", [] { Helper::showLeaderboard(Hear); }, "", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.showAchievements", [] { Helper::showAchievements(Hear); }, "", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.showConflict", [] { Helper::showConflict(Conflict(), Hear); }, R"("playerData":{"player_id":7,"game_data":{"a":"30","b":"1500"}})", R"("playerInfo":{"playerId":7})", R"("playerId":7)"},
	{"AccountV2Helper.leaderboardsSubmitScore", [] { Helper::leaderboardsSubmitScore("a", 7, Hear); }, R"("leaderboardId":"a","score":7)", "", ""},
	{"AccountV2Helper.achievementsReveal", [] { Helper::achievementsReveal("a", Hear); }, R"("achievementId":"a")", "", ""},
	{"AccountV2Helper.achievementsUnlock", [] { Helper::achievementsUnlock("a", Hear); }, R"("achievementId":"a")", "", ""},
	{"AccountV2Helper.achievementsIncrement", [] { Helper::achievementsIncrement("a", 2, Hear); }, R"("incrementalAchievementId":"a","value":2)", "", ""},
	{"AccountV2Helper.achievementsIncrement", [] { Helper::achievementsIncrement("a", 2); }, R"("achievementId":"a","value":2)"},
	{"AccountV2Helper.showGameCenterLoginCancelDialog", [] { Helper::showGameCenterLoginCancelDialog(Note<bool>); }, "", "", "false"},
	{"Promotion.showCustomContentsOnGameWindow", [] { Promotion::showCustomContentsOnGameWindow(PromotionCustomType::SPOT, "k", Hear); }, R"("customType":"SPOT","contentsKey":"k")", R"("promotionEventType":"close")", R"("CLOSE")"},
	{"Promotion.showOfferwall", [] { Promotion::showOfferwall(Hear); }, "", R"("promotionEventType":"close")", R"("CLOSE")"},
	{"Promotion.showReview", [] { Promotion::showReview(Hear); }, "", R"("promotionEventType":"close")", R"("CLOSE")"},
	{"Promotion.showUAShare", [] { Promotion::showUAShare("m", "l", Hear); }, R"("inviteMessage":"m","inviteLink":"l")", "", ""},
	{"Promotion.getViewInfo", [] { Promotion::getViewInfo(PromotionCustomType::SPOT, "k", Hear); }, R"("customType":"SPOT","contentsKey":"k")", R"("viewInfoList":[{"url":"u"}])", R"("url":"u")"},
	{"Promotion.getBadgeInfo", [] { Promotion::getBadgeInfo(Hear); }, "", R"("badgeInfoList":[{"target":"news"}])", R"("CUSTOMBOARD")"},
	{"Promotion.getBannerInfoString", [] { Promotion::getBannerInfoString("A", "B", Hear); }, R"("campaignType":"A","bannerType":"B")", R"("bannerInfoList":[{"imageUrl":"a\/b"}])", R"("a/b")"},
	{"Promotion.getAppInvitationSenderInfo", [] { Promotion::getAppInvitationSenderInfo(Hear); }, "", R"("senderInfo":{"vid":"v"})", R"({"vid":"v"})"},
	{"Promotion.setEngagementHandler", [] { Promotion::setEngagementListener(Hear); }, "", R"("engagementEventType":"iap_purchase","param":{"a":1})", R"("IAP_PURCHASE" "BEGIN" {"a":1})"},
	{"Promotion.setEngagementReady", [] { Note(Promotion::setEngagementReady(true)); }, R"("isReady":true)", R"("resultAPI":{"errorCode":-6})", R"("CANCELED")"},
	{"Promotion.processURI", [] { Note(Promotion::processURI("u")); }, R"("URI":"u")", R"("processURI":true)", "true"},
	{"Promotion.updatePromotionData", [] { Promotion::updatePromotionData(); }, ""},
    // clang-format on
};

TEST_F(QornTest, OperationsThatTheGameNeverCallsSpeakAsTheNativeSideDoes)
{
	for(const Operation &operation : Operations) {
		SCOPED_TRACE(operation.Name);
		// Otherwise a value from the row before could satisfy this one.
		heard.reset();
		// Set before the call, because a getter reads its reply while the call is still running.
		Native.Reply = std::string("{") + operation.Answer + "}";
		operation.Call();
		Json call = Json::parse(Native.Heard);
		EXPECT_EQ(call["class"].get<std::string>() + "." + call["method"].get<std::string>(), operation.Name);
		// A call without a handler expects no message. If it is a getter, it has already had its
		// answer from the reply above.
		if(call.contains("handler"))
			Answer(operation.Answer);
		// The header is checked separately or, like the handler's number, changes from call to
		// call. What remains is what the row lists.
		for(const char *key : {"targetObject", "class", "method", "platform", "handler"})
			call.erase(key);
		// The members keep the order in which they were sent, so the order in the row matters:
		// "key" stands before "forceReload" although the alphabet would turn them round.
		EXPECT_EQ(call.dump(), std::string("{") + operation.Sent + "}");
		// An empty Heard isn't the same as null. Each text contains the empty one, so it merely
		// demands that the callback ran; null demands that nothing was noted.
		if(operation.Heard)
			EXPECT_THAT(heard, Optional(HasSubstr(operation.Heard)));
		else
			EXPECT_FALSE(heard);
	}
}

TEST_F(QornTest, RecordsHaveTheirTextForms)
{
	StoreV2Receipt plain;
	// The type decides the form of the text. A new receipt is a GOOGLE_PLAYSTORE one and prints as
	// a block with its own heading, so the general form needs another store.
	plain.type = StoreV2Type::QORNSTORE;
	// The texts are held as strings because toString returns temporaries. Some rows give just the
	// beginning, where the rest of a record is long. The account's fourth value and the shop's
	// list of products don't appear in the texts expected here.
	const std::pair<std::string, const char *> cases[] = {
	    {toString(RemotePush{true, false}), "RemotePush {isAgreeNotice = true, isAgreeNight = false }\n"},
	    {toString(Value<LocalPush>({{"title", "t"}, {"after", 9}})),
	     "LocalPush { noticeId = 0, title = t, msg = , after = 9 }\n"},
	    {toString(Account{"v", "u", "d", "secret"}), "Account { vid = v, uid = u, did = d }\n"},
	    {toString(IAPShop{"l", 2, "s", "j", {{}}}),
	     "IAPShop {\nlocationCode = l, shopId = 2, shopType = s, originalJson = j }\n"},
	    {toString(IAPReceipt()), "IAPReceipt { product = IAPProduct { gamePid = , "},
	    {toString(plain), "StoreV2Receipt { type = QORNSTORE, product = StoreV2Product { marketPid = , "},
	    {toString(StoreV2Receipt()), "[StoreV2ReceiptGoogle]\n    type: GOOGLE_PLAYSTORE\n"},
	    {toString(AppInvitationSenderInfo{"v"}), R"(AppInvitationSenderInfo{"vid":"v"})"},
	    {ResultAPI(5, "odd").toString(), "ResultAPI { errorCode = UNKNOWN, Code = Success, msg = odd }\n"}};
	for(const auto &[text, beginning] : cases)
		EXPECT_THAT(text, StartsWith(beginning));
}

} // namespace
} // namespace Tavro::Qorn
