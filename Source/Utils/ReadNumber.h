#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace Tavro {

/// The number that the whole text is. None when it is empty, too large for its type, or anything else stands in it.
template <class T> std::optional<T> ReadNumber(std::string_view text)
{
	T number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

} // namespace Tavro
