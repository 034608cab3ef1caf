/*
 * Converts between UTF-8 and UTF-16 one character at a time. AppendCharacter writes a single code
 * point as UTF-8, and FromUtf16 joins surrogate pairs before handing each character to it.
 */
#include "Utils/Utf8.h"

namespace Tavro {

void AppendCharacter(std::string &text, char32_t character)
{
	if(character < 0x80) {
		text += static_cast<char>(character);
		return;
	}
	const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
	constexpr int marks[] = {0, 0xc0, 0xe0, 0xf0};
	// The lead byte holds the length mark and the top bits: U+00E9 has one following byte, giving
	// 0xc0 | 3, and then 0x80 | 0x29.
	text += static_cast<char>(marks[following] | character >> 6 * following);
	for(int i = following - 1; i >= 0; --i)
		text += static_cast<char>(0x80 | (character >> 6 * i & 0x3f));
}

std::u16string ToUtf16(std::string_view text)
{
	std::u16string units;
	units.reserve(text.size());
	ForEachUtf16(text, [&units](char16_t unit) { units += unit; });
	return units;
}

std::string FromUtf16(std::u16string_view units)
{
	std::string text;
	text.reserve(units.size());
	for(size_t i = 0; i < units.size(); ++i) {
		char32_t character = units[i];
		if(character >= 0xd800 && character <= 0xdfff) {
			const bool isPair = character < 0xdc00 && i + 1 < units.size() && (units[i + 1] & 0xfc00) == 0xdc00;
			character = isPair ? 0x10000 + ((character & 0x3ff) << 10) + (units[++i] & 0x3ff) : U'\ufffd';
		}
		AppendCharacter(text, character);
	}
	return text;
}

} // namespace Tavro
