#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tavro {

/// Messages travel as Base64 text, and that text as the value of a web form.
std::string ToWebText(std::string_view bytes);
/// Empty for a text that is not Base64.
std::optional<std::string> FromWebText(std::string_view text);
/// Percent-encodes every character but letters, digits, '-', '_', '.' and '~'.
std::string ToFormValue(std::string_view text);

} // namespace Tavro
