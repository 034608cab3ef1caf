#pragma once

#include "Engine/Device/Facility.h"
#include "Engine/Net/TcpSocket.h"
#include "Engine/Net/WebRequest.h"

namespace Tavro {

/// The way out of the program: web requests, files of the package, TCP connections. `HostNetwork` reaches the
/// world; `LoopbackNetwork`, which serves where nobody chose, only reaches servers inside the same process.
class Network : public Facility<Network> {
public:
	virtual ~Network() = default;
	static std::unique_ptr<Network> MakePlain();

	/// Sends a request. The callback runs in a later `Update`, never inside this call, and once.
	std::shared_ptr<WebExchange> Send(WebRequest request, Callback<WebAnswer &> done = {});
	std::shared_ptr<WebExchange> Fetch(std::string address, Callback<WebAnswer &> done = {})
	{
		return Send({std::move(address)}, std::move(done));
	}
	/// Reads a file that came with the program, named with the device's package folder or from there on. This is the
	/// only way to them: no web address, whoever sent it, opens a file of this machine.
	std::shared_ptr<WebExchange> ReadPackage(const std::string &path, Callback<WebAnswer &> done = {});

	virtual std::shared_ptr<TcpSocket> MakeSocket(TcpHandlers handlers) = 0;
	/// Takes connections on this port of this machine: `accept` gets the near end and says what it listens to.
	/// They are taken as long as the result is kept. Port 0 picks a free one.
	struct Listener {
		virtual ~Listener() = default;
		int Port = 0;
	};
	using Accept = std::function<TcpHandlers(std::shared_ptr<TcpSocket>)>;
	virtual std::unique_ptr<Listener> Listen(int port, Accept accept) = 0;

	/// Once a frame, with the seconds since the last one: moves exchanges on and runs the callbacks of those that ended.
	void Update(double seconds);
	/// Exchanges under way.
	std::size_t Count() const { return _exchanges.size(); }

protected:
	virtual void Begin(const std::shared_ptr<WebExchange> &exchange) = 0;
	virtual void Advance(double seconds) = 0;
	/// The exchange is over, maybe by `Cancel`: frees what served it.
	virtual void Forget(WebExchange &) {}

private:
	std::shared_ptr<WebExchange> Add(WebRequest request, Callback<WebAnswer &> &done);

	std::vector<std::shared_ptr<WebExchange>> _exchanges;
};

} // namespace Tavro
