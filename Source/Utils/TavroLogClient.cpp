#include "Utils/TavroLogClient.h"

#include "Utils/PlatformLog.h"

namespace Tavro {

namespace {

void Write(LogChannel channel, const LogMessage &message)
{
	WritePlatformLog(channel, "[" + std::string(message.Class) + "] " + message.Text);
}

} // namespace

void TavroLogClient::Debug(const LogMessage &message)
{
	Write(LogChannel::Info, message);
}

void TavroLogClient::Info(const LogMessage &message)
{
	Write(LogChannel::Info, message);
}

void TavroLogClient::Warn(const LogMessage &message)
{
	Write(LogChannel::Warning, message);
}

void TavroLogClient::Error(const LogMessage &message)
{
	Write(LogChannel::Error, message);
}

void TavroLogClient::Fatal(const LogMessage &message)
{
	Write(LogChannel::Error, message);
}

} // namespace Tavro
