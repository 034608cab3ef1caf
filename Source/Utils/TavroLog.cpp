#include "Utils/TavroLog.h"

#include <atomic>

namespace Tavro {

namespace {

std::atomic<std::shared_ptr<ITavroLog>> Sink;

/// "Source/GameLogic/UnitCombat.cpp" is the class UnitCombat.
std::string_view ClassOf(std::string_view file)
{
	file.remove_prefix(file.rfind('/') + 1);
	const auto name = file.substr(0, file.find('.'));
	return name.empty() ? "NoClass" : name;
}

} // namespace

bool TavroLog::Initialize(std::shared_ptr<ITavroLog> log)
{
	if(!log)
		return false;
	Sink = std::move(log);
	return true;
}

void TavroLog::LogInternal(TavroLogType type, const LogText &format, std::span<const FormatArg> args)
{
	const auto sink = Sink.load();
	if(!sink)
		return;
	// A text that was filled in before the call may hold braces of its own.
	const LogMessage message{TavroString::TryFormatAll(format.Text, args).value_or(std::string(format.Text)),
	                         ClassOf(format.File)};
	switch(type) {
	case TavroLogType::Debug:
		return sink->Debug(message);
	case TavroLogType::Info:
		return sink->Info(message);
	case TavroLogType::Warning:
		return sink->Warn(message);
	case TavroLogType::Error:
		return sink->Error(message);
	case TavroLogType::Fatal:
		return sink->Fatal(message);
	}
}

} // namespace Tavro
