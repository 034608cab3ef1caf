#pragma once

#include "Utils/PlatformLog.h"

#include <deque>
#include <string>

namespace Tavro {

/// Keeps the newest lines of the device's log for as long as it lives, from whichever thread they come.
class LogRecorder {
public:
	struct Line {
		LogChannel Channel;
		std::string Text;
	};
	static constexpr size_t MostLines = 1000;

	/// `least`: what is less grave is passed over.
	explicit LogRecorder(LogChannel least = LogChannel::Info);
	LogRecorder(const LogRecorder &) = delete;
	~LogRecorder();

	/// The oldest first.
	std::deque<Line> Lines() const;
	void Clear();

	/// For all who record.
	static void Record(LogChannel channel, std::string_view text);

private:
	const LogChannel _least;
	std::deque<Line> _lines;
};

} // namespace Tavro
