/*
 * Fills placeholders with values written by a culture's signs. FillIn splits the format and hands
 * each spec to FormatArg::ToText, which sends numbers on to NumberToText. There a number becomes a
 * string of decimal digits, so rounding, grouping and percentages work on text rather than on
 * binary fractions. Standard specs and patterns both end in Write, which needs only an Outline. A
 * failure anywhere travels up as an empty optional and makes the whole text empty.
 */
#include "Utils/Format.h"

#include "Utils/Culture.h"
#include "Utils/Text.h"
#include "Utils/Utf8.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Tavro {

namespace {

/// A number as it is written: its digits, and how many of them stand before the decimal sign.
struct Digits {
	std::string digits;
	// May be zero or negative: 12.5 is "125" with 2, and 0.05 is "5" with -1.
	int whole = 0;
	bool isNegative = false;

	/// Rounds half away from zero.
	void Round(int places)
	{
		// The number of digits that stay. Below zero, even the first digit is too small to round
		// up, and nothing remains.
		const int kept = whole + places;
		if(kept >= static_cast<int>(digits.size()))
			return;
		const bool isUp = kept >= 0 && digits[kept] >= '5';
		digits.resize(std::max(kept, 0));
		if(!isUp)
			return;
		// Nines that round up become zeros, which At supplies, so they are cut off. If all are
		// nines, the number grows by a place: 9.99 to one place keeps "99", which becomes "1" with
		// whole 2, or 10.0.
		auto last = digits.find_last_not_of('9');
		if(last == digits.npos) {
			digits.assign(1, '1');
			++whole;
		}
		else {
			++digits[last];
			digits.resize(last + 1);
		}
	}
	// Positions outside the digits read as zeros, which pads a number on both sides.
	char At(int i) const { return i >= 0 && i < static_cast<int>(digits.size()) ? digits[i] : '0'; }
};

Digits DigitsOf(std::integral auto value)
{
	const bool isNegative = value < 0;
	// Negating as unsigned also works for the lowest int64_t, whose positive counterpart doesn't
	// fit the signed type.
	Digits result{std::to_string(isNegative ? -static_cast<uint64_t>(value) : static_cast<uint64_t>(value)), 0, isNegative};
	result.whole = static_cast<int>(result.digits.size());
	return result;
}

/// The shortest digits that round-trip, so that 0.1f is 0.1. A double has at most 15 significant digits.
Digits DigitsOf(std::floating_point auto value)
{
	char buffer[40];
	const std::string_view text(buffer, std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific).ptr);
	const auto exponent = text.find('e');
	Digits result;
	std::copy_if(text.begin(), text.begin() + exponent, std::back_inserter(result.digits), IsDigit);
	// Skips a plus sign, which from_chars would reject.
	std::from_chars(text.data() + exponent + 1 + (text[exponent + 1] == '+'), text.data() + text.size(), result.whole);
	// Scientific notation has one digit before the point: 1.25e+02 has exponent 2 but three whole
	// digits.
	++result.whole;
	result.isNegative = text.front() == '-';
	// Leaves 15 digits in all, wherever the decimal sign stands: 0.1 + 0.2 has 17 digits and
	// becomes 0.3.
	result.Round(15 - result.whole);
	return result;
}

/// The outline of a number: "00.0#" has at least two digits before the sign and one or two behind it.
struct Outline {
	int whole = 1, leastPlaces = 0, mostPlaces = 0;
	bool isGrouped = false;
};

std::string Write(Digits number, const Outline &outline, const Culture &culture)
{
	// Must come before the test for zero, so that -0.001 with two places gives 0.00 without a
	// sign.
	number.Round(outline.mostPlaces);
	// Zero has no sign and no digits.
	if(number.digits.find_first_not_of('0') == std::string::npos)
		number = {};
	std::string text;
	if(number.isNegative)
		text += '-';
	const int whole = std::max(number.whole, outline.whole);
	for(int left = whole; left > 0; --left) {
		text += number.At(number.whole - left);
		// `left` still counts the digit just written: with seven digits, the group sign follows at
		// 7 and at 4, as in 1,234,567.
		if(outline.isGrouped && left > 1 && left % 3 == 1)
			text += culture.Group;
	}
	// Counts the places up to the last digit that isn't zero. It is negative for 100, whose zeros
	// stand before the sign, and the clamp lifts it.
	const int used = static_cast<int>(number.digits.find_last_not_of('0') + 1) - number.whole;
	const int places = std::clamp(used, outline.leastPlaces, outline.mostPlaces);
	if(places > 0)
		text += culture.Decimal;
	for(int i = 0; i < places; ++i)
		text += number.At(number.whole + i);
	return text;
}

