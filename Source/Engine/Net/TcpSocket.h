#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Tavro {

/// What a connection tells its owner. On a real network the calls come one after another on the network's own
/// thread: hand over to the main thread what belongs there.
struct TcpHandlers {
	/// Once for each `Connect`; without an error text the connection stands.
	std::function<void(const std::string &error)> Connected = {};
	/// The next bytes of the stream. They are gone after the call.
	std::function<void(std::string_view bytes)> Received = {};
	/// Once for each connection that stood, whoever ended it and however; it is no longer connected by then.
	std::function<void()> Closed = {};
};

/// One connection over TCP. It is used once: after its end, make a new one.
class TcpSocket {
public:
	virtual ~TcpSocket() = default;

	/// Looks the name up and connects. Everything that can go wrong is told to `Connected`.
	virtual void Connect(const std::string &host, int port) = 0;
	/// Takes bytes from now on. Until then they wait with the system.
	virtual void Receive() = 0;
	/// Sends these bytes after all former ones.
	virtual void Send(std::string bytes) = 0;
	virtual void Close() = 0;
	virtual bool IsConnected() const = 0;
};

} // namespace Tavro
