#pragma once

#include "Utils/Utf8.h"

#include <concepts>
#include <cstdint>

namespace Tavro {

/// Game data is found by the uid of a key such as "config.character.level.max": the low 52 bits of the key's
/// 64-bit FNV-1 hash. The hash takes its text piece by piece, so a key that is put together from parts is
/// never built as a string.
class KeyHash {
public:
	constexpr KeyHash &Add(std::string_view text)
	{
		// One byte of each UTF-16 unit counts: the servers hash the same way.
		uint64_t hash = _hash;
		ForEachUtf16(text, [&hash](char16_t unit) { hash = hash * 0x100000001b3 ^ (unit & 0xff); });
		_hash = hash;
		return *this;
	}
	constexpr KeyHash &Add(char letter) { return Add(std::string_view(&letter, 1)); }
	constexpr KeyHash &Add(std::integral auto number)
	{
		char digits[24];
		char *const end = digits + sizeof(digits);
		char *first = end;
		const bool isNegative = number < 0;
		auto rest = isNegative ? -static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
		do
			*--first = static_cast<char>('0' + rest % 10);
		while(rest /= 10);
		if(isNegative)
			*--first = '-';
		return Add(std::string_view(first, end));
	}

	constexpr uint64_t Full() const { return _hash; }
	constexpr uint64_t Uid() const { return _hash & 0xfffffffffffff; }

private:
	uint64_t _hash = 0xcbf29ce484222325;
};

/// The uid of the key that these texts and whole numbers make when joined: UidOf("character_grade.", 1, ".", grade).
constexpr uint64_t UidOf(const auto &...parts)
{
	KeyHash hash;
	(hash.Add(parts), ...);
	return hash.Uid();
}

/// The uid of a fixed key, worked out by the compiler: "config.chat.spam.time "_uid.
consteval uint64_t operator""_uid(const char *key, size_t length)
{
	return UidOf(std::string_view(key, length));
}

} // namespace Tavro
