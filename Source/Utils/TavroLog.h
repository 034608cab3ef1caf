#pragma once

#include "Utils/TavroString.h"

#include <memory>
#include <source_location>

namespace Tavro {

enum class TavroLogType { Debug, Info, Warning, Error, Fatal };

struct LogMessage {
	std::string Text;
	/// The class that logs.
	std::string_view Class;
};

/// A log sink. It is called from any thread.
class ITavroLog {
public:
	virtual ~ITavroLog() = default;
	virtual void Debug(const LogMessage &message) = 0;
	virtual void Info(const LogMessage &message) = 0;
	virtual void Warn(const LogMessage &message) = 0;
	virtual void Error(const LogMessage &message) = 0;
	virtual void Fatal(const LogMessage &message) = 0;
};

/// The source location of a log call.
struct LogSite {
	std::string_view File;
	/// The full signature of the calling function; empty where the compiler does not give it.
	std::string_view Function = {};

#ifdef __cpp_lib_source_location
	static constexpr LogSite Here(std::source_location site = std::source_location::current())
	{
		return {site.file_name(), site.function_name()};
	}
#else
	static constexpr LogSite Here(const char *file = __builtin_FILE())
	{
		return {file};
	}
#endif

	/// The class of the calling function. A free function is named after its file.
	std::string_view Class() const;
};

/// The text of a log call, with the place of the call.
struct LogText {
	template <std::convertible_to<std::string_view> T>
	LogText(const T &text, LogSite site = LogSite::Here()) : Text(text), Site(site)
	{
	}
	LogText(const std::exception &error, LogSite site = LogSite::Here()) : Text(error.what()), Site(site) {}

	std::string_view Text;
	LogSite Site;
};

/// The program's log. Until a sink is installed, nothing is formatted or written.
class TavroLog {
public:
	/// True in a server process, which shares the simulation's code.
	static inline bool IsServer = false;
	static inline bool SkipLogLine = false;

	/// Makes `log` the sink; the one before stays alive until its last message is written.
	static bool Initialize(std::shared_ptr<ITavroLog> log);
	static void Assert(bool) {}

	/// LogError("invalid equipInfo ({0})", uid). A format that can't be filled is written as it stands.
	static void LogError(const LogText &format, const auto &...args)
	{
		LogInternal(TavroLogType::Error, format, std::array<FormatArg, sizeof...(args)>{FormatArg(args)...});
	}

private:
	static void LogInternal(TavroLogType type, const LogText &format, std::span<const FormatArg> args);
};

} // namespace Tavro
