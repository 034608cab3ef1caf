#include "HttpConnection/WebRequestConnection.h"

#include "Engine/Net/Network.h"
#include "HttpConnection/WebText.h"
#include "Utils/DeviceClock.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLog.h"

namespace Tavro {

void WebRequestConnection::Get(uint32_t seqNo, const std::string &address, IHttpConnectionListener &listener)
{
	Send(seqNo, {address}, listener);
}

void WebRequestConnection::Post(uint32_t seqNo, const std::string &address, std::string_view body,
                                IHttpConnectionListener &listener)
{
	Send(seqNo, {address, ToWebText(body)}, listener);
}

void WebRequestConnection::Post(uint32_t seqNo, const std::string &address, const FormValues &form,
                                IHttpConnectionListener &listener)
{
	std::string body;
	for(const auto &[key, value] : form)
		body.append(body.empty() ? "" : "&").append(ToFormValue(key)).append("=").append(ToFormValue(value));
	Send(seqNo, {address, std::move(body)}, listener);
}

void WebRequestConnection::Send(uint32_t seqNo, WebRequest request, IHttpConnectionListener &listener)
{
	WritePlatformLog(LogChannel::Info, "[Send Request] " + request.Address);
	request.Headers = {{"Content-Type", "application/octet-stream"}};
	const std::string address = request.Address;
	const DateTime begin = DeviceClock::UtcNow();
	Network::Get().Send(
	    std::move(request),
	    {this, [=, &listener](WebAnswer &answer) {
		     std::optional<std::string> bytes;
		     if(answer.IsSuccess() && 200 <= answer.Status && answer.Status <= 206)
			     bytes = FromWebText(answer.Body);
		     if(const double seconds = std::chrono::duration<double>(DeviceClock::UtcNow() - begin).count(); seconds > 1)
			     WritePlatformLog(LogChannel::Warning, TavroString::Format("[Process delay] {0} : {1} sec", address, seconds));
		     if(bytes)
			     return listener.OnHttpResponse(seqNo, *bytes);
		     TavroLog::LogError("WWW Error: {0} ({1}), status {2}, {3} bytes",
		                        answer.IsSuccess() ? std::string("Cannot Parse response") : answer.Error, address, answer.Status,
		                        answer.Body.size());
		     listener.OnError(seqNo, Protocol::ResponseInfo::ER_SERVER_ERROR);
	     }});
}

} // namespace Tavro
