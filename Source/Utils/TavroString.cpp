/*
 * Formats numbers and texts for display, converts names between spellings, and trims, shortens and
 * splits texts and paths. Formatting goes through TryFormatAll, which takes its culture from
 * LangCode; FormatAll adds a visible fallback. Shortening counts in UTF-16 units and converts back
 * to UTF-8 at the end. The path functions work on their own copy, in which LastSlash first unifies
 * the separators.
 */
#include "Utils/TavroString.h"

#include "Utils/Color.h"
#include "Utils/Culture.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLog.h"
#include "Utils/Text.h"
#include "Utils/Utf8.h"

#include <algorithm>
#include <clocale>
#include <cwctype>

namespace Tavro {

namespace {

// Copies the stretch before each match, then the replacement, and goes on behind the match, so
// replaced text is not searched again. `from` must not be empty: the search would find it at 0
// forever.
std::string Replace(std::string_view text, std::string_view from, std::string_view to)
{
	std::string result;
	for(size_t found; (found = text.find(from)) != text.npos; text.remove_prefix(found + from.size()))
		result.append(text.substr(0, found)).append(to);
	return result.append(text);
}

/// Where the last "/" stands, once every separator is one.
size_t LastSlash(std::string &path)
{
	std::replace(path.begin(), path.end(), '\\', '/');
	return path.rfind('/');
}

/// Joins the words of a name: underscores go, and of a run of capitals only those stay that begin a word.
std::string JoinWords(std::string_view text, char (*first)(char))
{
	std::string name(text);
	if(name.size() < 2)
		return name;
	std::erase(name, '_');
	if(name.empty())
		return "Null";
	// "STMaxHP" has the run "STM" before "a": M begins the next word, so only T is lowered. "HP"
	// ends the text, so its P is lowered too, giving "StMaxHp".
	for(size_t begin = 0; begin < name.size();) {
		size_t end = begin;
		while(end < name.size() && IsUpper(name[end]))
			++end;
		// The last capital of a run begins the next word, unless the text ends there.
		const size_t last = end < name.size() && end > begin ? end - 1 : end;
		for(size_t i = begin + 1; i < last; ++i)
			name[i] = ToLower(name[i]);
		begin = end + 1;
	}
	name.front() = first(name.front());
	return name;
}

/// Changes the case of the first letter, of whichever alphabet, by rules that no setting of the device affects.
std::string WithFirst(std::string text, wint_t (*change)(wint_t, locale_t))
{
	static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
	// Falls back to the plain C rules where the device has no "C.UTF-8" locale.
	static const locale_t rules = unicode ? unicode : newlocale(LC_CTYPE_MASK, "C", nullptr);
	if(text.empty())
		return text;
	std::string_view rest = text;
	const char32_t first = NextCharacter(rest), changed = change(first, rules);
	if(changed == first)
		return text;
	std::string result;
	AppendCharacter(result, changed);
	return result.append(rest);
}

bool IsWhiteSpace(char32_t character)
{
	constexpr std::u32string_view others = U" \t\n\v\f\r\x85\u00a0\u1680\u2028\u2029\u202f\u205f\u3000";
	return (character >= 0x2000 && character <= 0x200a) || others.find(character) != others.npos;
}

/// An amount cut down to thousands or millions, from `kilo` and `mega` on.
std::string Abbreviate(int64_t number, int64_t kilo, int64_t mega, std::string_view thousands, std::string_view millions,
                       std::string_view ones)
{
	if(number >= mega)
		return TavroString::NumberFormat(number / 1000000).append(millions);
	if(number >= kilo)
		return TavroString::NumberFormat(number / 1000).append(thousands);
	return TavroString::NumberFormat(number).append(ones);
}

} // namespace

const Color TavroString::DimmedColor{255, 255, 255, 128};

std::string TavroString::FormatAll(std::string_view format, std::span<const FormatArg> args)
{
	if(auto text = TryFormatAll(format, args))
		return *std::move(text);
	// A view without data counts as a null format, unlike an empty text. The fallback names the
	// number of arguments and the format, and is both logged and returned.
	const auto shown = format.data() ? format : "null";
	const auto text = std::to_string(args.size()).append(" args / '").append(shown).append("'");
	WritePlatformLog(LogChannel::Info, "Can't fill in a text: " + text);
	return text;
}

/// French and German texts bring their numbers with them; the others have those of the device.
static const Culture &TextCulture()
{
	// Read on each call, so a change of LangCode applies from the next text on.
	const std::string &language = TavroString::LangCode;
	return language == "fr" || language == "de" ? Culture::Of(language) : Culture::Current();
}

std::optional<std::string> TavroString::TryFormatAll(std::string_view format, std::span<const FormatArg> args)
{
	return format.data() ? FillIn(format, args, TextCulture()) : std::nullopt;
}

std::string TavroString::GroupDigits(FormatArg number)
{
	return *number.ToText("n0", TextCulture());
}

std::string TavroString::ConvertBigNumber(int64_t number)
{
	return Abbreviate(number, 1000000, 1000000000, "k", "m", "");
}

std::string TavroString::ConvertNotBigNumber(int64_t number)
{
	return Abbreviate(number, 10000, 10000000, "k", "m", "");
}

std::string TavroString::ConvertBigSize(int64_t bytes)
{
	return Abbreviate(bytes, 10000, 10000000, "KB", "MB", " Bytes");
}

std::string TavroString::ToRoman(int number)
{
	if(number < 0 || number > 3999) {
		TavroLog::LogError("Cannot convert {0} to Roman Numeral [Range : 0~3999]", number);
		return std::to_string(number);
	}
	static constexpr std::pair<int, std::string_view> letters[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
	                                                               {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
	                                                               {5, "V"},    {4, "IV"},   {1, "I"}};
	std::string text;
	// Takes the largest value that still fits. As the pairs such as CM stand in the table in
	// descending order, 1994 gives M, CM, XC, IV. Zero gives an empty text.
	for(const auto &[value, letter] : letters) {
		for(; number >= value; number -= value)
			text += letter;
	}
	return text;
}

std::string_view TavroString::GetClassKeyword(uint32_t type)
{
	static constexpr std::string_view keywords[] = {"", "warrior", "rogue", "mage", "druid"};
	// Type 0 and types beyond the table give an empty keyword.
	return type < std::size(keywords) ? keywords[type] : "";
}

std::string TavroString::ByteArrayToString(std::string_view body)
{
	std::string text;
	text.reserve(2 * body.size());
	for(const unsigned char byte : body) {
		text += "0123456789abcdef"[byte >> 4];
		text += "0123456789abcdef"[byte & 15];
	}
	return text;
}

std::string &TavroString::StaticBuilder()
{
	static std::string builder;
	// Empties the one string that all callers share, including what an earlier caller still refers
	// to.
	builder = std::string();
	return builder;
}

std::string TavroString::PascalCase(std::string_view text)
{
	return JoinWords(text, ToUpper);
}

std::string TavroString::CamelCase(std::string_view text)
{
	return JoinWords(text, ToLower);
}

std::string TavroString::ToTitleUpper(std::string text)
{
	return WithFirst(std::move(text), towupper_l);
}

std::string TavroString::ToTitleLower(std::string text)
{
	return WithFirst(std::move(text), towlower_l);
}

std::string TavroString::ToLeadingCapital(std::string text)
{
	// A text of fewer than two UTF-16 units stays as it is, so "a" is not capitalized here, though
	// ToTitleUpper would do so.
	return ToUtf16(text).size() < 2 ? text : WithFirst(std::move(text), towupper_l);
}

std::string TavroString::Trim(std::string_view text)
{
	size_t begin = 0, end = 0;
	// `end` follows the last character that is not white space, and `begin` moves only until the
	// first such character. For " a b " they stop at 4 and 1, which keeps the inner space.
	for(std::string_view rest = text; !rest.empty();) {
		const bool isSpace = IsWhiteSpace(NextCharacter(rest));
		const size_t next = text.size() - rest.size();
		if(!isSpace)
			end = next;
		else if(end == 0)
			begin = next;
	}
	return end == 0 ? std::string() : std::string(text.substr(begin, end - begin));
}

std::string TavroString::ReplaceNewLine(std::string_view text, std::string_view replacement)
{
	return Replace(text, "\n", replacement);
}

std::string TavroString::GetSurroundedSubstring(std::string_view input, std::string_view begin, std::string_view end)
{
	// Both marks are sought from the start of the text: "(a)" gives "a", but ")(a)" throws because
	// its first closing mark precedes the opening one.
	const auto opening = input.find(begin), closing = input.find(end);
	if(opening == input.npos || closing == input.npos || closing < opening + begin.size())
		throw std::invalid_argument("GetSurroundedSubstring: the text is not surrounded");
	return std::string(input.substr(opening + begin.size(), closing - opening - begin.size()));
}

std::string TavroString::Truncate(std::string_view text, int cutOff)
{
	// Characters are counted, not bytes: none may be cut in two.
	const auto units = ToUtf16(text);
	if(static_cast<int>(units.size()) < cutOff)
		return std::string(text);
	if(cutOff < 6)
		throw std::invalid_argument("Truncate: too short for its dots");
	// Shorten replaces the end instead of adding to it, so the result is shorter than cutOff: with
	// 10, "abcdefghijkl" is cut to "abcdefg" and becomes "abcd...". A text of exactly cutOff units
	// is cut as well.
	return Shorten(FromUtf16(std::u16string_view(units).substr(0, cutOff - 3)), "...");
}

std::string TavroString::Shorten(std::string_view text, std::string_view end)
{
	if(text.empty())
		return {};
	const auto units = ToUtf16(text);
	const auto length = ToUtf16(end).size();
	// A tag such as "[3]" at the end goes as a whole.
	auto kept = units.rfind(u'[');
	// Only a bracket within the last 12 units counts as a tag. "Sword[3]" becomes "Sword...",
	// while without a tag the new end overwrites as many units as it has.
	if(kept == units.npos || units.size() - kept >= 13) {
		if(units.size() < length)
			throw std::invalid_argument("Shorten: the text is shorter than its new end");
		kept = units.size() - length;
	}
	return FromUtf16(std::u16string_view(units).substr(0, kept)).append(end);
}

std::string TavroString::GetFilename(std::string path)
{
	// Without a slash, npos + 1 is 0 and the whole path is the name.
	return path.substr(LastSlash(path) + 1);
}

std::string TavroString::PathOnly(std::string path)
{
	const auto slash = LastSlash(path);
	// A path whose only slash comes first, such as "/a", is returned whole; RemoveLastPath makes
	// it empty.
	return slash == path.npos || slash == 0 ? path : path.substr(0, slash);
}

std::string TavroString::RemoveLastPath(std::string path)
{
	const auto slash = LastSlash(path);
	return path.substr(0, slash);
}

std::string TavroString::GetParentFolder(std::string path)
{
	const auto slash = LastSlash(path);
	// Keeps the slash at the end: "a/b/c" gives "a/b/".
	return slash == path.npos ? path : path.substr(0, slash + 1);
}

std::string TavroString::ConvertToAssetPath(std::string path)
{
	// Called only to unify the separators; the position is not needed.
	LastSlash(path);
	const auto assets = path.find("Assets");
	return assets == path.npos ? path : path.substr(assets);
}

std::string TavroString::ConvertToAbsolutePath(std::string_view path)
{
	// Separators are unified before the folder is inserted, so DataFolder keeps its own spelling.
	// Each "Assets" in the path is replaced, not just the first.
	return Replace(Replace(path, "\\", "/"), "Assets", TavroFile::DataFolder);
}

} // namespace Tavro