/// A pattern may have parts for positive numbers, negative ones and zero: "0 min;-0 min;just now". An empty part is the first.
std::string_view TakePart(Digits &number, std::string_view pattern)
{
	const auto first = pattern.substr(0, pattern.find(';'));
	if(first.size() == pattern.size())
		return pattern;
	const auto rest = pattern.substr(first.size() + 1);
	const auto second = rest.substr(0, rest.find(';'));
	// Judged before rounding: 0.4 is not zero here, and "0 min;-0 min;just now" writes it as "0
	// min".
	const bool isZero = number.digits.find_first_not_of('0') == std::string::npos;
	const auto part = isZero ? rest.substr(std::min(second.size() + 1, rest.size())) : number.isNegative ? second : first;
	if(part.empty())
		return first;
	// The chosen part brings its own sign: -3 with "-0 min" would otherwise get two. A return to
	// the first part above keeps the number's sign.
	number.isNegative = false;
	return part;
}

/// Patterns such as "00", "#,##0.0#" and "0.0%"; all that is no digit place is copied around the number.
std::string WritePattern(Digits number, std::string_view pattern, const Culture &culture)
{
	pattern = TakePart(number, pattern);
	constexpr std::string_view places = "0#.,";
	const auto first = std::min(pattern.find_first_of(places), pattern.size());
	const auto last = std::min(pattern.find_first_not_of(places, first), pattern.size());
	const auto core = pattern.substr(first, last - first);
	// A part without digit places, such as "just now", is the whole result.
	if(core.find_first_of("0#") == core.npos)
		return std::string(pattern);

	const auto point = std::min(core.find('.'), core.size());
	const auto before = core.substr(0, point), behind = core.substr(point);
	Outline outline;
	// For "#,##0.0#" this gives one whole digit at least, one to two places, and grouping. A #
	// before the point asks for no digit.
	outline.whole = static_cast<int>(std::count(before.begin(), before.end(), '0'));
	outline.leastPlaces = static_cast<int>(std::count(behind.begin(), behind.end(), '0'));
	outline.mostPlaces = outline.leastPlaces + static_cast<int>(std::count(behind.begin(), behind.end(), '#'));
	outline.isGrouped = before.find(',') != before.npos;
	// Moving the decimal sign multiplies by 100 without a rounding error: 0.256 becomes 25.6. The
	// percent sign itself is copied with the surrounding text.
	if(pattern.find('%') != pattern.npos)
		number.whole += 2;
	return std::string(pattern.substr(0, first)) + Write(std::move(number), outline, culture) + std::string(pattern.substr(last));
}

std::optional<std::string> NumberToText(const auto value, std::string_view spec, const Culture &culture)
{
	constexpr bool isReal = std::is_floating_point_v<decltype(value + 0)>;
	if constexpr(isReal) {
		// Infinity minus itself is not a number, so the second test finds both infinities. Neither
		// they nor NaN have digits to write.
		if(value != value || value - value != 0)
			return value != value ? "NaN" : value < 0 ? "-\u221e" : "\u221e";
	}
	if(spec.empty()) {
		if constexpr(isReal) {
			// Outside this range, use an exponent.
			if(value != 0 && (std::abs(value) >= 1e15 || std::abs(value) < 1e-5)) {
				char buffer[40];
				std::string text(buffer, std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific).ptr);
				text[text.find('e')] = 'E';
				return text;
			}
		}
		// From 0.00001 up, 15 digits need at most 19 places, so nothing more is cut off here.
		return Write(DigitsOf(value), {1, 0, 20, false}, culture);
	}

	// Stays -1 when the letter stands alone, as in "n".
	int count = -1;
	const auto number = spec.substr(1);
	const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), count);
	// "n2" is a letter with a count, while "0.0" has a rest that is no number. "00" passes this
	// test but is a pattern too, as it doesn't begin with a letter.
	const bool isPattern = !number.empty() && (error != std::errc() || end != number.data() + number.size());
	const char kind = ToLower(spec.front());
	if(isPattern || kind < 'a' || kind > 'z')
		return WritePattern(DigitsOf(value), spec, culture);
	if(count > 99)
		return std::nullopt;
	auto digits = DigitsOf(value);
	const int places = count < 0 ? 2 : count;
	switch(kind) {
	case 'n':
		return Write(std::move(digits), {1, places, places, true}, culture);
	case 'f':
		return Write(std::move(digits), {1, places, places, false}, culture);
	case 'p':
		digits.whole += 2;
		return Write(std::move(digits), {1, places, places, true}, culture).append(culture.Percent);
	case 'g':
		return NumberToText(value, {}, culture);
	default:
		break;
	}
	// These two apply to whole numbers only; a real number falls through to the empty result.
	if constexpr(!isReal) {
		if(kind == 'd')
			return Write(std::move(digits), {std::max(count, 1), 0, 0, false}, culture);
		if(kind == 'x') {
			char buffer[20];
			// A negative number shows its 64-bit two's complement: -1 gives sixteen times f.
			std::string text(buffer, std::to_chars(buffer, std::end(buffer), static_cast<uint64_t>(value), 16).ptr);
			if(spec.front() == 'X')
				std::transform(text.begin(), text.end(), text.begin(), ToUpper);
			return std::string(std::max(count - static_cast<int>(text.size()), 0), '0') + text;
		}
	}
	return std::nullopt;
}

