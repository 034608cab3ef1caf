#pragma once

#include "Utils/Utf8.h"

#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

namespace Tavro {

/// A malformed frame: it is truncated, or one of its lengths is invalid.
struct PacketError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

/// Takes the fields of one received frame in the order in which PacketWriter wrote them. It holds a copy of the
/// frame's own bytes, so the receive buffer may move on. A read past the end throws a PacketError: nothing of
/// such a frame may be used.
class PacketReader {
public:
	explicit PacketReader(std::vector<uint8_t> bytes) : _bytes(std::move(bytes)) {}
	explicit PacketReader(std::span<const uint8_t> bytes) : _bytes(bytes.begin(), bytes.end()) {}

	template <class T>
	requires std::is_arithmetic_v<T>
	bool Read(T &value)
	{
		const uint8_t *at = Take(sizeof value);
		if constexpr(std::is_same_v<T, bool>)
			value = *at != 0;
		else
			std::memcpy(&value, at, sizeof value);
		return true;
	}
	/// Text arrives as UTF-16LE and is kept as UTF-8; half a pair of surrogates becomes U+FFFD.
	bool Read(std::string &text)
	{
		int32_t size = 0;
		ReadItemCount(size);
		if(size < 0)
			throw PacketError("negative length of a text");
		const uint8_t *bytes = Take(size_t(size));
		const size_t units = size_t(size) / 2;
		text.resize(units);
		bool isAscii = size % 2 == 0;
		for(size_t i = 0; i < units; ++i) {
			text[i] = char(bytes[2 * i]);
			isAscii &= bytes[2 * i] < 0x80 && !bytes[2 * i + 1];
		}
		if(!isAscii) {
			std::u16string wide(units, 0);
			std::memcpy(wide.data(), bytes, units * 2);
			text = FromUtf16(wide);
			if(size % 2)
				AppendCharacter(text, U'\ufffd');
		}
		return true;
	}
	bool Read(std::vector<uint8_t> &bytes)
	{
		int32_t count = 0;
		Read(count);
		if(count < 0)
			throw PacketError("negative count of bytes");
		const uint8_t *at = Take(size_t(count));
		bytes.assign(at, at + count);
		return true;
	}
	bool ReadItemCount(int32_t &count)
	{
		uint32_t value = 0;
		for(int shift = 0; shift < 35; shift += 7) {
			const uint8_t byte = *Take(1);
			value |= uint32_t(byte & 0x7F) << shift;
			if(byte < 0x80) {
				count = int32_t(value);
				return true;
			}
		}
		throw PacketError("a count longer than five bytes");
	}
	template <class E>
	requires std::is_enum_v<E>
	bool ReadEnum(E &value)
	{
		int32_t number = 0;
		Read(number);
		value = E(number);
		return true;
	}
	/// Moves the read position; false, with no change, when the offset is outside the frame.
	bool Seek(int32_t offset)
	{
		if(_isFailed || offset < 0 || size_t(offset) > _bytes.size())
			return false;
		_at = size_t(offset);
		return true;
	}
	/// The bytes left: an upper bound for any element count that the peer sends.
	size_t Remaining() const { return _bytes.size() - _at; }
	/// Marks the frame as unreadable after data that cannot be skipped: every later read fails as if the frame ended here.
	void Fail()
	{
		_isFailed = true;
		_at = _bytes.size();
	}

private:
	const uint8_t *Take(size_t size)
	{
		static constexpr uint8_t Nothing = 0;
		if(_isFailed || size > Remaining()) {
			Fail();
			throw PacketError("the frame ends too early");
		}
		const uint8_t *at = _bytes.empty() ? &Nothing : _bytes.data() + _at;
		_at += size;
		return at;
	}
	std::vector<uint8_t> _bytes;
	size_t _at = 0;
	bool _isFailed = false;
};

} // namespace Tavro
