#pragma once

#include <string_view>

namespace Tavro {

enum class LogChannel { Info, Warning, Error };

/// Writes one line on the device's own log. Works from any thread and before anything else is set up.
void WritePlatformLog(LogChannel channel, std::string_view line);

} // namespace Tavro
