#pragma once

#include "Engine/Net/Network.h"

#include <deque>
#include <map>

namespace Tavro {

/// A network inside the process, for tests: stand-in servers answer on the test's clock, in one order, without a
/// thread or a port of the machine. Every call to a handler comes out of `Update`.
class LoopbackNetwork : public Network {
public:
	using Server = std::function<WebAnswer(const WebRequest &)>;

	/// Serves every address that begins so; the longest beginning wins. An answer without a result gets the one that
	/// fits its status; status 0 is a server that never answers.
	void Serve(std::string beginning, Server server) { _servers[std::move(beginning)] = std::move(server); }
	std::shared_ptr<TcpSocket> MakeSocket(TcpHandlers handlers) override;
	std::unique_ptr<Listener> Listen(int port, Accept accept) override;

	/// Seconds that anything takes to the other side; with 0 it arrives at the next `Update`.
	double Delay = 0;

protected:
	void Begin(const std::shared_ptr<WebExchange> &exchange) override;
	void Advance(double seconds) override;

private:
	class Socket;
	class Door;
	struct Arrival {
		double time;
		std::function<void()> deliver;
	};
	void Later(std::function<void()> deliver) { _arrivals.push_back({_now + Delay, std::move(deliver)}); }

	std::map<std::string, Server> _servers;
	std::map<int, Accept> _doors;
	std::deque<Arrival> _arrivals;
	double _now = 0;
};

} // namespace Tavro
