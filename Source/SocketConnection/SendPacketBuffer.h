#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// One outgoing frame, and how much of it has been sent.
class SendPacketBufferUnit {
public:
	explicit SendPacketBufferUnit(std::string frame) : _frame(std::move(frame)) {}

	/// What is still to be sent.
	std::string_view Buffer() const { return std::string_view(_frame).substr(_position); }
	int64_t BufferLength() const { return std::ssize(Buffer()); }
	/// Marks `done` more bytes as sent. False, with no change, for 0 or for more than are left.
	bool Processed(int64_t done);

private:
	std::string _frame;
	size_t _position = 0;
};

/// Outgoing frames, for a transport that takes several at once and may send only a part of them. The engine's sockets send
/// each frame whole and need none.
class SendPacketBuffer {
public:
	/// Returns the number of queued frames.
	size_t Append(SendPacketBufferUnit unit);
	bool IsEmpty() const { return _units.empty(); }
	/// What is still to be sent of each frame, in order.
	std::vector<std::string_view> BufferList() const;
	/// Removes `done` sent bytes from the front.
	void Processed(int64_t done);

private:
	std::deque<SendPacketBufferUnit> _units;
};

} // namespace Tavro
