#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace google::protobuf {
class EnumDescriptor;
template <class T> struct is_proto_enum;
template <class E> const EnumDescriptor *GetEnumDescriptor();
} // namespace google::protobuf

namespace Tavro {

/// The names that texts and logs use for an enumeration's members. An enumeration of the schema has those of
/// the shared data ("CtWarrior" for CT_Warrior); one of our own has those it is written with, as far as their
/// values are 0 to 255 or a single bit. NamesOf<E>() finds either.
class EnumNames {
public:
	explicit EnumNames(const google::protobuf::EnumDescriptor &schema);
	/// Takes the compiler's own spelling of a list of values: "... V = {Tavro::Color::Red, (Tavro::Color)1}]".
	explicit EnumNames(std::string_view spelling);

	/// Reads a name, a decimal number or several names joined by commas; blanks around them don't matter.
	std::optional<int> Parse(std::string_view text, bool ignoreCase) const;
	/// The member's name, or the number when no member has it.
	std::string NameOf(int value) const;

private:
	std::vector<std::pair<std::string, int>> _members;
};

template <class E>
concept SchemaEnum = requires
{
	requires google::protobuf::is_proto_enum<E>::value;
};

template <class E, E... V> constexpr std::string_view SpellValues()
{
	return __PRETTY_FUNCTION__;
}

template <class E> const EnumNames &NamesOf()
{
	if constexpr(SchemaEnum<E>) {
		static const EnumNames names(*google::protobuf::GetEnumDescriptor<E>());
		return names;
	}
	else {
		static const EnumNames names(
		    []<int... I, int... Bit>(std::integer_sequence<int, I...>, std::integer_sequence<int, Bit...>) {
			    return SpellValues<E, static_cast<E>(I)..., static_cast<E>(1 << (8 + Bit))...>();
		    }(std::make_integer_sequence<int, 256>(), std::make_integer_sequence<int, 23>()));
		return names;
	}
}

} // namespace Tavro
