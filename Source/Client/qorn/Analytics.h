#pragma once

#include "Client/qorn/QornPlugin.h"

// What the publisher counts, and the platform's own log.

namespace Tavro::Qorn {

NAMED_ENUM(TrackingType, ADJUST = 0, SINGULAR = 1, APPSFLYER = 2)
NAMED_ENUM(LogType, Verbose = 0, Debug = 1, Info = 2, Warning = 3, Error = 4, None = 5)

struct LogFilter {
	LogType coreLog{}, serviceLog{};
	QORN_FIELDS(coreLog, serviceLog)
};

// clang-format off
namespace Analytics {

inline constexpr Family Api{"Analytics"};

inline bool sendAnalyticsLog(const Json &logData) { return Value<bool>(At(Api.Send("sendAnalyticsLog", {{"logData", logData}}), "sendAnalyticsLog")); }
inline void setEnableTracker(TrackingType type, bool isEnable) { Api.Send("setEnableTracker", {{"trackingType", Name(type)}, {"isEnable", isEnable}}); }
inline void setEnableTracker(Text name, bool isEnable) { Api.Send("setEnableTrackerWithName", {{"name", name}, {"isEnable", isEnable}}); }
inline void sendEvent(Text eventName) { Api.Send("sendEvent", {{"eventName", eventName}}); }
inline void sendTutorialComplete() { Api.Send("sendTutorialComplete"); }
inline auto getRemainAnalyticsLogCount() { return Api.Get<uint32_t>("getRemainAnalyticsLogCount"); }
inline void sendUserEntryFunnelsLogs(Text track, Text tag) { Api.Send("sendUserEntryFunnelsLogs", {{"funnelTrack", track}, {"optionTag", tag}}); }

} // namespace Analytics

namespace Logger {

inline constexpr Family Api{"Logger"};

inline bool isActivateLogging() { return Api.Send("isActivateLogging").contains("isActivateLogging"); }
inline void setLogFilter(LogFilter filter) { Api.Send("setLogFilter", {{"logFilter", ToJson(filter)}}); }
// clang-format on
void log(Text msg);
/// Escaped down to printable ASCII.
std::string jsonEncoding(Text text);

} // namespace Logger

} // namespace Tavro::Qorn
