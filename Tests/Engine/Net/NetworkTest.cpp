#include "Engine/Device/Device.h"
#include "Engine/Net/HostNetwork.h"
#include "Engine/Net/LoopbackNetwork.h"

#include <gmock/gmock.h>
#include <httplib.h>

#include <fstream>
#include <mutex>

namespace Tavro {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

/// Runs frames of 10 ms; in real time for the real network.
template <class Condition> bool RunUntil(Network &network, Condition condition)
{
	for(int frame = 0; frame < 6000; ++frame) {
		network.Update(0.01);
		if(condition())
			return true;
		if(dynamic_cast<HostNetwork *>(&network))
			std::this_thread::sleep_for(10ms);
	}
	return false;
}

/// A malicious server on the loopback address.
class HostileServer {
public:
	HostileServer()
	{
		// Each connection that it keeps waiting takes a thread.
		_server.new_task_queue = [] { return new httplib::ThreadPool(32); };
		_server.Post("/echo", [](const httplib::Request &request, httplib::Response &response) {
			response.set_content(request.get_header_value("Content-Type") + "|" + request.get_header_value("Expect") + "|" +
			                         request.body,
			                     "text/plain");
		});
		_server.Get("/fine", [](const auto &, httplib::Response &response) { response.set_content("fine", "text/plain"); });
		// Its name is sent percent-encoded.
		_server.Get("/fine name ä",
		            [](const auto &, httplib::Response &response) { response.set_content("fine", "text/plain"); });
		_server.Get("/packed", [](const auto &, httplib::Response &response) {
			constexpr unsigned char fine[] = {0x1f, 0x8b, 0x08, 0x00, 0x00, 0x00, 0x00, 0x00, 0x02, 0xff, 0x4b, 0xcb,
			                                  0xcc, 0x4b, 0x05, 0x00, 0x92, 0x54, 0xa9, 0xbe, 0x04, 0x00, 0x00, 0x00};
			response.set_header("Content-Encoding", "gzip");
			response.set_content(reinterpret_cast<const char *>(fine), sizeof(fine), "application/octet-stream");
		});
		_server.Get("/moved", [](const auto &, httplib::Response &response) { response.set_redirect("/fine"); });
		_server.Post("/moved", [](const auto &, httplib::Response &response) { response.set_redirect("/fine", 307); });
		_server.Get("/file", [](const auto &, httplib::Response &response) { response.set_redirect("file:///etc/hostname"); });
		_server.Get("/round", [](const auto &, httplib::Response &response) { response.set_redirect("/round"); });
		_server.Get("/error", [](const auto &, httplib::Response &response) {
			response.status = 500;
			response.set_content("sorry", "text/plain");
		});
		_server.Get("/long", [](const auto &, httplib::Response &response) {
			response.set_content(std::string(5000, 'x'), "text/plain");
		});
		_server.Get("/endless", [](const auto &, httplib::Response &response) {
			// Not a text, which the server would compress: that takes seconds for the first byte.
			response.set_chunked_content_provider("application/octet-stream",
			                                      [](size_t, httplib::DataSink &sink) { return sink.write("xxxxxxxxxx", 10); });
		});
		_server.Get("/cut", [](const auto &, httplib::Response &response) {
			response.set_content_provider(100, "text/plain", [](size_t offset, size_t, httplib::DataSink &sink) {
				return !offset && sink.write("half", 4);
			});
		});
		_server.Get("/silent", [this](const auto &, httplib::Response &response) {
			response.set_content_provider(100, "text/plain", [this](size_t offset, size_t, httplib::DataSink &sink) {
				for(int i = 0; offset && i < 100 && !_over; ++i)
					std::this_thread::sleep_for(20ms);
				return !offset && sink.write("half", 4);
			});
		});
		Port = _server.bind_to_any_port("127.0.0.1");
		_thread = std::thread([this] { _server.listen_after_bind(); });
		while(!_server.is_running())
			std::this_thread::sleep_for(1ms);
	}
	~HostileServer()
	{
		_over = true;
		_server.stop();
		_thread.join();
	}

