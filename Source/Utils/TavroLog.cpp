#include "Utils/TavroLog.h"

#include <atomic>

namespace Tavro {

namespace {

std::atomic<std::shared_ptr<ITavroLog>> Sink;

/// The scope that declares a function: "UserManager" of "void Tavro::UserManager::Init(int)::<lambda()>". Template
/// arguments are skipped.
std::string_view ScopeOf(std::string_view signature)
{
	std::string_view scope;
	size_t word = 0;
	int depth = 0;
	for(size_t i = 0; i < signature.size(); ++i) {
		const char c = signature[i];
		depth += (c == '<') - (c == '>');
		if(depth != 0)
			continue;
		if(c == '(')
			return scope;
		if(c == ' ') {
			scope = {};
			word = i + 1;
		}
		else if(signature.substr(i).starts_with("::")) {
			scope = signature.substr(word, i - word);
			scope = scope.substr(0, scope.find('<'));
			word = i + 2;
		}
	}
	return {};
}

} // namespace

std::string_view LogSite::Class() const
{
	const auto scope = ScopeOf(Function);
	if(!scope.empty() && scope != "Tavro" && scope != "{anonymous}")
		return scope;
	const auto file = File.substr(File.rfind('/') + 1);
	const auto name = file.substr(0, file.find('.'));
	return name.empty() ? "NoClass" : name;
}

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
	                         format.Site.Class()};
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
