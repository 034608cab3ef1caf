#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Tavro {

/// Received bytes that are not cut into frames yet, and free room behind them for the next ones.
class RecvPacketBuffer {
public:
	explicit RecvPacketBuffer(size_t capacity = 0) : _data(capacity) {}
	/// Full from the start.
	explicit RecvPacketBuffer(std::string_view text) : _data(text.begin(), text.end()), _length(text.size()) {}

	/// The bytes held, then the free room.
	std::span<uint8_t> Data() { return _data; }
	size_t Length() const { return _length; }
	size_t Remain() const { return _data.size() - _length; }
	void SetLength(size_t length) { _length = length; }
	/// Removes so many bytes from the front. False for a count below 1.
	bool Processed(int64_t count);
	/// Makes room for so many more. False for a count below 1.
	bool Reserve(int64_t count);

private:
	std::vector<uint8_t> _data;
	size_t _length = 0;
};

} // namespace Tavro
