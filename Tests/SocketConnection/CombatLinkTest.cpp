/*
 * Drives a client connection against a server end inside the same process and checks framing, flow
 * control, closing and the bytes of each packet. Bytes from the server go through the client's
 * packet translator and become tasks in the MainThreadDispatcher; running these calls the
 * callbacks, which write notes for the test to compare. Nothing moves by itself: CombatLink::Run
 * updates the network first and the dispatcher after it, frame by frame. The packet tests further
 * down skip the network and hand frames straight to the client. The dispatcher instance and the
 * current network are shared by the tests.
 */
#include "Engine/Net/HostNetwork.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "SocketConnection/AsyncTcpConnector.h"
#include "SocketConnection/BinaryPacketTranslator.h"
#include "SocketConnection/MainThreadDispatcher.h"
#include "SocketConnection/SendPacketBuffer.h"
#include "SocketConnection/TavroClientConnection.h"

#include <gmock/gmock.h>

#include <thread>

namespace Tavro {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Turns pairs of hexadecimal digits into bytes; spaces are only for the reader and may stand
// anywhere. The digits must be even in number, as a single last one would become a byte of its
// own.
std::string Bytes(std::string hexadecimal)
{
	std::erase(hexadecimal, ' ');
	std::string bytes;
	for(size_t at = 0; at < hexadecimal.size(); at += 2)
		bytes += char(std::stoi(hexadecimal.substr(at, 2), nullptr, 16));
	return bytes;
}

/// A connection to a combat server that says what the test wants.
struct CombatLink : Mortal {
	explicit CombatLink(Network &network) : network(network)
	{
		// Port 0 lets the system choose a free port, which Connect then reads from door->Port. The
		// handlers capture this, so a link must stay where it was made.
		door = network.Listen(0, [this](std::shared_ptr<TcpSocket> socket) {
			server = socket;
			server->Receive();
			return TcpHandlers{.Received = [this](std::string_view bytes) { received += bytes; }};
		});
		client->OnEventClose = {this, [this] { notes.push_back("closed"); }};
		client->OnPing = {this,
		                  [this](int32_t id, const std::string &text) { notes.push_back("ping " + std::to_string(id) + text); }};
		client->OnChangeChattingChannel = {this,
		                                   [this](int32_t channel) { notes.push_back("channel " + std::to_string(channel)); }};
	}
	void Connect(const std::string &host = "127.0.0.1")
	{
		client->Connect(host, door->Port,
		                {this, [this](bool isConnected) { notes.push_back(isConnected ? "connected" : "refused"); }});
	}
	/// Connects, and waits until the server sees it, too.
	std::vector<std::string> Open()
	{
		Connect();
		// The notes are kept before waiting on, since every Run empties them. The client can learn
		// of the connection before the server's handler has run, and tests use server right after
		// Open.
		const auto said = Run(1);
		for(int tries = 0; tries < 500 && !server; ++tries)
			Run(0);
		return said;
	}
	/// A busy machine may take seconds for what else comes at once.
	std::vector<std::string> Run(size_t wanted)
	{
		// At least 20 frames run even when the wanted notes are there, so that a surplus note is
		// caught too. Run(0) therefore means "let things settle", and is also how tests show that
		// nothing happens.
		for(int frame = 0; frame < 10'000 && (notes.size() < wanted || frame < 20); ++frame) {
			network.Update(0.01);
			MainThreadDispatcher::Instance().Update();
			// Real sockets need real time: 10'000 frames of 2 ms give them at least 20 seconds.
			// The loopback needs no waiting.
			if(dynamic_cast<HostNetwork *>(&network))
				std::this_thread::sleep_for(std::chrono::milliseconds(2));
		}
		return std::exchange(notes, {});
	}

