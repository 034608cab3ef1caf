/*
 * Plays the client's requests against a game server inside the process and checks what is sent,
 * who hears of it and in which order. Requests pass through the NetworkManager singleton to the
 * loopback network, whose server answers with the serialized Envelope unless a test sets Answer.
 * Server, handlers and callbacks write into Notes; Run steps the network and hands the notes over
 * for comparison. The manager outlives a single test, so the fixture registers itself anew each
 * time and clears the token at the end.
 */
#include "Engine/Net/LoopbackNetwork.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "HttpConnection/WebText.h"
#include "Utils/DeviceClock.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

using namespace Protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// The other levels are passed on to Debug, so Text holds the messages in order with a line break
// after each. A test can search it for words but cannot tell an error from a remark.
struct Collector : ITavroLog {
	void Debug(const LogMessage &message) override { Text += message.Text + "\n"; }
	void Info(const LogMessage &message) override { Debug(message); }
	void Warn(const LogMessage &message) override { Debug(message); }
	void Error(const LogMessage &message) override { Debug(message); }
	void Fatal(const LogMessage &message) override { Debug(message); }
	std::string Text;
};

/// A game server inside the process, which answers what the test tells it, and a note of all that the client did.
struct RequestsTest : testing::Test, INetworkUIHandler, Mortal {
	RequestsTest()
	{
		TavroLog::Initialize(_log);
		_network.Serve("http://game/api", [this](const WebRequest &request) {
			Notes.push_back("asked " + request.Address.substr(15));
			Asked.push_back(FromWebText(request.Body.value_or("")).value_or("no Base64"));
			// Envelope is serialized anew for each request, so a change to it counts from the next
			// request on, even when a callback makes it.
			return Answer ? Answer() : WebAnswer{200, ToWebText(Envelope.SerializeAsString())};
		});
		// The system gets the address first, as the manager is told to refresh without being given
		// one.
		NetworkSystem::Instance().RefreshServerUrl("http://game");
		NetworkManager::Instance().RefreshServerUrl();
		NetworkManager::Instance().RegisterUIHandler(this);
		// The server's time lies in November 2023 and the device's clock stands still in 2020, so
		// a test can tell whether the client has taken over the server's time.
		Envelope.MutableResInfo()->SetResTimestamp(1'700'000'000'000);
		DeviceClock::Stop(DateTime(2020, 1, 1));
	}
	~RequestsTest() override
	{
		DeviceClock::Resume();
		// A token kept by the singleton would show up in the request headers of the next test.
		NetworkManager::Instance().StoreToken("");
		Network::Drop();
	}

	void OnServerError(const PacketInfo &, ErrorCode code) override { Notes.push_back("server error " + NameOf(code)); }
	void OnNetworkError(const PacketInfo &, ErrorCode code) override { Notes.push_back("network error " + NameOf(code)); }
	void OnTavroError(const PacketInfo &, ErrorCode code) override { Notes.push_back("refused " + NameOf(code)); }

	// Notes a refusal as "hears" and the end as "done" or "lost", each behind the given name. The
	// lambdas copy the name, because they run long after this call has returned.
	RequestOptions Noting(const std::string &name, bool needAuth = true)
	{
		return {.NeedAuth = needAuth,
		        .OnError = {this, [=, this](ErrorCode code) { Notes.push_back(name + " hears " + NameOf(code)); }},
		        .OnEnded = {this, [=, this](bool isAnswered) { Notes.push_back(name + (isAnswered ? " done" : " lost")); }}};
	}
	// Splits the time into ten updates, which leaves room for requests that follow one another.
	// The notes are taken out, so the next call starts with none.
	std::vector<std::string> Run(double seconds = 0.1)
	{
		for(int frame = 0; frame < 10; ++frame)
			_network.Update(seconds / 10);
		return std::exchange(Notes, {});
	}

	std::vector<std::string> Notes, Asked;
	ResMultiItems Envelope;
	std::function<WebAnswer()> Answer;
	const std::shared_ptr<Collector> _log = std::make_shared<Collector>();

private:
	LoopbackNetwork &_network = Network::Use<LoopbackNetwork>();
};

