/*
 * Converts between the values of an enumeration and their names by scanning the text of its member
 * list from the front on each call. Both directions share ForEachMember. An unknown value becomes
 * its number as text, and an unknown name becomes 0, even if no member has that value.
 */
#include "GameLogic/Enums.h"

#include <algorithm>
#include <charconv>
#include <cctype>
#include <optional>

namespace Tavro {

namespace {

std::string_view Trim(std::string_view text)
{
	// The cast is needed because std::isspace is undefined for the negative values that a char can
	// have.
	while(!text.empty() && std::isspace(uint8_t(text.front())))
		text.remove_prefix(1);
	while(!text.empty() && std::isspace(uint8_t(text.back())))
		text.remove_suffix(1);
	return text;
}

std::optional<int32_t> Number(std::string_view text)
{
	// std::from_chars accepts a minus but no plus. The whole text must be one number in the range
	// of int32_t, so "12x" gives nothing.
	if(text.starts_with('+'))
		text.remove_prefix(1);
	int32_t value = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
	if(text.empty() || error != std::errc() || end != text.data() + text.size())
		return std::nullopt;
	return value;
}

/// Calls visit(name, value) for each "Name = 1" of the list until it answers true.
template <class F> void ForEachMember(std::string_view members, F &&visit)
{
	// Every member needs an explicit number, because the result of Number is used unchecked.
	while(!members.empty()) {
		const size_t comma = std::min(members.find(','), members.size());
		const std::string_view member = members.substr(0, comma);
		const size_t equals = member.find('=');
		if(visit(Trim(member.substr(0, equals)), *Number(Trim(member.substr(equals + 1)))))
			return;
		members.remove_prefix(std::min(comma + 1, members.size()));
	}
}

bool SameText(std::string_view a, std::string_view b)
{
	return std::equal(a.begin(), a.end(), b.begin(), b.end(),
	                  [](char x, char y) { return std::tolower(uint8_t(x)) == std::tolower(uint8_t(y)); });
}

} // namespace

std::string MemberName(std::string_view members, int32_t value)
{
	std::string result = std::to_string(value);
	ForEachMember(members, [&](std::string_view name, int32_t number) {
		if(number == value)
			result = name;
		return number == value;
	});
	return result;
}

// Names and numbers can be mixed, and letter case is ignored: with PauseTargetType,
// "pausetarget_knight, 4" gives 2 | 4 = 6.
int32_t ParseMember(std::string_view members, std::string_view text)
{
	// Several names joined by commas are the sum of their bits.
	if(const size_t comma = text.find(','); comma != std::string_view::npos)
		return ParseMember(members, text.substr(0, comma)) | ParseMember(members, text.substr(comma + 1));
	text = Trim(text);
	if(const auto number = Number(text))
		return *number;
	int32_t result = 0;
	ForEachMember(members, [&](std::string_view name, int32_t number) {
		const bool found = SameText(name, text);
		if(found)
			result = number;
		return found;
	});
	return result;
}

} // namespace Tavro
