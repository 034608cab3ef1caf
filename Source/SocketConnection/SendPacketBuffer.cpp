/*
 * Tracks how much of each queued frame has been sent, so that a partial send resumes at the right
 * byte.
 */
#include "SocketConnection/SendPacketBuffer.h"

namespace Tavro {

bool SendPacketBufferUnit::Processed(int64_t done)
{
	if(done <= 0 || done > BufferLength())
		return false;
	_position += size_t(done);
	return true;
}

size_t SendPacketBuffer::Append(SendPacketBufferUnit unit)
{
	_units.push_back(std::move(unit));
	return _units.size();
}

// The views point into the queued frames and dangle once those are removed.
std::vector<std::string_view> SendPacketBuffer::BufferList() const
{
	std::vector<std::string_view> buffers;
	for(const SendPacketBufferUnit &unit : _units)
		buffers.push_back(unit.Buffer());
	return buffers;
}

void SendPacketBuffer::Processed(int64_t done)
{
	// With frames of 5 and 8 bytes, 7 sent bytes drop the first and leave 6 of the second.
	while(!_units.empty() && done >= _units.front().BufferLength()) {
		done -= _units.front().BufferLength();
		_units.pop_front();
	}
	if(!_units.empty())
		_units.front().Processed(done);
}

} // namespace Tavro
