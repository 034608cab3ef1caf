#pragma once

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
		ForEachUnit(text, [&](char16_t) { ++units; });
		WriteItemCount(int32_t(units * 2));
		size_t at = _bytes.size();
		_bytes.resize(at + units * 2);
		ForEachUnit(text, [&](char16_t unit) {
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
	/// Seven bits a byte, the lowest first; every byte but the last has its top bit set.
	void WriteItemCount(int32_t count)
	{
		uint32_t rest = uint32_t(count);
		for(; rest >= 0x80; rest >>= 7)
			_bytes.push_back(uint8_t(rest | 0x80));
		_bytes.push_back(uint8_t(rest));
	}
	template <class E>
		requires std::is_enum_v<E>
	void WriteEnum(E value)
	{
		Write(int32_t(value));
	}
	/// Bytes that were written by somebody else, as they are.
	void Append(std::span<const uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }

	/// What was written so far, without the four bytes of the size.
	std::span<const uint8_t> Content() const { return std::span(_bytes).subspan(4); }
	/// Starts anew in the same memory.
	void Clear() { _bytes.resize(4); }
	/// The finished frame, its size in front.
	std::vector<uint8_t> PullOut()
	{
		const int32_t size = int32_t(_bytes.size() - 4);
		std::memcpy(_bytes.data(), &size, 4);
		return _bytes;
	}

private:
	/// Walks UTF-8 as UTF-16; what is no valid UTF-8 becomes U+FFFD.
	template <class F> static void ForEachUnit(std::string_view text, F &&unit)
	{
		for(size_t i = 0; i < text.size();) {
			const auto byte = [&](size_t at) { return at < text.size() ? uint8_t(text[at]) : 0u; };
			const uint32_t lead = byte(i);
			if(lead < 0x80) {
				unit(char16_t(lead));
				++i;
				continue;
			}
			const int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 && lead < 0xF0 ? 2 : lead >= 0xC2 && lead < 0xE0 ? 1 : 0;
			uint32_t point = more ? lead & (0x3F >> more) : 0;
			int got = 0;
			while(got < more && (byte(i + 1 + got) & 0xC0) == 0x80)
				point = point << 6 | (byte(i + 1 + got++) & 0x3F);
			const uint32_t least = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
			i += 1 + got;
			if(!more || got < more || point < least || point > 0x10FFFF || (point >= 0xD800 && point < 0xE000))
				unit(char16_t(0xFFFD));
			else if(point < 0x10000)
				unit(char16_t(point));
			else {
				unit(char16_t(0xD800 + ((point - 0x10000) >> 10)));
				unit(char16_t(0xDC00 + ((point - 0x10000) & 0x3FF)));
			}
		}
	}

	std::vector<uint8_t> _bytes;
};

} // namespace Tavro