/// Reads a small whole number off the text's front.
std::optional<int> TakeNumber(std::string_view &rest)
{
	int number = 0;
	const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
	// The limit serves both index and width, so a format can't ask for more than 1000 blanks. On
	// failure the text stays as it was.
	if(error != std::errc() || std::abs(number) > 1000)
		return std::nullopt;
	rest.remove_prefix(end - rest.data());
	return number;
}

std::string_view SkipBlanks(std::string_view text)
{
	return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

} // namespace

std::optional<std::string> FormatArg::ToText(std::string_view spec, const Culture &culture) const
{
	// Bools and texts ignore the spec. An enumeration member gives its name, but a spec such as
	// "d" writes its number.
	return std::visit(
	    [&]<class T>(const T &value) -> std::optional<std::string> {
		    if constexpr(std::is_same_v<T, bool>)
			    return value ? "True" : "False";
		    else if constexpr(std::is_same_v<T, std::string_view>)
			    return std::string(value);
		    else if constexpr(std::is_same_v<T, Member>)
			    return spec.empty() || ToLower(spec.front()) == 'g' ? value.names().NameOf(value.value)
			                                                        : NumberToText(int64_t{value.value}, spec, culture);
		    else if constexpr(std::is_same_v<T, Object>)
			    return value.toString(value.object, spec);
		    else
			    return NumberToText(value, spec, culture);
	    },
	    _value);
}

std::optional<std::string> FillIn(std::string_view format, std::span<const FormatArg> args, const Culture &culture)
{
	std::string text;
	text.reserve(format.size() + 16 * args.size());
	for(;;) {
		const auto brace = std::min(format.find_first_of("{}"), format.size());
		text += format.substr(0, brace);
		format.remove_prefix(brace);
		if(format.empty())
			return text;
		// A doubled brace stands for a single one, and must be tested before a placeholder is
		// looked for.
		if(format.size() > 1 && format[1] == format[0]) {
			text += format[0];
			format.remove_prefix(2);
			continue;
		}
		// The first closing brace ends the placeholder, so a spec can't contain one.
		const auto end = format.find('}');
		if(format[0] == '}' || end == format.npos)
			return std::nullopt;

		auto place = format.substr(1, end - 1);
		format.remove_prefix(end + 1);
		const auto index = TakeNumber(place);
		if(!index || *index < 0 || static_cast<size_t>(*index) >= args.size())
			return std::nullopt;
		place = SkipBlanks(place);
		// Zero means no padding. A comma without a readable number empties this, which fails the
		// format below.
		std::optional<int> width = 0;
		if(place.starts_with(',')) {
			place = SkipBlanks(place.substr(1));
			width = TakeNumber(place);
			place = SkipBlanks(place);
		}
		if(!width || (!place.empty() && place.front() != ':'))
			return std::nullopt;
		// Drops the colon, if there is one.
		const auto value = args[*index].ToText(place.substr(!place.empty()), culture);
		if(!value)
			return std::nullopt;
		// The width counts UTF-16 units, not bytes: a character beyond U+FFFF counts as two.
		int length = 0;
		ForEachUtf16(*value, [&length](char16_t) { ++length; });
		const std::string padding(std::max(std::abs(*width) - length, 0), ' ');
		// A positive width aligns to the right: "{0,5}" puts three blanks before 42. A negative
		// one puts them behind.
		text += *width > 0 ? padding + *value : *value + padding;
	}
}

} // namespace Tavro
