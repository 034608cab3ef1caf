#pragma once

#include "DevServer/CombatServer.h"
#include "DevServer/Neighbours.h"
#include "Engine/Net/Network.h"

#include <mutex>

namespace Tavro {
class LoopbackNetwork;
}

namespace Tavro::StandIn {

/// All servers that a client needs, in one: the content server with the packed sample world, the game server and the combat
/// server. The program `tavro-devserver` serves them on loopback ports; a test runs them in its own process:
///
///     LoopbackNetwork &network = Network::Use<LoopbackNetwork>();
///     DevServer server(world);
///     server.Join(network);               http://127.0.0.1:8080 is there now
///     ... once a frame: server.Update(); network.Update(seconds);
class DevServer {
public:
	/// `world` is the folder that tavro-pack has filled. Throws when there is none.
	explicit DevServer(std::filesystem::path world);
	~DevServer();

	/// Sets the advertised address ("http://127.0.0.1:8080") and starts listening for combat connections.
	void Open(Network &network, int port);
	/// Like `Open`, but on the in-process network.
	void Join(LoopbackNetwork &network, int port = 8080);
	const std::string &Address() const { return _address; }

	/// Answers an HTTP request. Thread-safe.
	WebAnswer Serve(const WebRequest &request);
	void Update();

	/// Loads the players' data from this file, and saves it there after each change. False when the file is unreadable.
	bool Keep(std::filesystem::path file);
	GameServer Game;
	StandIn::Neighbours Neighbours{Game};

private:
	/// A file of the packed world, or one of the generated lists of server addresses.
	std::optional<std::string> Read(std::string_view path) const;
	void Save();

	const std::filesystem::path _world;
	std::string _address;
	std::filesystem::path _keepFile;
	uint64_t _lastSave = 0;
	/// HTTP requests and combat connections arrive on different threads.
	std::mutex _lock;
	CombatServer _combat{Game};
	std::unique_ptr<Network::Listener> _door;
};

} // namespace Tavro::StandIn
