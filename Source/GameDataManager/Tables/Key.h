#pragma once

#include "Utils/Uid.h"

namespace Tavro {

/// The key of a record or a text, with the uid by which it is found. The compiler hashes a literal, so a look-up
/// by a fixed key costs no more than one by uid.
class Key {
public:
	template <size_t N> consteval Key(const char (&literal)[N]) : Key(std::string_view(literal, N - 1)) {}
	template <std::convertible_to<std::string_view> T> constexpr Key(const T &text) : Text(text), Uid(UidOf(Text)) {}
	constexpr Key(uint64_t uid, std::string_view text) : Text(text), Uid(uid) {}

	std::string_view Text;
	uint64_t Uid;
};

} // namespace Tavro
