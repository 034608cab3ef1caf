#pragma once

#include "Engine/Net/Network.h"

#include <map>

namespace Tavro {

/// A network inside the process, for tests: stand-in servers answer on the test's clock, in one order, without a thread or a port
/// of the machine. Every call to a handler comes out of `Update`. Host names that end in ".invalid" do not resolve.
class LoopbackNetwork : public Network {
public:
	LoopbackNetwork();
	~LoopbackNetwork() override;

	using Server = std::function<WebAnswer(const WebRequest &)>;

	/// Serves every address with this prefix; the longest prefix wins. An answer without a result gets the one that fits its
	/// status; status 0 simulates a server that never answers.
	void Serve(std::string beginning, Server server) { _servers[std::move(beginning)] = std::move(server); }
	std::shared_ptr<TcpSocket> MakeSocket(TcpHandlers handlers) override;
	std::unique_ptr<Listener> Listen(int port, Accept accept) override;

	/// One-way latency in seconds; with 0, data arrives at the next `Update`.
	double Delay = 0;

protected:
	void Begin(const std::shared_ptr<WebExchange> &exchange) override;
	void Advance(double seconds) override;

private:
	class Socket;
	class Door;
	struct Line;

	std::map<std::string, Server> _servers;
	/// Shared with the sockets, which may outlive the network.
	std::shared_ptr<Line> _line;
};

} // namespace Tavro
