#pragma once

#include <string>
#include <string_view>

namespace Tavro {

/// UTF-8 and UTF-16 conversion. Texts are UTF-8 everywhere; only key hashes and the combat server's packets use UTF-16.

/// Takes the first character off a text that isn't empty. A broken byte is read as U+FFFD.
constexpr char32_t NextCharacter(std::string_view &rest)
{
	const auto byte = [&rest](size_t i) { return i < rest.size() ? static_cast<unsigned char>(rest[i]) : 0u; };
	const unsigned first = byte(0);
	const size_t length = first < 0x80 ? 1 : first < 0xc2 ? 0 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : first < 0xf5 ? 4 : 0;
	char32_t character = length > 1 ? first & (0x7f >> length) : first;
	bool isSound = length > 0;
	for(size_t i = 1; i < length && isSound; ++i) {
		isSound = (byte(i) & 0xc0) == 0x80;
		character = character << 6 | (byte(i) & 0x3f);
	}
	// Rejects overlong forms, surrogates and values beyond U+10FFFF.
	constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
	isSound = isSound && character >= least[length] && character <= 0x10ffff && (character < 0xd800 || character > 0xdfff);
	rest.remove_prefix(isSound ? length : 1);
	return isSound ? character : U'\ufffd';
}

/// Hands a text's UTF-16 units to `take`, one after the other.
template <class F> constexpr void ForEachUtf16(std::string_view text, F take)
{
	while(!text.empty()) {
		// The fast path: keys and names are nearly always ASCII.
		if(static_cast<unsigned char>(text[0]) < 0x80) {
			take(static_cast<char16_t>(text[0]));
			text.remove_prefix(1);
			continue;
		}
		const char32_t character = NextCharacter(text);
		if(character < 0x10000)
			take(static_cast<char16_t>(character));
		else {
			take(static_cast<char16_t>(0xd7c0 + (character >> 10)));
			take(static_cast<char16_t>(0xdc00 + (character & 0x3ff)));
		}
	}
}

void AppendCharacter(std::string &text, char32_t character);
std::u16string ToUtf16(std::string_view text);
/// An unpaired surrogate is read as U+FFFD.
std::string FromUtf16(std::u16string_view units);

} // namespace Tavro
