#pragma once

#include "Engine/Net/Network.h"

namespace Tavro {

class HostSockets;

/// The network of the machine: web requests through libcurl, TCP through Asio on one thread.
class HostNetwork : public Network {
public:
	HostNetwork();
	~HostNetwork() override;

	std::shared_ptr<TcpSocket> MakeSocket(TcpHandlers handlers) override;
	std::unique_ptr<Listener> Listen(int port, Accept accept) override;

protected:
	void Begin(const std::shared_ptr<WebExchange> &exchange) override;
	void Advance(double seconds) override;
	void Forget(WebExchange &exchange) override;

private:
	class Web;
	std::unique_ptr<Web> _web;
	std::unique_ptr<HostSockets> _sockets;
};

} // namespace Tavro
