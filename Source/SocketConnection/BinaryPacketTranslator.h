#pragma once

#include "Utils/PacketReader.h"

#include <concepts>
#include <string_view>

namespace Tavro {

/// Cuts the bytes of a connection into frames: an int32 with the number of bytes that follow, an int32 that says what
/// the frame is, and its fields.
class BinaryPacketTranslator {
public:
	/// Bytes held at once, so a frame has to fit in with its size.
	static constexpr int32_t MaxSize = 2'048'000;

	/// Takes the next bytes in, however they were cut on their way, and hands over the frames that are complete now:
	/// `handle(id, reader)`. Throws a PacketError when the peer names a size that no frame has: nothing that follows
	/// can be understood.
	void OnReceive(std::string_view bytes, std::invocable<int32_t, PacketReader> auto &&handle)
	{
		const auto *begin = reinterpret_cast<const uint8_t *>(bytes.data());
		_held.insert(_held.end(), begin, begin + bytes.size());
		size_t at = 0;
		while(_held.size() - at >= 4) {
			int32_t size = 0;
			std::memcpy(&size, &_held[at], 4);
			if(size < 1 || size > MaxSize - 4)
				throw PacketError("no frame has " + std::to_string(size) + " bytes");
			if(_held.size() - at - 4 < size_t(size))
				break;
			PacketReader reader{std::span<const uint8_t>(_held).subspan(at + 4, size_t(size))};
			int32_t id = 0;
			reader.Read(id);
			at += 4 + size_t(size);
			handle(id, std::move(reader));
		}
		_held.erase(_held.begin(), _held.begin() + std::ptrdiff_t(at));
	}

private:
	std::vector<uint8_t> _held;
};

} // namespace Tavro
