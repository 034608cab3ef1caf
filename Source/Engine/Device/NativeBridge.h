#pragma once

#include "Engine/Device/Facility.h"

#include <mutex>
#include <string>
#include <vector>

namespace Tavro {

/// The way to code of the phone's own kind: a text goes in and a text comes back at once; what takes longer comes as a
/// message. The plain one has nobody at its far end.
class NativeBridge : public Facility<NativeBridge> {
public:
	virtual ~NativeBridge() = default;

	virtual std::string Call(const std::string &) { return {}; }

	/// From the far end, on any thread.
	void Post(std::string message)
	{
		const std::lock_guard guard(_lock);
		_messages.push_back(std::move(message));
	}
	/// Those that have come since the last time, in their order.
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
