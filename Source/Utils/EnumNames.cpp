/*
 * Translates between the numbers of an enumeration and the names that the data use. Both
 * constructors fill one list of pairs in the order of declaration, from a protobuf schema or from
 * the text of a NAMED_ENUM. Parse and NameOf search that list from the front, so the first match
 * wins.
 */
#include "Utils/EnumNames.h"

#include "Utils/Text.h"

#include <google/protobuf/descriptor.h>

#include <algorithm>
#include <charconv>

namespace Tavro {

namespace {

bool IsSame(char a, char b)
{
	return ToLower(a) == ToLower(b);
}

std::optional<int> ReadNumber(std::string_view text)
{
	text = Trimmed(text);
	// from_chars accepts a minus sign but no plus sign.
	text.remove_prefix(text.starts_with('+'));
	int number = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// Converts a member's name in the schema to the spelling in the game's data. The whole name of the enumeration is dropped from
/// the front: ResetType_Daily becomes "Daily". Underscores go, and each word keeps one capital: ST_MaxHP becomes "StMaxHp".
std::string DataName(std::string_view enumeration, std::string_view member)
{
	// Compares without regard to case and underscores: for ResetType, RESET_TYPE_DAILY matches up
	// to the second underscore and leaves DAILY. A partial match drops nothing.
	size_t matched = 0, prefix = 0;
	for(; prefix < member.size() && matched < enumeration.size(); ++prefix) {
		if(member[prefix] == '_')
			continue;
		if(!IsSame(member[prefix], enumeration[matched]))
			break;
		++matched;
	}
	if(matched == enumeration.size())
		member.remove_prefix(std::min(member.find_first_not_of('_', prefix), member.size()));

	std::string name;
	char previous = '_';
	for(const char c : member) {
		if(c != '_')
			name += previous == '_' || IsDigit(previous) ? ToUpper(c) : IsUpper(previous) ? ToLower(c) : c;
		// Remembers the letter as the schema has it, not as written. In HPX the X thus still
		// follows a capital and becomes small: Hpx.
		previous = c;
	}
	return name;
}

} // namespace

EnumNames::EnumNames(const google::protobuf::EnumDescriptor &schema)
{
	for(int i = 0; i < schema.value_count(); ++i)
		_members.emplace_back(DataName(schema.name(), schema.value(i)->name()), schema.value(i)->number());
}

EnumNames::EnumNames(std::string_view members)
{
	while(!members.empty()) {
		const auto length = std::min(members.find(','), members.size());
		const auto member = members.substr(0, length);
		const auto equals = member.find('=');
		// Each member needs a plain decimal number behind its equals sign, since the result is
		// used without a test.
		_members.emplace_back(Trimmed(member.substr(0, equals)), *ReadNumber(member.substr(equals + 1)));
		members.remove_prefix(std::min(length + 1, members.size()));
	}
}

std::optional<int> EnumNames::Parse(std::string_view text, bool ignoreCase) const
{
	// Joined names combine as bits: values 1 and 4 give 5. One unreadable part fails the whole
	// text.
	if(const auto comma = text.find(','); comma != text.npos) {
		const auto first = Parse(text.substr(0, comma), ignoreCase), others = Parse(text.substr(comma + 1), ignoreCase);
		return first && others ? std::optional(*first | *others) : std::nullopt;
	}
	// A number is accepted even when no member has it.
	if(const auto number = ReadNumber(text))
		return number;
	text = Trimmed(text);
	for(const auto &[name, value] : _members) {
		// With both ends given, std::equal also compares the lengths, so a mere beginning of a
		// name doesn't match.
		if(ignoreCase ? std::equal(name.begin(), name.end(), text.begin(), text.end(), IsSame) : name == text)
			return value;
	}
	return std::nullopt;
}

std::string EnumNames::NameOf(int value) const
{
	const auto member = std::find_if(_members.begin(), _members.end(), [value](const auto &one) { return one.second == value; });
	return member == _members.end() ? std::to_string(value) : member->first;
}

} // namespace Tavro
