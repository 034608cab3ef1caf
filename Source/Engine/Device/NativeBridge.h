#pragma once

#include "Engine/Device/Facility.h"

#include <mutex>
#include <string>
#include <vector>

namespace Tavro {

/// The bridge to the phone's native code: a call passes a string and returns one synchronously; asynchronous results arrive as
/// messages. The default bridge has no native side.
class NativeBridge : public Facility<NativeBridge> {
public:
	virtual ~NativeBridge() = default;

	virtual std::string Call(const std::string &) { return {}; }

	/// Called by the native side, on any thread.
	void Post(std::string message)
	{
		const std::lock_guard guard(_lock);
		_messages.push_back(std::move(message));
	}
	/// The messages posted since the last call, in order.
	std::vector<std::string> TakeMessages()
	{
		const std::lock_guard guard(_lock);
		return std::exchange(_messages, {});
	}

private:
	std::mutex _lock;
	std::vector<std::string> _messages;
};

} // namespace Tavro
