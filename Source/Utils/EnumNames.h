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

/// Declares an enumeration whose members texts and logs may call by name. Each has its number:
///   NAMED_ENUM(UnitStateEvent, None = 0, OnEnter = 1, OnExit = 2)
#define NAMED_ENUM(Name, ...)                                                                                                    \
	enum class Name : int32_t { __VA_ARGS__ };                                                                                   \
	constexpr std::string_view MembersOf(Name)                                                                                   \
	{                                                                                                                            \
		return #__VA_ARGS__;                                                                                                     \
	}

/// The names of an enumeration's members, as the game's data spell them: "CtWarrior" for the schema's CT_Warrior.
/// NamesOf<E>() returns those of E.
class EnumNames {
public:
	explicit EnumNames(const google::protobuf::EnumDescriptor &schema);
	/// Takes a list such as "None = 0, OnEnter = 1".
	explicit EnumNames(std::string_view members);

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

template <class E> const EnumNames &NamesOf()
{
	static const EnumNames names = [] {
		if constexpr(SchemaEnum<E>)
			return EnumNames(*google::protobuf::GetEnumDescriptor<E>());
		else if constexpr(requires { MembersOf(E()); })
			return EnumNames(MembersOf(E()));
		else
			return EnumNames(std::string_view());
	}();
	return names;
}

} // namespace Tavro