	Network &network;
	std::shared_ptr<TcpSocket> server;
	std::unique_ptr<Network::Listener> door;
	std::shared_ptr<TavroClientConnection> client = TavroClientConnection::Make();
	std::vector<std::string> notes;
	// Grows with all that the server receives; a test that compares single packets has to empty it
	// in between.
	std::string received;
};

// Runs each test once over real sockets (true) and once over the loopback (false). Links are
// locals of the test body and so are destroyed before the fixture drops the network they refer to.
struct CombatLinkTest : testing::TestWithParam<bool> {
	~CombatLinkTest() override { Network::Drop(); }
	// The cast gives both branches the common type Network, which two different network classes
	// would not have by themselves.
	Network &network = GetParam() ? static_cast<Network &>(Network::Use<HostNetwork>()) : Network::Use<LoopbackNetwork>();
};
INSTANTIATE_TEST_SUITE_P(OnTheMachine, CombatLinkTest, testing::Values(true));
INSTANTIATE_TEST_SUITE_P(InTheProcess, CombatLinkTest, testing::Values(false));

TEST_P(CombatLinkTest, FramesComeInOrderHoweverTheyAreCut)
{
	// Each frame starts with a size that counts the id and the fields but not itself: 08 is 4 for
	// the id 0x16 and 4 for the channel. The two frames in the middle have ids that bring no note
	// and must be skipped by their size without losing the place.
	const std::string frames = Bytes("080000001600000002000000 06000000060000007878 040000002c010000 080000001600000003000000");
	// The 42 bytes go whole, one by one, and in sevens, whose cuts at 7, 14, 21, 28 and 35 all
	// fall inside a frame.
	for(const size_t piece : {frames.size(), size_t(1), size_t(7)}) {
		CombatLink link(network);
		EXPECT_THAT(link.Open(), ElementsAre("connected"));
		for(size_t at = 0; at < frames.size(); at += piece)
			link.server->Send(frames.substr(at, piece));
		// Nothing is read before the first send: the callbacks may not be bound yet.
		EXPECT_THAT(link.Run(0), IsEmpty());
		link.client->CS_CHATTING_CHANNEL_LIST();
		EXPECT_THAT(link.Run(2), ElementsAre("channel 2", "channel 3"));
		EXPECT_EQ(link.received, Bytes("0400000017000000"));
	}
}

TEST_P(CombatLinkTest, AServerThatSendsTooFastHasToWait)
{
	CombatLink link(network);
	link.Open();
	// The first send starts the reading; without it no ping would arrive.
	link.client->CS_PING(0, "");
	constexpr int32_t count = 1000;
	for(int32_t id = 0; id < count; ++id)
		link.server->Send(MakePacket(TavroPacketId::Ping, id, std::string(1000, '!')));
	std::vector<std::shared_ptr<ITavroTask>> waiting;
	// Tasks are taken out but not run, so the client sees its packets as unfinished and stops
	// reading. At least 50 frames pass, to give it the chance to read too much.
	for(int frame = 0; frame < 50 || (waiting.size() <= 10 && frame < 10'000); ++frame) {
		network.Update(0.01);
		// The parameter serves as a number: 1 ms for real sockets, 0 for the loopback.
		std::this_thread::sleep_for(std::chrono::milliseconds(GetParam()));
		while(const auto task = MainThreadDispatcher::Instance().TryPop())
			waiting.push_back(task);
	}
	// Of 1000 pings sent, fewer than 200 may be waiting; the rest stays in the network.
	EXPECT_THAT(waiting.size(), testing::AllOf(testing::Gt(10u), testing::Lt(200u)));

	// Running the held tasks lets the reading go on. They go first, as they are the oldest, and
	// the last note shows that no ping was lost.
	for(const auto &task : waiting)
		task->Process();
	const auto notes = link.Run(count);
	ASSERT_EQ(notes.size(), size_t(count));
	EXPECT_THAT(notes.back(), testing::StartsWith("ping 999!"));
}

TEST_P(CombatLinkTest, AnEndIsToldOnce)
{
	// As little-endian numbers: 0, which is too small for the id, then -5, 2'147'483'647 and
	// 2'048'001. Each must end the connection instead of making the client wait for such a frame.
	for(const char *size : {"00000000", "fbffffff", "ffffff7f", "01401f00"}) {
		CombatLink link(network);
		link.Open();
		link.client->CS_PING(0, "");
		link.server->Send(MakePacket(TavroPacketId::Ping, 5, std::string("!")) + Bytes(size) +
		                  MakePacket(TavroPacketId::Ping, 6, std::string()));
		// The ping ahead of the bad size is still delivered, the one behind it is not.
		EXPECT_THAT(link.Run(2), ElementsAre("ping 5!", "closed")) << size;
		// Closing again from either side must not add a second "closed".
		link.client->Disconnect();
		link.server->Close();
		EXPECT_THAT(link.Run(0), IsEmpty());
		EXPECT_FALSE(link.client->IsConnected());
	}
	CombatLink link(network);
	link.Open();
	link.client->CS_PING(0, "");
	link.server->Close();
	EXPECT_THAT(link.Run(1), ElementsAre("closed"));
}

TEST_P(CombatLinkTest, AnAbandonedOrRefusedAttemptIsNotConnected)
{
	CombatLink link(network);
	link.Connect();
	// No frame has run yet, so the attempt is still under way; Run then gives a late success the
	// chance to show up.
	link.client->Disconnect();
	link.Run(0);
	EXPECT_FALSE(link.client->IsConnected());

	CombatLink nobody(network);
	nobody.door.reset();
	nobody.client->Connect("127.0.0.1", 1,
	                       {&nobody, [&](bool isConnected) { nobody.notes.push_back(isConnected ? "connected" : "refused"); }});
	EXPECT_THAT(nobody.Run(1), ElementsAre("refused"));
	// Only the real network is asked to resolve a name; names under .invalid are reserved and
	// never exist.
	if(GetParam()) {
		CombatLink nowhere(network);
		nowhere.Connect("no-such-name.invalid");
		EXPECT_THAT(nowhere.Run(1), ElementsAre("refused"));
	}
}

TEST_P(CombatLinkTest, WhoDisconnectsIsNotConnectedAtOnce)
{
	CombatLink link(network);
	link.Open();
	link.client->Disconnect();
	// Checked before any frame runs: the state changes at once, while the note comes later through
	// Run.
	EXPECT_FALSE(link.client->IsConnected());
	EXPECT_THAT(link.Run(1), ElementsAre("closed"));
}

TEST(CombatConnection, SendersWriteTheBytesThatTheServerReads)
{
	CombatLink link(Network::Use<LoopbackNetwork>());
	link.Open();
	using Client = TavroClientConnection;
	// The size, the id, the fields. A text is its length in bytes and its UTF-16 units.
	const std::pair<void (*)(Client &), const char *> cases[] = {
	    {[](Client &c) { c.CS_PING(-2, "a"); }, "0b000000 00000000 feffffff 026100"},
	    {[](Client &c) { c.CS_CHECK_CONNECTION(5, "t"); }, "0f000000 32000000 0500000000000000 027400"},
	    {[](Client &c) { c.CS_JOIN_ADVENTURE("r", "c", 1, true); }, "0f000000 01000000 027200 026300 01000000 01"},
	    {[](Client &c) { c.CS_JOIN_INSTANCE("r", "c", "{}"); }, "0f000000 02000000 027200 026300 047b007d00"},
	    {[](Client &c) { c.CS_JOIN_INSTANCE2("r", "c", "d", 1, 2, 3, 4, 5, 6, 7, 8, 9); },
	     "49000000 c8000000 027200 026300 026400 0100000000000000 0200000000000000 03000000 04000000 05000000"
	     "0600000000000000 0700000000000000 0800000000000000 0900000000000000"},
	    {[](Client &c) { c.CS_JOIN_WORLD_BOSS("r", "c", "k"); }, "0d000000 65000000 027200 026300 026b00"},
	    {[](Client &c) { c.CS_JOIN_RIFT("r", "c", "k"); }, "0d000000 6f000000 027200 026300 026b00"},
	    {[](Client &c) { c.CS_JOIN_ARENA("r", "c", "k", "t"); }, "10000000 79000000 027200 026300 026b00 027400"},
	    {[](Client &c) { c.CS_SEND_CHATTING_MESSAGE(ChattingType::Party, "가"); }, "0b000000 14000000 04000000 0200ac"},
	    {[](Client &c) { c.CS_CHANGE_CHATTING_CHANNEL(2); }, "08000000 16000000 02000000"},
	    {[](Client &c) { c.CS_CHATTING_CHANNEL_LIST(); }, "04000000 17000000"},
	    {[](Client &c) {
		     // The leading 01000000 says that a record follows; an update without one carries
		     // 00000000 there.
		     c.CS_UPDATE_PARTY_MEMEBER_STATUS({{}, "c", true, UserAction::BlackSmith});
	     },
	     "10000000 1f000000 01000000 026300 01 04000000"}};
	// Whole frames are compared, so the size is checked as well: the ping has 4 bytes of id, 4 of
	// number and 3 of text, which makes 0b. Emptying received keeps each case apart from the one
	// before.
	for(const auto &[send, bytes] : cases) {
		send(*link.client);
		link.Run(0);
		EXPECT_EQ(std::exchange(link.received, {}), Bytes(bytes)) << bytes;
	}

	// Frames that nobody handles take no place among a frame's tasks.
	link.server->Send(Bytes("04000000 06000000"));
	// Only the network is updated, not the dispatcher, so a task made for this frame would still
	// be there for TryPop.
	link.network.Update(0.1);
	EXPECT_FALSE(MainThreadDispatcher::Instance().TryPop());
}

TEST(CombatConnection, AConnectorTriesOnceUnlessItMayReconnect)
{
	CombatLink link(Network::Use<LoopbackNetwork>());
	AsyncTcpSocketFactory<TavroClientConnection> factory(1);
	factory.Push(link.client);
	AsyncTcpConnector connector(factory, false);
	connector.Connect("127.0.0.1", link.door->Port);
	link.Run(0);
	// The connector was given the connection through the factory, so link.Connect is not used and
	// no "connected" is noted.
	EXPECT_TRUE(link.client->IsConnected());
	EXPECT_EQ(factory.Count(), 1u);
	EXPECT_FALSE(connector.Reconenct());
	EXPECT_TRUE(connector.Close());
	EXPECT_THAT(link.Run(1), ElementsAre("closed"));
	// Close reports whether there was something to close, so the second call is false.
	EXPECT_FALSE(connector.Close());
}

TEST(BinaryPacketTranslator, HandsNothingOverAfterAFramingError)
{
	BinaryPacketTranslator translator;
	int frames = 0;
	const auto count = [&](int32_t, PacketReader) { ++frames; };
	// A good frame and then a size of 0: the first is handed over before the error is thrown.
	EXPECT_THROW(translator.OnReceive(Bytes("04000000 17000000 00000000"), count), PacketError);
	// The same translator gets a good frame and ignores it without throwing, so the count stays at
	// 1.
	translator.OnReceive(Bytes("04000000 17000000"), count);
	EXPECT_EQ(frames, 1);
}

TEST(SendPacketBuffer, KeepsWhatWasNotSent)
{
	SendPacketBufferUnit unit("0123456789");
	EXPECT_TRUE(unit.Processed(4));
	// Only 6 bytes are left after the first 4. The refused call must change nothing, as the sums
	// below build on those 6.
	EXPECT_FALSE(unit.Processed(7));
	SendPacketBuffer buffer;
	buffer.Append(unit);
	buffer.Append(SendPacketBufferUnit("abcde"));
	// 8 bytes use up the 6 of the first unit and 2 of the second, which leaves "cde".
	buffer.Processed(8);
	EXPECT_THAT(buffer.BufferList(), ElementsAre("cde"));
	buffer.Processed(3);
	EXPECT_TRUE(buffer.IsEmpty());
}

/// Runs a frame as it came from the network.
void Handle(TavroClientConnection &client, const std::string &frame)
{
	// A new translator for each call keeps an error in one frame from silencing the next. No
	// dispatcher is involved, so callbacks have run and exceptions have reached the test when this
	// returns.
	BinaryPacketTranslator().OnReceive(frame, [&](int32_t id, PacketReader reader) { client.ProcessPacket(id, reader); });
}

struct PacketsTest : testing::Test, Mortal {
	const std::shared_ptr<TavroClientConnection> client = TavroClientConnection::Make();
};

TEST_F(PacketsTest, AJoinIsAnswered)
{
	TavroErrorCode code{};
	std::shared_ptr<SharedDungeon> dungeon;
	std::shared_ptr<PartyStatus> status;
	int answers = 0;
	client->OnJoinAdventure = {this, [&](TavroErrorCode error, const std::string &, const std::string &, const auto &newStatus,
	                                     auto, auto, auto joined) {
		                           code = error;
		                           status = newStatus;
		                           dungeon = joined;
		                           ++answers;
	                           }};
	// The smallest room: one character, before the first stage.
	const std::string whole =
	    Bytes("e30000000100000000000000047200310004630031000100000000000000000000000000000000000000000001000000"
	          "000000000000000000e8030000000000000100000004640031000000000000000000000a000000010000000100000004"
	          "75003100046300310000000000000000000000000000000000000000000000803f000000000000000000000000000080"
	          "3f0000000001000000640000000000000064000000000000000000000000000000000000000000000000000000000000"
	          "000000000000000000000000000100000000000000000000000000000000000000000000000000");
	Handle(*client, whole);
	ASSERT_TRUE(dungeon);
	EXPECT_EQ(code, TavroErrorCode::Success);
	ASSERT_EQ(dungeon->SharedCharacters.size(), 1u);
	EXPECT_EQ(dungeon->SharedCharacters[0].dbId, "c1");
	EXPECT_EQ(dungeon->SharedCharacters[0].CurHP, 100);

	// A refusal ends after the two names: code 3, and no records behind it.
	Handle(*client, Bytes("1200000001000000030000000472003100 0463003100"));
	EXPECT_EQ(code, TavroErrorCode::TooManyJoinUser);
	EXPECT_FALSE(dungeon || status);

	// Cut anywhere it is still an answer: a refusal, so that nobody waits for ever.
	answers = 0;
	// Starts at 8 so that size and id stay whole and the frame is still recognised as a join
	// answer.
	for(size_t length = 8; length < whole.size(); ++length) {
		std::string cut = whole.substr(0, length);
		const int32_t size = int32_t(length - 4);
		// The size is made to fit the cut. Otherwise the translator would wait for the missing
		// bytes and the client would never see the frame.
		std::memcpy(cut.data(), &size, 4);
		Handle(*client, cut);
		EXPECT_NE(code, TavroErrorCode::Success) << length;
	}
	// code keeps its value between calls, so only this count proves that every cut was answered,
	// and just once.
	EXPECT_EQ(answers, int(whole.size()) - 8);
}

TEST_F(PacketsTest, AStepMayNotNestForEver)
{
	size_t steps = 0;
	client->OnAdventureCombatLog = {
	    this, [&](const std::string &, const TavroClientConnection::LogNodes &nodes) { steps = nodes.size(); }};
	const auto batch = [](int count, int depth) {
		PacketWriter out;
		out.WriteEnum(TavroPacketId::AdventureCombatLog);
		out.Write("r1");
		out.Write(int32_t(count));
		// Writes two steps at most, whatever count claims, so a huge count is not backed by data.
		for(int i = 0; i < count && i < 2; ++i) {
			out.Write(int32_t(1));
			out.Write(uint64_t(1000));
			out.Write(int32_t(30));
			for(int level = 0; level < depth; ++level) {
				out.Write(int32_t(12));
				out.Write(int32_t(1));
				out.Write(uint64_t(1000));
				// 1 while a deeper level follows, 0 at the innermost.
				out.Write(int32_t(level + 1 < depth));
			}
			// The outer steps end after the inner ones, so all endings come together at the back.
			for(int level = 0; level < depth; ++level) {
				out.Write(uint64_t(300));
				out.Write(int32_t(0));
			}
			out.Write(int32_t(0));
			out.Write(true);
		}
		const auto frame = out.PullOut();
		return std::string(frame.begin(), frame.end());
	};
	Handle(*client, batch(0, 0));
	EXPECT_EQ(steps, 0u);
	Handle(*client, batch(2, 3));
	EXPECT_EQ(steps, 2u);
	// A level takes 20 bytes in front and 12 behind, so this frame has about 1.6 million bytes. It
	// must fail with a PacketError instead of recursing until the stack is used up.
	EXPECT_THROW(Handle(*client, batch(1, 50000)), PacketError);
	EXPECT_THROW(Handle(*client, batch(0x7fffffff, 1)), PacketError);
	// A batch that fails does not reach the callback, so the value of the last good one remains.
	EXPECT_EQ(steps, 2u);
}

TEST_F(PacketsTest, AnUpdateWithoutItsRecordBringsAnEmptyOne)
{
	int records = 0;
	client->OnUpdateDungeonInfo = {this, [&](auto dungeon) { records += bool(dungeon); }};
	client->OnUpdateRiftInfo = {this, [&](auto rift) { records += bool(rift); }};
	client->OnUpdatePartyUnit = {this, [&](const auto &, const std::string &leaver) { records += leaver == "u"; }};
	// Three frames in one go, each with 0 where a record would be announced. The callbacks still
	// get a record, not null, and the party update goes on to read the leaver behind it.
	Handle(*client, Bytes("08000000 20000000 00000000  08000000 73000000 00000000  0b000000 1e000000 00000000 027500"));
	EXPECT_EQ(records, 3);
}

TEST_F(PacketsTest, AutoHuntingOfNobodyIsNoNews)
{
	std::vector<std::string> notes;
	client->OnAutoHuntingStart = {
	    this, [&](const std::string &, const std::string &character, uint32_t, uint64_t) { notes.push_back(character); }};
	for(const std::string character : {"", "c1"})
		Handle(*client, MakePacket(TavroPacketId::AutoHuntingStart, std::string("r1"), character, uint32_t(1), uint64_t(2)));
	EXPECT_THAT(notes, ElementsAre("c1"));
}

TEST(MainThreadDispatcher, RunsTenInAFrame)
{
	MainThreadDispatcher dispatcher;
	int runs = 0;
	const auto afterUpdate = [&] {
		dispatcher.Update();
		return std::exchange(runs, 0);
	};
	for(int i = 0; i < 25; ++i)
		dispatcher.Push([&] { ++runs; });
	// Braces evaluate their elements from left to right, so these are four updates in sequence.
	EXPECT_THAT((std::array{afterUpdate(), afterUpdate(), afterUpdate(), afterUpdate()}), ElementsAre(10, 10, 5, 0));

	for(int i = 0; i < 5; ++i)
		dispatcher.Push([&, i] {
			if(i == 2)
				throw std::runtime_error("third");
			++runs;
		});
	EXPECT_THROW(dispatcher.Update(), std::runtime_error);
	// The two tasks before the error have run. The failed one is gone, and the two behind it wait
	// for the next update.
	EXPECT_EQ(std::exchange(runs, 0), 2);
	EXPECT_EQ(afterUpdate(), 2);
	// An empty function is refused on Push, where the caller can still be found, and not when it
	// is run.
	EXPECT_ANY_THROW(dispatcher.Push(std::function<void()>()));
}

} // namespace
} // namespace Tavro
