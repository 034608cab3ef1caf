#pragma once

#include "Utils/EnumNames.h"

#include <concepts>
#include <span>
#include <variant>

namespace Tavro {

struct Culture;

/// One argument of a format: a number, a bool, a text, an enumeration member (by its name) or anything with `ToString(spec)`. It
/// refers to the original value without copying it.
class FormatArg {
public:
	FormatArg(bool value) : _value(value) {}
	FormatArg(char) = delete; // A letter or a number? Say which.
	FormatArg(std::signed_integral auto value) : _value(int64_t{value}) {}
	FormatArg(std::unsigned_integral auto value) : _value(uint64_t{value}) {}
	FormatArg(float value) : _value(value) {}
	FormatArg(double value) : _value(value) {}
	FormatArg(const std::convertible_to<std::string_view> auto &text) : _value(std::string_view(text)) {}
	template <class E>
	requires std::is_enum_v<E> FormatArg(E value) : _value(Member{static_cast<int>(value), NamesOf<E>}) {}
	template <class T>
	requires requires(const T &object, std::string_view spec)
	{
		{
			object.ToString(spec)
			} -> std::same_as<std::string>;
	}
	FormatArg(const T &object)
	    : _value(Object{&object, [](const void *o, std::string_view spec) { return static_cast<const T *>(o)->ToString(spec); }})
	{
	}

	/// Formats the value by `spec`, the part after the colon in "{0:d2}"; empty when the spec does not apply.
	std::optional<std::string> ToText(std::string_view spec, const Culture &culture) const;

private:
	struct Member {
		int value;
		const EnumNames &(*names)();
	};
	struct Object {
		const void *object;
		std::string (*toString)(const void *, std::string_view);
	};
	std::variant<bool, int64_t, uint64_t, float, double, std::string_view, Member, Object> _value;
};

/// Fills the placeholders "{0}", "{1,8}", "{0:n0}" of a text. Formats come from translations and downloaded data, so a malformed
/// one is no exception: the result is empty.
std::optional<std::string> FillIn(std::string_view format, std::span<const FormatArg> args, const Culture &culture);

} // namespace Tavro
