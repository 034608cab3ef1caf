#include "Utils/PlatformLog.h"

#include "Utils/LogRecorder.h"

#include <cstdio>
#include <string>

namespace Tavro {

void WritePlatformLog(LogChannel channel, std::string_view line)
{
	static constexpr std::string_view names[] = {"info: ", "warning: ", "error: "};
	// One call, so that lines of two threads don't mix.
	const auto text = std::string(names[static_cast<int>(channel)]).append(line) += '\n';
	std::fwrite(text.data(), 1, text.size(), stderr);
	LogRecorder::Record(channel, line);
}

} // namespace Tavro
