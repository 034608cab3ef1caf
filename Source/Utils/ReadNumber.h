#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace Tavro {

/// Parses the whole text as a number. Empty when the text is empty, out of range, or has other characters.
template <class T> std::optional<T> ReadNumber(std::string_view text)
{
	T number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

} // namespace Tavro
