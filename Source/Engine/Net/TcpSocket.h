#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Tavro {

/// A connection's callbacks. On a real network the calls come one after another on the network's own thread: hand over to the
/// main thread what belongs there.
struct TcpHandlers {
	/// Called once for each `Connect`; an empty error means success.
	std::function<void(const std::string &error)> Connected = {};
	/// The next bytes of the stream, valid only during the call.
	std::function<void(std::string_view bytes)> Received = {};
	/// Called once when an established connection ends, from either side; the socket is already disconnected.
	std::function<void()> Closed = {};
};

/// One connection over TCP. It is used once: after its end, make a new one.
class TcpSocket {
public:
	virtual ~TcpSocket() = default;

	/// Resolves the host and connects. All errors are reported to `Connected`.
	virtual void Connect(const std::string &host, int port) = 0;
	/// Starts reading. Until then, incoming bytes stay in the system's buffer.
	virtual void Receive() = 0;
	/// Stops reading until the next `Receive`, so that the sender has to wait. Call it from `Received`.
	virtual void Pause() = 0;
	/// Queues bytes for sending, in order.
	virtual void Send(std::string bytes) = 0;
	virtual void Close() = 0;
	virtual bool IsConnected() const = 0;
};

} // namespace Tavro
