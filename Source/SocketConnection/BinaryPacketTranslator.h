#pragma once

#include "SocketConnection/PacketSizeType.h"
#include "SocketConnection/RecvPacketBuffer.h"
#include "Utils/PacketReader.h"

#include <concepts>
#include <string_view>
#include <utility>

namespace Tavro {

/// Cuts the bytes of a connection into frames: an int32 with the number of bytes that follow, an int32 that says what
/// the frame is, and its fields.
class BinaryPacketTranslator {
public:
	/// Appends received bytes, in chunks of any size, and calls `handle(id, reader)` for each complete frame. Throws a
	/// PacketError on an invalid frame size; the stream is then unusable, so later calls do nothing.
	void OnReceive(std::string_view bytes, std::invocable<int32_t, PacketReader> auto &&handle)
	{
		// Cleared again only by a pass that ends without an exception.
		if(std::exchange(_hasFailed, true))
			return;
		_buffer.Reserve(std::ssize(bytes));
		std::copy(bytes.begin(), bytes.end(), _buffer.Data().data() + _buffer.Length());
		_buffer.SetLength(_buffer.Length() + bytes.size());

		constexpr size_t header = PacketSizeType::SizeofValue;
		std::span<const uint8_t> rest = _buffer.Data().first(_buffer.Length());
		while(rest.size() >= header) {
			PacketSizeType size;
			size.SetValue(rest, 0);
			// The limit is that of the whole frame, with its size.
			if(!size.IsValid() || size_t(size.Value) + header > PacketSizeType::MaxSize)
				throw PacketError("no frame has " + std::to_string(size.Value) + " bytes");
			if(rest.size() < header + size_t(size.Value))
				break;
			PacketReader reader{rest.subspan(header, size_t(size.Value))};
			rest = rest.subspan(header + size_t(size.Value));
			int32_t id = 0;
			reader.Read(id);
			handle(id, std::move(reader));
		}
		_buffer.Processed(int64_t(_buffer.Length() - rest.size()));
		_hasFailed = false;
	}

private:
	RecvPacketBuffer _buffer;
	bool _hasFailed = false;
};

} // namespace Tavro