TEST(WebText, IsBase64InAForm)
{
	ReqUserExists request;
	request.SetPlayerId(42);
	request.MutableReqInfo()->SetProtocolVersion(1);
	request.MutableReqInfo()->SetTransactionId("00112233445566778899AABBCCDDEEFF");
	request.MutableReqInfo()->SetReqTimestamp(1'700'000'000'000);
	request.MutableReqInfo()->SetReqSequence(1);
	// Besides plain Base64 the text has "/" written as %2F and the padding "=" as %3D, as a form
	// needs it.
	const std::string text = "Ci0QARogMDAxMTIyMzM0NDU1NjY3Nzg4OTlBQUJCQ0NEREVFRkYggNCV%2F7wxKAEYKg%3D%3D";
	EXPECT_EQ(ToWebText(request.SerializeAsString()), text);
	EXPECT_EQ(FromWebText(text), request.SerializeAsString());
	EXPECT_EQ(FromWebText(""), "");
	// Among these are a length that is no multiple of four, padding in the middle or on its own,
	// and an escape cut short. Each must give no value rather than a part of the bytes.
	for(const char *broken : {"abc", "%%%%", "ab=c", "====", "Ci0+AR==", "%2", "\xff\xff\xff\xff"})
		EXPECT_FALSE(FromWebText(broken)) << broken;
}

// "Req" is dropped, the first word ends at the next capital, and the rest stays in one piece:
// "RankRewardLeague" becomes "rank" and "rewardleague". Without a second word the slash at the end
// remains.
TEST(ApiFromPacketName, CutsAfterTheFirstWord)
{
	for(const auto &[name, api] : {std::pair{"ReqUserSignIn", "/user/signin"},
	                               {"ReqRankRewardLeague", "/rank/rewardleague"},
	                               {"ReqBindingstoneReward", "/bindingstone/reward"},
	                               {"ReqEquipGacha2", "/equip/gacha2"},
	                               {"ReqInstanceWorldBossStart", "/instance/worldbossstart"},
	                               {"ReqAccomplish", "/accomplish/"}})
		EXPECT_EQ(HttpConnectionHandler::ApiFromPacketName(name), api);
}

