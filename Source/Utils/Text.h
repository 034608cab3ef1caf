#pragma once

#include <string_view>

namespace Tavro {

// Case-insensitive helpers for ASCII only: names and keys in data are ASCII, and the locale must not affect them.

constexpr bool IsUpper(char c)
{
	return c >= 'A' && c <= 'Z';
}
constexpr bool IsDigit(char c)
{
	return c >= '0' && c <= '9';
}
constexpr char ToLower(char c)
{
	return IsUpper(c) ? static_cast<char>(c + 32) : c;
}
constexpr char ToUpper(char c)
{
	return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
}

/// Without the white space at both ends.
constexpr std::string_view Trimmed(std::string_view text)
{
	constexpr std::string_view blanks = " \t\r\n\v\f";
	const auto first = text.find_first_not_of(blanks);
	return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

} // namespace Tavro
