#pragma once

#include "Utils/DateTime.h"

namespace Tavro {

/// What the device says the time is. All clocks of the program go by this one, so a test that stops it decides
/// when anything happens.
class DeviceClock {
public:
	static DateTime UtcNow();
	/// By the device's time zone.
	static DateTime Now();

	/// Stands at this moment until it is told otherwise. The game's frames move it on by their length.
	static void Stop(DateTime utc);
	static bool IsStopped();
	/// Moves a stopped clock on, or back.
	static void Advance(TimeSpan span);
	static void Resume();
};

} // namespace Tavro
