#pragma once

#include "DevServer/CombatServer.h"
#include "DevServer/Neighbours.h"
#include "Engine/Net/Network.h"

#include <mutex>

namespace Tavro {
class LoopbackNetwork;
}

namespace Tavro::StandIn {

/// All servers that a client needs, in one: the content server with the packed sample world, the game server and the
/// combat server. The program `tavro-devserver` opens them to the machine; a test takes them into its own process:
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

	/// Says "http://127.0.0.1:8080" from now on, and takes fighters at the network.
	void Open(Network &network, int port);
	/// The same inside the process.
	void Join(LoopbackNetwork &network, int port = 8080);
	const std::string &Address() const { return _address; }

	/// From any thread.
	WebAnswer Serve(const WebRequest &request);
	void Update();

	/// What the players have is read from this file, and written there when it has changed. False when it can't be read.
	bool Keep(std::filesystem::path file);
	GameServer Game;
	StandIn::Neighbours Neighbours{Game};

private:
	/// A file of the world, or one of the lists that tell a client where to go.
	std::optional<std::string> Read(std::string_view path) const;
	void Save();

	const std::filesystem::path _world;
	std::string _address;
	std::filesystem::path _keepFile;
	uint64_t _lastSave = 0;
	/// Requests and fighters come on threads of their own.
	std::mutex _lock;
	CombatServer _combat{Game};
	std::unique_ptr<Network::Listener> _door;
};

} // namespace Tavro::StandIn