TEST_F(RequestsTest, AnAnswerReachesEverybodyInOrder)
{
	struct Player : Mortal {
		void OnPacketDbUpdateUser(const DBSchema::DBUser &user) { Notes.push_back("user " + user.Dbid()); }
		void OnPacketDbUpdateCharacters(const google::protobuf::RepeatedPtrField<DBSchema::DBCharacter> &characters)
		{
			Notes.push_back("characters " + std::to_string(characters.size()));
			// The exception lands in the log; the handlers after this one and the rest of the
			// answer still get their turn.
			throw std::runtime_error("spoiled");
		}
		void OnPacketDbUpdateCharacter(const DBSchema::DBCharacter &character)
		{
			Notes.push_back("character " + character.Dbid());
		}
		void OnSignIn(ErrorCode, const ResUserSignIn &) { Notes.push_back("first"); }
		void OnLater(ErrorCode, const ResUserSignIn &) { Notes.push_back("second"); }
		explicit Player(std::vector<std::string> &notes) : Notes(notes) {}
		std::vector<std::string> &Notes;
	} player(Notes), other(Notes);
	NetworkManager &network = NetworkManager::Instance();
	network.RegisterPacketHandler(&player, &Player::OnPacketDbUpdateUser);
	network.RegisterPacketHandler(&player, &Player::OnPacketDbUpdateCharacters);
	network.RegisterPacketHandler(&player, &Player::OnPacketDbUpdateCharacter);
	// Registered before OnSignIn but without a number, this one is still heard second: the handler
	// registered with 2 goes first.
	network.RegisterPacketHandler(&player, "OnLater", &Player::OnLater);
	network.RegisterPacketHandler(&other, "OnSignIn", &Player::OnSignIn, 1);
	network.RegisterPacketHandler(&player, "OnSignIn", &Player::OnSignIn, 2);
	// The same registration twice counts once, so a single "first" is expected.
	network.RegisterPacketHandler(&player, "OnSignIn", &Player::OnSignIn, 2);
	// Were the other player still registered, a second "first" would be noted.
	network.UnregisterPacketHandler(&other);

	// In the schema a character's choice lists the account first, whatever the numbers say.
	Response &response = *Envelope.AddResponses();
	response.MutableCharacterSelect()->MutableCharacter()->SetDbid("C1");
	response.MutableCharacterSelect()->MutableUser()->SetDbid("U1");
	response.MutableUserSignIn()->SetToken("secret-token");
	response.MutableUserSignIn()->MutableUser()->SetDbid("U1");
	ReqUserSignIn signIn;
	network.SendRequest(signIn,
	                    {this,
	                     [&](const ResUserSignIn &answer) {
		                     Notes.push_back("answer " + answer.Token());
		                     // Without this the answers to the next two requests would bring the
		                     // same account and character again and add their notes.
		                     Envelope.clear_responses();
		                     // Goes out at once, behind the one that waits already, and with the new token.
		                     NetworkManager::Instance().SendRequest(ReqMailList(), {this, [this] { Notes.push_back("mails"); }});
		                     throw std::runtime_error("spoiled too");
	                     }},
	                    Noting("sign-in", false));
	// Queued while the sign-in is under way, it is asked only after "sign-in done", as one request
	// is out at a time.
	network.SendRequest(ReqPartyInfo(), {this, [this] { Notes.push_back("applied"); }}, Noting("party"));
	// The stopped clock gives about 1,577,836,800,000 milliseconds, which divides down to 15; with
	// the server's time it would be 17.
	EXPECT_EQ(TavroTime::UtcNowULong() / 100'000'000'000, 15u);

	// The sign-in's part is worked through before the character's choice, although it was filled
	// in later. In it the records come first, then the packet's handlers, then the callback. A
	// list is handed on even when empty, hence "characters 0". The exception in the callback keeps
	// neither the second part nor "sign-in done" from following.
	EXPECT_THAT(Run(), ElementsAre("asked /user/signin", "user U1", "characters 0", "first", "second", "answer secret-token",
	                               "user U1", "character C1", "characters 0", "sign-in done", "asked /party/info", "applied",
	                               "party done", "asked /mail/list", "mails"));
	EXPECT_EQ(TavroTime::UtcNowULong(), 1'700'000'000'000);
	EXPECT_THAT(_log->Text, HasSubstr("Fail to process characters\nspoiled"));
	EXPECT_THAT(_log->Text, HasSubstr("spoiled too"));

	std::vector<std::pair<std::string, uint32_t>> headers;
	for(const std::string &bytes : Asked) {
		// Every request has its header in the same place.
		ReqUserExists request;
		EXPECT_TRUE(request.ParseFromString(bytes));
		EXPECT_EQ(request.ReqInfo().TransactionId().size(), 32u);
		headers.emplace_back(request.ReqInfo().Token(), request.ReqInfo().ReqSequence());
	}
	// The party request was queued before the token was known and still bears it, so the header is
	// filled in when a request goes out, not when it is queued.
	EXPECT_THAT(headers, ElementsAre(std::pair("", 1u), std::pair("secret-token", 2u), std::pair("secret-token", 3u)));
}

TEST_F(RequestsTest, AnUnreadableAnswerEndsTheRequestOnce)
{
	Envelope.AddResponses()->MutableUserExists()->SetExists(true);
	const std::string whole = Envelope.SerializeAsString(), empty = ResMultiItems().SerializeAsString();
	NetworkManager::Instance().StoreToken("secret-token");
	testing::internal::CaptureStderr();
	// The bodies are no Base64, no message, cut by a byte, cut in the text or empty; then come
	// statuses other than 200, two of them with a readable body, and at last a server that stays
	// silent.
	for(const WebAnswer &answer :
	    {WebAnswer{200, "secret body"}, WebAnswer{200, ToWebText("secret body")},
	     WebAnswer{200, ToWebText(whole.substr(0, whole.size() - 1))}, WebAnswer{200, ToWebText(whole).substr(0, 9)},
	     WebAnswer{200, ToWebText(empty)}, WebAnswer{204}, WebAnswer{302, ToWebText(whole)}, WebAnswer{404, "secret body"},
	     WebAnswer{500, ToWebText(whole)}, WebAnswer{0}}) {
		Answer = [&] { return answer; };
		NetworkManager::Instance().SendRequest(
		    ReqUserExists(), {this, [this](const ResUserExists &) { Notes.push_back("answered"); }}, Noting("it"));
		// The 31 seconds are for the silent server, whose request must time out within them. The
		// request's own OnError is not called here, since no error code was read from an answer.
		EXPECT_THAT(Run(31), ElementsAre("asked /user/exists", "server error ER_SERVER_ERROR", "it lost"))
		    << answer.Status << answer.Body;
	}
	// Answer still refers to an element of the list above, which is gone after the loop; emptying
	// it also brings Envelope back.
	Answer = nullptr;
	// An outcome that nobody waits for any more.
	NetworkManager::Instance().OnHttpResponse(7, whole);
	NetworkManager::Instance().OnError(7, ResponseInfo::ER_SERVER_ERROR);
	NetworkManager::Instance().SendRequest(ReqUserExists(),
	                                       {this, [this](const ResUserExists &) { Notes.push_back("answered"); }}, Noting("it"));
	EXPECT_THAT(Run(), ElementsAre("asked /user/exists", "answered", "it done"));
	// The token and the unreadable bodies both contain "secret", so one search covers them.
	// Standard error is included because protobuf may write there by itself.
	EXPECT_THAT(_log->Text + testing::internal::GetCapturedStderr(), Not(HasSubstr("secret")));
	for(const char *line : {"Cannot Parse response : ", "Request failed (status:302)", "Something went wrong: "})
		EXPECT_THAT(_log->Text, HasSubstr(line));

	NetworkManager::Instance().SetAvailable(false);
	// A request that is not taken returns 0 and still ends with "lost", so whoever waits for
	// OnEnded is not left hanging.
	EXPECT_EQ(NetworkManager::Instance().SendRequest(ReqUserExists(), OnUpdateDBDataDelegate(), Noting("it")), 0u);
	EXPECT_THAT(Run(), ElementsAre("it lost"));
}

TEST_F(RequestsTest, ACutTextOrAnImpossibleTimeDoesNotSpoilAnAnswer)
{
	Envelope.MutableResInfo()->SetResTimestamp(UINT64_MAX);
	Envelope.AddResponses()->MutableUserSignIn()->MutableUser()->SetNickname("가나");
	std::string bytes = Envelope.SerializeAsString();
	// The letter takes three bytes in UTF-8 and so does its replacement, two bytes of a cut letter
	// and a "!". The lengths stored in the message therefore stay right and only the text is
	// spoiled.
	bytes.replace(bytes.find("나"), 3, "\xeb\x82!");
	Answer = [&] { return WebAnswer{200, ToWebText(bytes)}; };
	const uint64_t before = TavroTime::UtcNowULong();
	NetworkManager::Instance().SendRequest(
	    ReqUserSignIn(), {this, [this](const ResUserSignIn &answer) { Notes.push_back(answer.User().Nickname()); }},
	    Noting("it"));
	// Each of the two stray bytes turns into a question mark and the "!" survives. The backslash
	// keeps the three signs from being read as a trigraph.
	EXPECT_THAT(Run(), ElementsAre("asked /user/signin", "가?\?!", "it done"));
	// With the device's clock stopped, the two times can differ only if the impossible one was
	// taken over.
	EXPECT_EQ(TavroTime::UtcNowULong(), before);
}

TEST_F(RequestsTest, ARefusalGoesToTheHandlerOfItsCode)
{
	// Of these codes 11 and 12 have handlers of their own and the others go to OnTavroError. 8002
	// has no name, so NameOf gives the number.
	for(const auto &[code, heard] : {std::pair{2, "refused ER_TAVRO_ERROR"},
	                                 {11, "server error ER_SERVER_ERROR"},
	                                 {12, "network error ER_NETWORK_ERROR"},
	                                 {302, "refused ER_FRIEND_ALREADY_FRIEND"},
	                                 {8002, "refused 8002"}}) {
		Envelope.MutableResInfo()->set_errorcode(ErrorCode(code));
		NetworkManager::Instance().SendRequest(
		    ReqFriendList(), {this, [this](const ResFriendList &) { Notes.push_back("answered"); }}, Noting("it"));
		// The common handler hears of the code before the request does, and "lost" closes the
		// sequence.
		EXPECT_THAT(Run(), ElementsAre("asked /friend/list", heard, "it hears " + NameOf(ErrorCode(code)), "it lost"));
	}
}

TEST_F(RequestsTest, AnExpiredSignInDropsTheQueuedRequestsThatNeedIt)
{
	for(const ErrorCode code : {ResponseInfo::ER_NO_AUTH, ResponseInfo::ER_AUTH_NOT_MATCH}) {
		Envelope.MutableResInfo()->set_errorcode(code);
		// Both send the same packet and differ in their label only. "mails" goes out, while
		// "friends" waits behind it.
		for(const char *name : {"mails", "friends"})
			NetworkManager::Instance().SendRequest(ReqMailList(), OnUpdateDBDataDelegate(), Noting(name));
		NetworkManager::Instance().SendRequest(ReqUserExists(), OnUpdateDBDataDelegate(), Noting("exists", false));
		// "friends" is dropped without being asked, even before the refusal is told. "exists"
		// needs no sign-in, so it stays in the queue and is refused by itself, as Envelope still
		// holds the code.
		EXPECT_THAT(Run(), ElementsAre("asked /mail/list", "friends lost", "refused " + NameOf(code),
		                               "mails hears " + NameOf(code), "mails lost", "asked /user/exists",
		                               "refused " + NameOf(code), "exists hears " + NameOf(code), "exists lost"));
	}
}

TEST_F(RequestsTest, ABlockingRequestKeepsTheClientBusyFromItsQueuingToItsEnd)
{
	NetworkManager &network = NetworkManager::Instance();
	for(const auto &[code, end] : {std::pair{ResponseInfo::ER_OK, "his done"},
	                               {ResponseInfo::ER_ITEM_NOT_ENOUGH, "his hears ER_ITEM_NOT_ENOUGH"},
	                               {ResponseInfo::ER_NETWORK_ERROR, "his lost"}}) {
		Envelope.MutableResInfo()->set_errorcode(code);
		// It goes out first and does not block, so the next request has to wait in the queue, and
		// Busy must be set from that moment, not from its sending.
		network.SendRequest(ReqPartyInfo(), OnUpdateDBDataDelegate(), {.WithoutBlock = true});
		EXPECT_FALSE(network.Busy);
		network.SendRequest(ReqMailList(), OnUpdateDBDataDelegate(), Noting("his"));
		EXPECT_TRUE(network.Busy);
		EXPECT_THAT(Run(), testing::Contains(end));
		EXPECT_FALSE(network.Busy);
	}
}

TEST_F(RequestsTest, AnErrorWithTheCodeForSuccessOnlyDropsItsRequest)
{
	NetworkManager &network = NetworkManager::Instance();
	const uint32_t first = network.SendRequest(ReqMailList(), OnUpdateDBDataDelegate(), Noting("first"));
	network.SendRequest(ReqPartyInfo(), OnUpdateDBDataDelegate(), {.WithoutBlock = true});
	// The request has left already, so the server is still asked. No handler is told and "hears"
	// is missing; just the end is noted, and the queue moves on to the party.
	network.OnError(first, ResponseInfo::ER_OK);
	EXPECT_THAT(Run(), testing::UnorderedElementsAre("asked /mail/list", "first lost", "asked /party/info"));
}

} // namespace
} // namespace Tavro
