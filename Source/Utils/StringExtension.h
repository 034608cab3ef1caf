#pragma once

#include <string>
#include <string_view>

namespace Tavro::StringExtension {

/// "ErServerError" is "er_server_error": how a member's name becomes part of a text key.
std::string ToSnakeCase(std::string_view text);

} // namespace Tavro::StringExtension
