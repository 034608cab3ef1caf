/*
 * Sends analytics events, tracker switches and log lines to the native side, each under its own
 * method name. Analytics and Logger have separate Api families, and most calls expect nothing
 * back.
 */
#include "Analytics.h"

#include "Client/qorn/Configuration.h"
#include "Utils/PlatformLog.h"

namespace Tavro::Qorn {

void Logger::log(Text msg)
{
	// The setting governs only the local platform log; the native side gets the message either
	// way.
	if(Configuration::getUseLog())
		WritePlatformLog(LogChannel::Info, msg);
	Api.Send("log", {{"tag", ""}, {"level", "L"}, {"msg", Escaped(jsonEncoding(msg))}});
}

std::string Logger::jsonEncoding(Text text)
{
	const std::string quoted = Json(text).dump(-1, ' ', true, Json::error_handler_t::replace);
	return quoted.substr(1, quoted.size() - 2);
}

bool Analytics::sendAnalyticsLog(const Json &logData)
{
	return Value<bool>(At(Api.Send("sendAnalyticsLog", {{"logData", logData}}), "sendAnalyticsLog"));
}

void Analytics::setEnableTracker(TrackingType type, bool isEnable)
{
	Api.Send("setEnableTracker", {{"trackingType", Name(type)}, {"isEnable", isEnable}});
}

void Analytics::setEnableTracker(Text name, bool isEnable)
{
	Api.Send("setEnableTrackerWithName", {{"name", name}, {"isEnable", isEnable}});
}

void Analytics::sendEvent(Text eventName)
{
	Api.Send("sendEvent", {{"eventName", eventName}});
}

void Analytics::sendTutorialComplete()
{
	Api.Send("sendTutorialComplete");
}

uint32_t Analytics::getRemainAnalyticsLogCount()
{
	return Api.Get<uint32_t>("getRemainAnalyticsLogCount");
}

void Analytics::sendUserEntryFunnelsLogs(Text track, Text tag)
{
	Api.Send("sendUserEntryFunnelsLogs", {{"funnelTrack", track}, {"optionTag", tag}});
}

bool Logger::isActivateLogging()
{
	return Api.Send("isActivateLogging").contains("isActivateLogging");
}

void Logger::setLogFilter(LogFilter filter)
{
	Api.Send("setLogFilter", {{"logFilter", ToJson(filter)}});
}

} // namespace Tavro::Qorn
