#pragma once

#include "Utils/Utf8.h"

#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Tavro {

static_assert(std::endian::native == std::endian::little, "numbers travel as they lie in memory");

/// Collects the fields of one outgoing frame: numbers little-endian, texts as UTF-16LE behind their length in
/// bytes. The first four bytes are kept free for the size, which PullOut fills in.
class PacketWriter {
public:
	PacketWriter() : _bytes(4) {}

	template <class T>
	requires std::is_arithmetic_v<T>
	void Write(T value)
	{
		static_assert(!std::is_same_v<T, long double>);
		const size_t at = _bytes.size();
		_bytes.resize(at + sizeof value);
		std::memcpy(_bytes.data() + at, &value, sizeof value);
	}
	void Write(std::string_view text)
	{
		size_t units = 0;
		ForEachUtf16(text, [&](char16_t) { ++units; });
		WriteItemCount(int32_t(units * 2));
		size_t at = _bytes.size();
		_bytes.resize(at + units * 2);
		ForEachUtf16(text, [&](char16_t unit) {
			std::memcpy(_bytes.data() + at, &unit, 2);
			at += 2;
		});
	}
	void Write(const char *text) { Write(std::string_view(text ? text : "")); }
	void Write(std::span<const uint8_t> bytes)
	{
		Write(int32_t(bytes.size()));
		Append(bytes);
	}
	/// Writes a varint: seven bits a byte, the lowest first; every byte but the last has its top bit set.
	void WriteItemCount(int32_t count)
	{
		uint32_t rest = uint32_t(count);
		for(; rest >= 0x80; rest >>= 7)
			_bytes.push_back(uint8_t(rest | 0x80));
		_bytes.push_back(uint8_t(rest));
	}
	template <class E>
	requires std::is_enum_v<E>
	void WriteEnum(E value) { Write(int32_t(value)); }
	/// Appends raw bytes.
	void Append(std::span<const uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }

	/// What was written so far, without the four bytes of the size.
	std::span<const uint8_t> Content() const { return std::span(_bytes).subspan(4); }
	/// Empties the frame and keeps its memory.
	void Clear() { _bytes.resize(4); }
	/// The finished frame, its size in front.
	std::vector<uint8_t> PullOut()
	{
		const int32_t size = int32_t(_bytes.size() - 4);
		std::memcpy(_bytes.data(), &size, 4);
		return _bytes;
	}

private:
	std::vector<uint8_t> _bytes;
};

} // namespace Tavro
