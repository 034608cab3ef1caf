#include "DevServer/DevServer.h"
#include "Engine/Net/HostNetwork.h"
#include "Utils/TavroLogClient.h"

#include <httplib.h>

#include <csignal>
#include <iostream>
#include <thread>

using namespace Tavro;

namespace {

volatile std::sig_atomic_t isEnding = 0;

int Run(int count, char **arguments)
{
	int port = 8080;
	std::filesystem::path world = std::filesystem::path(arguments[0]).parent_path() / "../world", keep;
	bool hasLeagues = false;
	for(int i = 1; i < count; ++i) {
		const std::string_view option = arguments[i];
		const bool hasValue = i + 1 < count;
		if(option == "--port" && hasValue)
			port = std::stoi(arguments[++i]);
		else if(option == "--world" && hasValue)
			world = arguments[++i];
		else if(option == "--keep" && hasValue)
			keep = arguments[++i];
		else if(option == "--leagues")
			hasLeagues = true;
		else {
			std::cerr
			    << "tavro-devserver [--port 8080] [--world FOLDER] [--keep FILE] [--leagues]\n"
			       "Game, content and combat server for a client on this machine. Players last as long as the program,\n"
			       "or as long as the file. With --leagues new heroes join a league, which has no arena and no world boss.\n";
			return 2;
		}
	}
	TavroLog::Initialize(std::make_shared<TavroLogClient>());
	StandIn::DevServer server(world);
	server.Game.HasLeagues = hasLeagues;
	if(!keep.empty() && !server.Keep(keep))
		throw std::runtime_error("this is no file of players: " + keep.string());
	server.Neighbours.MoveIn();

	httplib::Server web;
	const auto serve = [&](const httplib::Request &request, httplib::Response &response) {
		WebRequest asked{server.Address() + request.path};
		if(request.method == "POST")
			asked.Body = request.body;
		WebAnswer answer = server.Serve(asked);
		std::cout << "Answered " + request.path + "\n" << std::flush;
		response.status = answer.Status;
		response.set_content(std::move(answer.Body), "application/octet-stream");
	};
	web.Get(".*", serve);
	web.Post(".*", serve);
	web.set_tcp_nodelay(true);
	// By default the library shares the port with another server, and each would get some of the requests.
	web.set_socket_options([](socket_t socket) {
		const int yes = 1;
		setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
	});
	if(port ? !web.bind_to_port("127.0.0.1", port) : (port = web.bind_to_any_port("127.0.0.1")) < 0)
		throw std::runtime_error("port " + std::to_string(port) + " is taken");
	HostNetwork network;
	server.Open(network, port);
	std::thread listening([&] { web.listen_after_bind(); });
	// Until the thread listens, `stop` does nothing, and the program would never end.
	while(!web.is_running())
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	std::cout << "The servers are at " << server.Address() << ", fights at port " << server.Game.CombatPort << std::endl;

	const auto end = [](int) { isEnding = 1; };
	std::signal(SIGINT, end);
	std::signal(SIGTERM, end);
	// Started with `nohup`, it outlives its terminal.
	if(std::signal(SIGHUP, end) == SIG_IGN)
		std::signal(SIGHUP, SIG_IGN);
	while(!isEnding) {
		server.Update();
		std::this_thread::sleep_for(std::chrono::milliseconds(20));
	}
	web.stop();
	listening.join();
	return 0;
}

} // namespace

int main(int count, char **arguments)
{
	try {
		return Run(count, arguments);
	}
	catch(const std::exception &error) {
		std::cerr << error.what() << '\n';
		return 1;
	}
}
