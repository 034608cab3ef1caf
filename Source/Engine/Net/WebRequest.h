#pragma once

#include "Utils/Callback.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Tavro {

/// What to ask of a web server. With a body it is a POST, without one a GET.
struct WebRequest {
	std::string Address;
	std::optional<std::string> Body = {};
	std::vector<std::pair<std::string, std::string>> Headers = {};
	/// In seconds, for the whole exchange; 0 sets no limit.
	double TimeLimit = 30;
	/// In seconds without a single byte from the server; 0 sets no limit.
	double SilenceLimit = 60;
	/// The longest answer taken, in bytes.
	std::size_t SizeLimit = 256u << 20;
};

enum class WebResult {
	InProgress,
	Success,
	/// No server, or none in time.
	ConnectionError,
	/// The server answered with a status of 400 or more.
	ProtocolError,
	/// The answer was cut short, too long, or could not be taken.
	DataProcessingError,
	Cancelled
};

struct WebAnswer {
	/// 0 when the server never answered.
	int Status = 0;
	std::string Body = {};
	std::vector<std::pair<std::string, std::string>> Headers = {};
	WebResult Result = WebResult::InProgress;
	/// Says in words what went wrong; empty after a success.
	std::string Error = {};

	bool IsSuccess() const { return Result == WebResult::Success; }
};

/// A request on its way. Wait for the callback, or ask it once a frame; to let go of it does not end it.
class WebExchange {
public:
	explicit WebExchange(WebRequest request) : Request(std::move(request)) {}

	const WebRequest Request;
	/// Whole once the exchange is done.
	WebAnswer Answer;

	bool IsDone() const { return Answer.Result != WebResult::InProgress; }
	/// From 0 to 1; 0 while the length is unknown.
	float Progress() const { return IsDone() ? 1 : _expected ? float(double(_received) / double(_expected)) : 0; }
	std::size_t BytesReceived() const { return _received; }
	/// Ends it now. The callback does not run any more.
	void Cancel();

private:
	void End(WebResult result, std::string error = {});

	Callback<WebAnswer &> _done;
	std::size_t _received = 0, _expected = 0;
	friend class Network;
	friend class HostNetwork;
	friend class LoopbackNetwork;
};

} // namespace Tavro
