#pragma once

#include "Engine/Net/Network.h"

namespace Tavro {

/// The TCP connections of the machine, and the one thread that serves them all. The destructor ends the thread; sockets that
/// outlive it are closed and inert.
class HostSockets {
public:
	HostSockets();
	~HostSockets();

	std::shared_ptr<TcpSocket> Make(TcpHandlers handlers);
	std::unique_ptr<Network::Listener> Listen(int port, Network::Accept accept);

private:
	struct Service;
	class Socket;
	class Door;

	std::shared_ptr<Service> _service;
};

} // namespace Tavro
