#pragma once

#include "Engine/Device/Facility.h"
#include "Engine/Net/TcpSocket.h"
#include "Engine/Net/WebRequest.h"

namespace Tavro {

/// The network facility: web requests, files of the package, TCP connections. `HostNetwork` is the real one; `LoopbackNetwork`,
/// the default, only reaches servers in the same process.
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
	/// Reads a file of the package, by a path that starts with the device's package folder or is relative to it. This is the only
	/// way to read them: a URL never opens a local file.
	std::shared_ptr<WebExchange> ReadPackage(const std::string &path, Callback<WebAnswer &> done = {});

	virtual std::shared_ptr<TcpSocket> MakeSocket(TcpHandlers handlers) = 0;
	/// A listening port. `accept` gets each new socket and returns its handlers. Listening lasts as long as the listener is kept.
	/// Port 0 picks a free one.
	struct Listener {
		virtual ~Listener() = default;
		int Port = 0;
	};
	using Accept = std::function<TcpHandlers(std::shared_ptr<TcpSocket>)>;
	virtual std::unique_ptr<Listener> Listen(int port, Accept accept) = 0;

	/// Once a frame, with the seconds since the last one: advances the exchanges and runs the callbacks of those that ended.
	void Update(double seconds);
	/// The number of pending exchanges.
	std::size_t Count() const { return _exchanges.size(); }

protected:
	virtual void Begin(const std::shared_ptr<WebExchange> &exchange) = 0;
	virtual void Advance(double seconds) = 0;
	/// Frees the back end's resources for an exchange that ended or was cancelled.
	virtual void Forget(WebExchange &) {}

private:
	std::shared_ptr<WebExchange> Add(WebRequest request, Callback<WebAnswer &> &done);

	std::vector<std::shared_ptr<WebExchange>> _exchanges;
};

} // namespace Tavro
