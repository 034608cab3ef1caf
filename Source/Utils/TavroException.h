#pragma once

#include "Utils/TavroString.h"

#include <stdexcept>

namespace Tavro {

/// The exception for a violated invariant: TavroException("No proxy for room {0}.", id).
class TavroException : public std::runtime_error {
public:
	explicit TavroException(std::string_view format, const auto &...args)
	    : std::runtime_error(TavroString::TryFormat(format, args...).value_or(std::string(format)))
	{
	}
};

} // namespace Tavro
