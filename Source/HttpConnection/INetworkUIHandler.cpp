/*
 * Writes each reported failure to the error log as the code's name and the request's path; a
 * subclass that overrides these methods without calling them replaces that log line as well.
 */
#include "HttpConnection/INetworkUIHandler.h"

#include "Utils/TavroLog.h"

namespace Tavro {

void INetworkUIHandler::OnServerError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	TavroLog::LogError("OnServerError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
}

void INetworkUIHandler::OnNetworkError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	TavroLog::LogError("OnNetworkError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
}

void INetworkUIHandler::OnTavroError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	TavroLog::LogError("OnTavroError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
}

} // namespace Tavro
