#pragma once

#include "Utils/TavroString.h"

#include <memory>

namespace Tavro {

enum class TavroLogType { Debug, Info, Warning, Error, Fatal };

struct LogMessage {
	std::string Text;
	/// The class whose code speaks.
	std::string_view Class;
};

/// Where log messages go. Calls come from any thread.
class ITavroLog {
public:
	virtual ~ITavroLog() = default;
	virtual void Debug(const LogMessage &message) = 0;
	virtual void Info(const LogMessage &message) = 0;
	virtual void Warn(const LogMessage &message) = 0;
	virtual void Error(const LogMessage &message) = 0;
	virtual void Fatal(const LogMessage &message) = 0;
};

/// What a caller wants to say, and the file it stands in: a file bears the name of its class.
struct LogText {
	template <std::convertible_to<std::string_view> T>
	LogText(const T &text, const char *file = __builtin_FILE()) : Text(text), File(file)
	{
	}
	LogText(const std::exception &error, const char *file = __builtin_FILE()) : Text(error.what()), File(file) {}

	std::string_view Text;
	std::string_view File;
};

/// The one way for every piece of the program to report what went wrong. Until a sink is installed, nothing is
/// formatted and nothing is written.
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
