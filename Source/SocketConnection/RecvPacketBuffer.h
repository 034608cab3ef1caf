#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Tavro {

/// The receive buffer: bytes not yet split into frames, followed by free space.
class RecvPacketBuffer {
public:
	explicit RecvPacketBuffer(size_t capacity = 0) : _data(capacity) {}
	/// A buffer that is filled with this text.
	explicit RecvPacketBuffer(std::string_view text) : _data(text.begin(), text.end()), _length(text.size()) {}

	/// The bytes held, then the free room.
	std::span<uint8_t> Data() { return _data; }
	size_t Length() const { return _length; }
	size_t Remain() const { return _data.size() - _length; }
	void SetLength(size_t length) { _length = length; }
	/// Removes so many bytes from the front. False for a count below 1.
	bool Processed(int64_t count);
	/// Reserves space for `count` more bytes. False for a count below 1.
	bool Reserve(int64_t count);

private:
	std::vector<uint8_t> _data;
	size_t _length = 0;
};

} // namespace Tavro
