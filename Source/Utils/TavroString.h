#pragma once

#include "Utils/Format.h"

#include <array>

namespace Tavro {

struct Color;

/// Text helpers that screens, data stores and the simulation share. None of them fails on a text that came from
/// data: a broken format shows itself in the result and in the log.
class TavroString {
public:
	/// The language of the texts on screen. It decides how NumberFormat groups digits.
	static inline std::string LangCode = "en";
	/// The tint of a disabled picture.
	static const Color DimmedColor;

	/// Fills "{0}", "{1:n0}" and so on with the arguments.
	static std::string Format(std::string_view format, const auto &...args)
	{
		return FormatAll(format, std::array<FormatArg, sizeof...(args)>{FormatArg(args)...});
	}
	/// Like `Format`, but empty for a malformed format.
	static std::optional<std::string> TryFormat(std::string_view format, const auto &...args)
	{
		return TryFormatAll(format, std::array<FormatArg, sizeof...(args)>{FormatArg(args)...});
	}
	static std::string FormatAll(std::string_view format, std::span<const FormatArg> args);
	static std::optional<std::string> TryFormatAll(std::string_view format, std::span<const FormatArg> args);

	static std::string NumberFormat(std::integral auto number) { return GroupDigits(number); }
	/// 1,000,000 and more in thousands ("1,000k"), 1,000,000,000 and more in millions.
	static std::string ConvertBigNumber(int64_t number);
	/// 10,000 and more in thousands ("10k"), 10,000,000 and more in millions.
	static std::string ConvertNotBigNumber(int64_t number);
	static std::string ConvertBigSize(int64_t bytes);
	static std::string ToRoman(int number);
	/// The word that keys and pictures use for a class: 1 "warrior" to 4 "druid".
	static std::string_view GetClassKeyword(uint32_t type);
	static std::string ByteArrayToString(std::string_view body);
	/// A shared, cleared string buffer: finish with it before the next call.
	static std::string &StaticBuilder();

	/// "ST_MaxHP" is "StMaxHp": how data spells a member, turned into how the code names it.
	static std::string PascalCase(std::string_view text);
	static std::string CamelCase(std::string_view text);
	static std::string ToTitleUpper(std::string text);
	static std::string ToTitleLower(std::string text);
	static std::string ToLeadingCapital(std::string text);
	/// Strips every Unicode white space, since it also trims translations.
	static std::string Trim(std::string_view text);
	static std::string ReplaceNewLine(std::string_view text, std::string_view replacement);
	static std::string GetSurroundedSubstring(std::string_view input, std::string_view begin, std::string_view end);
	static std::string Truncate(std::string_view text, int cutOff);
	static std::string Shorten(std::string_view text, std::string_view end);

	static std::string GetFilename(std::string path);
	static std::string PathOnly(std::string path);
	static std::string RemoveLastPath(std::string path);
	static std::string GetParentFolder(std::string path);
	static std::string ConvertToAssetPath(std::string path);
	static std::string ConvertToAbsolutePath(std::string_view path);

private:
	static std::string GroupDigits(FormatArg number);
};

} // namespace Tavro
