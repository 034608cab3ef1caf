#pragma once

#include "Utils/PlatformLog.h"

#include <deque>
#include <string>

namespace Tavro {

/// Records the newest lines of the device's log, from all threads, for as long as it lives.
class LogRecorder {
public:
	struct Line {
		LogChannel Channel;
		std::string Text;
	};
	static constexpr size_t MostLines = 1000;

	/// `least`: the lowest severity that is recorded.
	explicit LogRecorder(LogChannel least = LogChannel::Info);
	LogRecorder(const LogRecorder &) = delete;
	~LogRecorder();

	/// The oldest first.
	std::deque<Line> Lines() const;
	void Clear();

	/// Passes a line to all recorders.
	static void Record(LogChannel channel, std::string_view text);

private:
	const LogChannel _least;
	std::deque<Line> _lines;
};

} // namespace Tavro