	int Port;

private:
	httplib::Server _server;
	std::atomic<bool> _over = false;
	std::thread _thread;
};

TEST(HostNetwork, TakesOnlyWholeAnswersFromWhereItWasSent)
{
	HostileServer server;
	HostNetwork network;
	const std::string host = "http://127.0.0.1:" + std::to_string(server.Port);
	const struct Case {
		std::string address;
		std::optional<std::string> body;
		WebResult result;
		int status;
		std::string answer;
	} cases[] = {
	    {"/echo", "a+b=", WebResult::Success, 200, "application/octet-stream||a+b="},
	    {"/echo", "", WebResult::Success, 200, "application/octet-stream||"},
	    {"/fine", {}, WebResult::Success, 200, "fine"},
	    {"/fine name ä", {}, WebResult::Success, 200, "fine"},
	    {"/packed", {}, WebResult::Success, 200, "fine"},
	    {"/moved", {}, WebResult::Success, 200, "fine"},
	    {"/moved", "secret", WebResult::Success, 307, ""},
	    {"/file", {}, WebResult::DataProcessingError, 302, ""},
	    {"/round", {}, WebResult::DataProcessingError, 302, ""},
	    {"/error", {}, WebResult::ProtocolError, 500, "sorry"},
	    {"/nowhere", {}, WebResult::ProtocolError, 404, ""},
	    {"/long", {}, WebResult::DataProcessingError, 200, ""},
	    {"/endless", {}, WebResult::DataProcessingError, 200, "*"},
	    {"/cut", {}, WebResult::DataProcessingError, 200, "half"},
	    {"/silent", {}, WebResult::ConnectionError, 200, "half"},
	};
	for(const Case &expected : cases) {
		SCOPED_TRACE(expected.address);
		WebRequest request{host + expected.address, expected.body, {{"Content-Type", "application/octet-stream"}}};
		request.SizeLimit = 1000;
		request.SilenceLimit = expected.address == "/silent" ? 1 : 60;
		const auto calls = std::make_shared<int>(0);
		const auto exchange = network.Send(request, {calls, [&](WebAnswer &) { ++*calls; }});
		EXPECT_EQ(*calls, 0) << "inside the sending call";
		EXPECT_TRUE(RunUntil(network, [&] { return *calls == 1; }));
		const WebAnswer &answer = exchange->Answer;
		EXPECT_EQ(answer.Result, expected.result) << answer.Error;
		EXPECT_EQ(answer.Error.empty(), answer.IsSuccess());
		EXPECT_EQ(answer.Status, expected.status);
		EXPECT_TRUE(expected.answer == "*" || answer.Body == expected.answer) << answer.Body;
	}
	EXPECT_EQ(network.Count(), 0u);

	for(const char *address :
	    {"file:///etc/hostname", "/etc/hostname", "Content/CREDITS.md", "ftp://127.0.0.1/", "", "http://127.0.0.1:1/"}) {
		auto exchange = network.Fetch(address);
		EXPECT_TRUE(RunUntil(network, [&] { return exchange->IsDone(); }));
		EXPECT_EQ(exchange->Answer.Result, WebResult::ConnectionError) << address;
	}

	auto cancelled = network.Fetch(host + "/silent", [](WebAnswer &) { FAIL() << "cancelled before"; });
	RunUntil(network, [&] { return cancelled->BytesReceived() == 4; });
	EXPECT_FLOAT_EQ(cancelled->Progress(), 0.04f);
	cancelled->Cancel();
	network.Update(0);
	EXPECT_EQ(network.Count(), 0u);
}

TEST(HostNetwork, SendsARequestWithABodyOnceAndOnALineOfItsOwn)
{
	std::atomic<int> requests = 0, closed = 0;
	std::vector<std::shared_ptr<TcpSocket>> connections;
	HostNetwork network;
	const auto door = network.Listen(0, [&](std::shared_ptr<TcpSocket> socket) {
		socket->Receive();
		connections.push_back(socket);
		return TcpHandlers{.Received =
		                       [&requests, server = socket.get()](std::string_view bytes) {
			                       if(!bytes.starts_with("POST"))
				                       return;
			                       // The server keeps the first connection alive, and closes any other without an answer.
			                       if(!requests++)
				                       server->Send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
			                       else
				                       server->Close();
		                       },
		                   .Closed = [&closed] { ++closed; }};
	});
	for(const WebResult result : {WebResult::Success, WebResult::ConnectionError}) {
		const auto exchange = network.Send({"http://127.0.0.1:" + std::to_string(door->Port), "buy"});
		RunUntil(network, [&] { return exchange->IsDone(); });
		EXPECT_EQ(exchange->Answer.Result, result);
		EXPECT_TRUE(RunUntil(network, [&] { return closed == requests; })) << "an idle connection holds a thread of the server";
	}
	EXPECT_EQ(requests, 2);
}

TEST(Network, OpensPackageFilesByTheirOwnDoorOnly)
{
	const auto folder = std::filesystem::temp_directory_path() / ("package" + std::to_string(getpid()));
	std::filesystem::create_directories(folder / "assets/GameData");
	std::ofstream(folder / "assets/GameData/uid.pb") << "data";
	std::ofstream(folder / "assets/empty");
	std::ofstream(folder / "secret") << "secret";
	auto &device = Device::Use();
	device.ContentFolder = folder / "assets";
	auto &network = Network::Use<LoopbackNetwork>();
	for(Platform platform : {Platform::Desktop, Platform::Android}) {
		device.SetPlatform(platform);
		auto read = [&](const std::string &path) {
			auto exchange = network.ReadPackage(path);
			network.Update(0);
			return exchange->Answer.IsSuccess() ? exchange->Answer.Body : "none";
		};
		EXPECT_EQ(read(device.PackageFolder() + "/GameData/uid.pb"), "data");
		EXPECT_EQ(read("GameData/uid.pb"), "data");
		EXPECT_EQ(read("empty"), "");
		for(const std::string &path : std::initializer_list<std::string>{"../secret", "GameData/../../secret",
		                                                                 (folder / "secret").string(), "GameData", ""})
			EXPECT_EQ(read(path), "none") << path;
	}
	Network::Drop();
	Device::Drop();
	std::filesystem::remove_all(folder);
}

TEST(LoopbackNetwork, AnswersOnTheGivenClock)
{
	LoopbackNetwork network;
	std::vector<std::string> heard;
	network.Serve("http://game", [&](const WebRequest &request) {
		heard.push_back("server " + request.Body.value_or("-"));
		return WebAnswer{request.Body == "quiet" ? 0 : request.Body == "bad" ? 500 : 200, "answer " + request.Body.value_or("-")};
	});
	network.Serve("http://game/files", [](const WebRequest &) { return WebAnswer{200, "file"}; });
	network.Delay = 0.5;
	for(const char *body : {"one", "bad", "quiet"})
		network.Send({"http://game/api", body},
		             {std::make_shared<int>(), [&, body](WebAnswer &answer) {
			              heard.push_back(std::string(body) + " " + std::to_string(int(answer.Result)) + " " + answer.Body);
		              }});
	auto file = network.Fetch("http://game/files/a");
	auto nobody = network.Fetch("http://elsewhere");
	network.Update(0.4);
	EXPECT_THAT(heard, ElementsAre());
	network.Update(0.1);
	EXPECT_THAT(heard, ElementsAre("server one", "server bad", "server quiet", "one 1 answer one", "bad 3 answer bad"));
	EXPECT_EQ(file->Answer.Body, "file");
	EXPECT_EQ(nobody->Answer.Result, WebResult::ConnectionError);
	network.Update(29.5);
	EXPECT_THAT(heard.back(), "quiet 2 ");
}

/// Records the events of both ends of a connection, from any thread.
struct Ears {
	void Hear(const std::string &what)
	{
		std::lock_guard lock(mutex);
		text += what;
	}
	std::string Text()
	{
		std::lock_guard lock(mutex);
		return text;
	}
	TcpHandlers Handlers()
	{
		return {[this](const std::string &error) { Hear(error.empty() ? "<" : "!"); },
		        [this](std::string_view bytes) { Hear(std::string(bytes)); }, [this] { Hear(">"); }};
	}

