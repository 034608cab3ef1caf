#include "Rules/Chains.h"

#include "Utils/Text.h"

#include <charconv>

namespace Tavro {

std::string_view KeyPrefix(std::string_view key)
{
	return key.substr(0, key.rfind('.'));
}

uint64_t ReadUid(std::string_view text)
{
	const std::string_view number = Trimmed(text);
	uint64_t uid = 0;
	const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), uid);
	return error == std::errc() && end == number.data() + number.size() ? uid : UidOf(text);
}

} // namespace Tavro
