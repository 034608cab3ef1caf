#pragma once

#include "Utils/Callback.h"

#include <algorithm>
#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Tavro {

/// An HTTP request. With a body it is a POST, without one a GET.
struct WebRequest {
	std::string Address;
	std::optional<std::string> Body = {};
	std::vector<std::pair<std::string, std::string>> Headers = {};
	/// The timeout of the whole exchange, in seconds; 0 for none.
	double TimeLimit = 30;
	/// The idle timeout: seconds without a byte from the server; 0 for none.
	double SilenceLimit = 60;
	/// The maximum size of the answer, in bytes.
	std::size_t SizeLimit = 256u << 20;
};

enum class WebResult {
	InProgress,
	Success,
	/// The connection failed or timed out.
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
	/// The error message; empty after a success.
	std::string Error = {};

	bool IsSuccess() const { return Result == WebResult::Success; }
};

/// A pending request. Wait for the callback, or poll it once a frame; dropping the pointer does not cancel it.
class WebExchange {
public:
	explicit WebExchange(WebRequest request) : Request(std::move(request)) {}

	const WebRequest Request;
	/// Complete once `IsDone`.
	WebAnswer Answer;

	bool IsDone() const { return Answer.Result != WebResult::InProgress; }
	/// From 0 to 1; 0 while the length is unknown. An approximation for a compressed answer, whose length is that of the
	/// transfer.
	float Progress() const { return IsDone() ? 1 : _expected ? std::min(1.f, float(double(_received) / double(_expected))) : 0; }
	std::size_t BytesReceived() const { return _received; }
	/// Aborts the request. The callback is not called.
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
