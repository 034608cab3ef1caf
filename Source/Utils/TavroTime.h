#pragma once

#include "Utils/DateTime.h"

namespace Tavro {

/// The game's one clock: the device's, synchronized with the game server with every answer, so that timestamps, expiry times and
/// the release of combat logs mean the same on both sides. Most of the game counts in `UtcNowULong`, milliseconds since 1970.
class TavroTime {
public:
	static uint64_t UtcNowULong();
	/// The local time, as a timestamp that treats it as UTC.
	static uint64_t NowULong();
	static DateTime UtcNow();
	static DateTime Now();
	static Tavro::DayOfWeek DayOfWeek() { return Now().DayOfWeek(); }

	static uint64_t FromDateTime(DateTime time);
	/// Throws std::out_of_range beyond the year 9999.
	static DateTime ToDateTime(uint64_t timestamp);
	static DateTime ToDateTime(int64_t timestamp);

	/// "sun" to "sat", as keys of the data have it.
	static std::string_view SimpleDayOfWeek(Tavro::DayOfWeek week);
	static std::string_view GetCurWeekString() { return SimpleDayOfWeek(DayOfWeek()); }
	/// "2023/7/4"
	static std::string SimpleDate() { return Now().ToString("yyyy/M/d"); }

	/// Synchronizes with the server's time. Each answer replaces the previous offset.
	static void TuneUpTimestamp(uint64_t timestamp);
};

/// Milliseconds from `since` to `now`; 0 if the clock was set back in between.
constexpr uint64_t ElapsedMs(uint64_t now, uint64_t since)
{
	return now > since ? now - since : 0;
}

} // namespace Tavro
