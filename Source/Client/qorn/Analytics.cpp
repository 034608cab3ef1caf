#include "Analytics.h"

#include "Client/qorn/Configuration.h"
#include "Utils/PlatformLog.h"

namespace Tavro::Qorn {

void Logger::log(Text msg)
{
	if(Configuration::getUseLog())
		WritePlatformLog(LogChannel::Info, msg);
	Api.Send("log", {{"tag", ""}, {"level", "L"}, {"msg", Escaped(jsonEncoding(msg))}});
}

std::string Logger::jsonEncoding(Text text)
{
	const std::string quoted = Json(text).dump(-1, ' ', true, Json::error_handler_t::replace);
	return quoted.substr(1, quoted.size() - 2);
}

} // namespace Tavro::Qorn
