#pragma once

#include <cstdint>
#include <cstring>
#include <span>

namespace Tavro {

/// The first field of a frame: how many bytes follow it.
struct PacketSizeType {
	static constexpr int32_t MaxSize = 2'048'000, MAX_SIZE = MaxSize, SizeofValue = 4;

	void SetValue(std::span<const uint8_t> bytes, size_t start) { std::memcpy(&Value, &bytes[start], SizeofValue); }
	bool IsValid() const { return 1 <= Value && Value <= MaxSize; }

	int32_t Value = 0;
};

} // namespace Tavro
