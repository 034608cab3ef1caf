#pragma once

#include "Client/qorn/QornPlugin.h"

// The publisher's analytics, and the platform's own log.

namespace Tavro::Qorn {

NAMED_ENUM(TrackingType, ADJUST = 0, SINGULAR = 1, APPSFLYER = 2)
NAMED_ENUM(LogType, Verbose = 0, Debug = 1, Info = 2, Warning = 3, Error = 4, None = 5)

struct LogFilter {
	LogType coreLog{}, serviceLog{};
	QORN_RECORD(LogFilter, coreLog, serviceLog)
};

namespace Analytics {

inline constexpr Family Api{"Analytics"};

bool sendAnalyticsLog(const Json &logData);
void setEnableTracker(TrackingType type, bool isEnable);
void setEnableTracker(Text name, bool isEnable);
void sendEvent(Text eventName);
void sendTutorialComplete();
uint32_t getRemainAnalyticsLogCount();
void sendUserEntryFunnelsLogs(Text track, Text tag);

} // namespace Analytics

namespace Logger {

inline constexpr Family Api{"Logger"};

bool isActivateLogging();
void setLogFilter(LogFilter filter);
void log(Text msg);
/// Escapes everything but printable ASCII.
std::string jsonEncoding(Text text);

} // namespace Logger

} // namespace Tavro::Qorn