	std::mutex mutex;
	std::string text;
};

TEST(LoopbackNetwork, NothingOvertakesWhatWasSentBefore)
{
	LoopbackNetwork network;
	Ears near, far;
	std::shared_ptr<TcpSocket> farEnd;
	const auto door = network.Listen(0, [&](std::shared_ptr<TcpSocket> socket) {
		socket->Receive();
		farEnd = socket;
		return far.Handlers();
	});
	const auto socket = network.MakeSocket(near.Handlers());
	socket->Connect("localhost", door->Port);
	for(const auto &[delay, text] : {std::pair{1., "slow "}, {0., "fast"}}) {
		network.Delay = delay;
		network.Update(0);
		socket->Send(text);
	}
	socket->Close();
	network.Update(.5);
	EXPECT_EQ(far.Text(), "");
	network.Update(.5);
	network.Update(0);
	EXPECT_EQ(far.Text(), "slow fast>");
}

class Sockets : public testing::TestWithParam<bool> {
protected:
	std::unique_ptr<Network> network =
	    GetParam() ? std::unique_ptr<Network>(std::make_unique<HostNetwork>()) : std::make_unique<LoopbackNetwork>();
};
INSTANTIATE_TEST_SUITE_P(HostAndLoopback, Sockets, testing::Bool());

TEST_P(Sockets, CarryTheStreamInOrderAndEndOnce)
{
	Ears near, far;
	std::shared_ptr<TcpSocket> farEnd;
	auto door = network->Listen(0, [&](std::shared_ptr<TcpSocket> socket) {
		socket->Receive();
		farEnd = socket;
		return far.Handlers();
	});
	auto socket = network->MakeSocket(near.Handlers());
	socket->Connect("localhost", door->Port);
	ASSERT_TRUE(RunUntil(*network, [&] { return near.Text() == "<"; }));
	EXPECT_TRUE(socket->IsConnected());

	std::string sent;
	for(int i = 0; i < 3000; ++i) {
		const std::string part = std::to_string(i) + std::string(100, ' ');
		socket->Send(part);
		sent += part;
	}
	ASSERT_TRUE(RunUntil(*network, [&] { return far.Text().size() >= sent.size(); }));
	EXPECT_TRUE(far.Text().ends_with(sent));

	// Data that arrives before `Receive` is not lost.
	farEnd->Send("early");
	RunUntil(*network, [&, frames = 0]() mutable { return ++frames > 5; });
	EXPECT_EQ(near.Text(), "<");
	socket->Receive();
	ASSERT_TRUE(RunUntil(*network, [&] { return near.Text() == "<early"; }));

	farEnd->Close();
	ASSERT_TRUE(RunUntil(*network, [&] { return near.Text() == "<early>"; }));
	EXPECT_FALSE(socket->IsConnected());
	socket->Send("late");
	socket->Close();
	RunUntil(*network, [&, frames = 0]() mutable { return ++frames > 5; });
	EXPECT_EQ(near.Text(), "<early>");
	EXPECT_TRUE(far.Text().ends_with(" >"));

	const int port = door->Port;
	door.reset();
	RunUntil(*network, [&, frames = 0]() mutable { return ++frames > 5; });
	for(const char *host : {"localhost", "no.such.host.invalid"}) {
		Ears alone;
		auto nobody = network->MakeSocket(alone.Handlers());
		nobody->Connect(host, port);
		EXPECT_TRUE(RunUntil(*network, [&] { return alone.Text() == "!"; })) << host;
	}
	// Sockets that outlive the network are silent.
	farEnd.reset();
	network.reset();
	EXPECT_FALSE(socket->IsConnected());
	socket->Send("late");
}

TEST_P(Sockets, OneThatIsClosedWhileItLooksUpItsHostStaysClosed)
{
	std::vector<std::shared_ptr<TcpSocket>> farEnds;
	const auto door = network->Listen(0, [&](std::shared_ptr<TcpSocket> socket) {
		farEnds.push_back(std::move(socket));
		return TcpHandlers();
	});
	for(int i = 0; i < 50; ++i) {
		const auto ears = std::make_shared<Ears>();
		const auto socket = network->MakeSocket(
		    {[ears](const std::string &error) { ears->Hear(error.empty() ? "<" : "!"); }, {}, [ears] { ears->Hear(">"); }});
		socket->Connect("localhost", door->Port);
		std::this_thread::sleep_for(std::chrono::microseconds(5 * i));
		socket->Close();
		ASSERT_TRUE(RunUntil(*network, [&] { return ears->Text() == "!" || ears->Text() == "<>"; })) << ears->Text();
		EXPECT_FALSE(socket->IsConnected());
	}
	network.reset();
}

} // namespace
} // namespace Tavro
