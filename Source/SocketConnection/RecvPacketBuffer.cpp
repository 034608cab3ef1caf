/*
 * Grows the storage and drops consumed bytes from its front, with `_length` marking where the held
 * bytes end.
 */
#include "SocketConnection/RecvPacketBuffer.h"

#include <algorithm>

namespace Tavro {

bool RecvPacketBuffer::Processed(int64_t count)
{
	if(count < 1)
		return false;
	const size_t removed = std::min(size_t(count), _length);
	// The ranges may overlap; copying forwards is right because the target starts first.
	std::copy(_data.data() + removed, _data.data() + _length, _data.data());
	_length -= removed;
	return true;
}

bool RecvPacketBuffer::Reserve(int64_t count)
{
	if(count < 1)
		return false;
	if(Remain() < size_t(count))
		_data.resize(_data.size() + size_t(count));
	return true;
}

} // namespace Tavro
