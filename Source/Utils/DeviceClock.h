#pragma once

#include "Utils/DateTime.h"

namespace Tavro {

/// The device's wall clock. All clocks of the program derive from it, so a test can stop it and control time.
class DeviceClock {
public:
	static DateTime UtcNow();
	/// The local time.
	static DateTime Now() { return ToLocal(UtcNow()); }
	/// With the offset from UTC that holds at that moment, which need not be today's.
	static DateTime ToLocal(DateTime utc);

	/// Freezes the clock at this time. Each frame then advances it by the frame's duration.
	static void Stop(DateTime utc);
	static bool IsStopped();
	/// Moves a stopped clock on, or back.
	static void Advance(TimeSpan span);
	static void Resume();
};

} // namespace Tavro
