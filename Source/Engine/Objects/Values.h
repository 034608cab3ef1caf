#pragma once

#include "Engine/Rendering/Shapes.h"
#include "Utils/EnumNames.h"

#include <charconv>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// Parses the values that templates give to fields. Each `ReadValue` throws on malformed text. A type of its own brings its own
/// `ReadValue`; an enumeration made with NAMED_ENUM is read by its names, any other by its numbers.
void ReadValue(std::string &value, const std::string &text);
void ReadValue(bool &value, const std::string &text);
void ReadValue(Vec2 &value, const std::string &text);
void ReadValue(Vec3 &value, const std::string &text);
/// "#rrggbb", "#rrggbbaa", or a name of the theme.
void ReadValue(Color &value, const std::string &text);

/// Looks up a colour of the theme. False for an unknown name.
extern std::function<bool(const std::string &name, Color &color)> FindColor;

/// Splits a text at blanks and commas.
std::vector<std::string> SplitWords(const std::string &text);
[[noreturn]] void Unreadable(const std::string &text, std::string_view wanted);

template <class T>
requires std::is_arithmetic_v<T>
void ReadValue(T &value, const std::string &text)
{
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
	if(error != std::errc() || end != text.data() + text.size())
		Unreadable(text, "a number");
}

template <class E>
requires std::is_enum_v<E>
void ReadValue(E &value, const std::string &text)
{
	if constexpr(requires { WordsOf(value); }) {
		std::string all;
		int i = 0;
		for(std::string_view word : WordsOf(value)) {
			if(word == text) {
				value = E(i);
				return;
			}
			all += (i++ ? ", " : "one of ") + std::string(word);
		}
		Unreadable(text, all);
	}
	else if(auto member = NamesOf<E>().Parse(text, true))
		value = E(*member);
	else
		Unreadable(text, "a name that is known here");
}

template <class T> void ReadValue(std::vector<T> &values, const std::string &text)
{
	values.clear();
	for(const std::string &word : SplitWords(text))
		ReadValue(values.emplace_back(), word);
}

} // namespace Tavro
