/*
 * Sends requests through Network and turns each web answer into one listener call: the decoded
 * bytes on success, an error code otherwise. The public methods only build the body and then share
 * WaitForRequest, whose closure keeps the sequence number, address and start time until the answer
 * comes. Binary bodies are sent as Base64 text and form values only percent-encoded, but the
 * answer to either must be Base64.
 */
#include "HttpConnection/WebRequestConnection.h"

#include "Engine/Net/Network.h"
#include "HttpConnection/WebText.h"
#include "Utils/DeviceClock.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLog.h"

namespace Tavro {

namespace {

/// The decoded answer, or why there is none.
struct Outcome {
	// Decides alone between success and failure: it may hold an empty string on success, and Error
	// may be empty on failure.
	std::optional<std::string> Bytes = {};
	std::string Error = {};
};

bool IsWebAddress(std::string_view address)
{
	return address.starts_with("http://") || address.starts_with("https://");
}

/// Each kind of failure has a log line of its own.
Outcome Classify(const std::string &address, const WebAnswer &answer)
{
	// Tested first, so that a bad address is reported as such and not as a general transport
	// failure.
	if(!IsWebAddress(address)) {
		TavroLog::LogError("{0}", answer.Error);
		return {.Error = "Cannot Create Request for " + address};
	}
	if(!answer.IsSuccess()) {
		TavroLog::LogError("Something went wrong: {0}", answer.Error);
		return {.Error = answer.Error};
	}
	// Only 200 to 206 count as success; a 304, for example, is reported as a failure.
	if(answer.Status < 200 || answer.Status > 206) {
		TavroLog::LogError("Request failed (status:{0}):{1}", answer.Status, answer.Error);
		return {.Error = answer.Error};
	}
	if(auto bytes = FromWebText(answer.Body))
		return {.Bytes = std::move(bytes)};
	const std::string error = TavroString::Format("Cannot Parse response : {0} bytes that are not Base64", answer.Body.size());
	TavroLog::LogError("{0}", error);
	return {.Error = error};
}

} // namespace

void WebRequestConnection::Get(uint32_t seqNo, const std::string &address, IHttpConnectionListener &listener)
{
	WaitForRequest(seqNo, {address}, listener);
}

void WebRequestConnection::Post(uint32_t seqNo, const std::string &address, std::string_view body,
                                IHttpConnectionListener &listener)
{
	WaitForRequest(seqNo, {address, ToWebText(body)}, listener);
}

void WebRequestConnection::Post(uint32_t seqNo, const std::string &address, const FormValues &form,
                                IHttpConnectionListener &listener)
{
	// Joins the pairs as "a=1&b=x%20y". After the first pair the body holds at least "=", so
	// testing it for emptiness places the separators correctly even for an empty key.
	std::string body;
	for(const auto &[key, value] : form)
		body.append(body.empty() ? "" : "&").append(ToFormValue(key)).append("=").append(ToFormValue(value));
	WaitForRequest(seqNo, {address, std::move(body)}, listener);
}

void WebRequestConnection::WaitForRequest(uint32_t seqNo, WebRequest request, IHttpConnectionListener &listener)
{
	// Copied because the request is moved into Send, while the report still needs the address
	// afterwards.
	const std::string address = request.Address;
	if(IsWebAddress(address))
		WritePlatformLog(LogChannel::Info, "[Send Request] " + address);
	request.Headers = {{"Content-Type", "application/octet-stream"}};
	// The listener is held by reference and must therefore live until the answer has been
	// reported.
	const auto report = [=, &listener, begin = DeviceClock::UtcNow()](WebAnswer &answer) {
		if(const Outcome outcome = Classify(address, answer); outcome.Bytes)
			listener.OnHttpResponse(seqNo, *outcome.Bytes);
		else {
			TavroLog::LogError("WWW Error: {0}{1}({2})", outcome.Error, outcome.Error.empty() ? "" : " ", address);
			// A bad address, a transport failure, an HTTP status and an undecodable body all reach
			// the listener as this one code; only the log tells them apart.
			listener.OnError(seqNo, Protocol::ResponseInfo::ER_SERVER_ERROR);
		}
		// Measured after the listener has run, so its own work counts towards the delay.
		if(const double seconds = std::chrono::duration<double>(DeviceClock::UtcNow() - begin).count(); seconds > 1)
			WritePlatformLog(LogChannel::Warning, TavroString::Format("[Process delay] {0} : {1} sec", address, seconds));
	};
	Network::Get().Send(std::move(request), {this, report});
}

} // namespace Tavro
