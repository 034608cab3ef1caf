/*
 * Shortens dotted keys and reads uids from text that holds either a number or a key.
 */
#include "Rules/Chains.h"

#include "Utils/ReadNumber.h"
#include "Utils/Text.h"

namespace Tavro {

std::string_view KeyPrefix(std::string_view key)
{
	// "a.b.3" gives "a.b"; a key without a dot is returned whole.
	return key.substr(0, key.rfind('.'));
}

uint64_t ReadUid(std::string_view text)
{
	const auto uid = ReadNumber<uint64_t>(Trimmed(text));
	return uid ? *uid : UidOf(text);
}

} // namespace Tavro
