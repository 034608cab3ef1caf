/*
 * Serves the system's time, or a frozen one held in a single atomic. Stop sets it, Advance goes
 * through Stop, and Resume puts back the mark of a running clock.
 */
#include "Utils/DeviceClock.h"

#include <atomic>
#include <ctime>
#include <limits>

namespace Tavro {

using namespace std::chrono;

namespace {

// Marks a running clock. No DateTime reaches this value, as it lies far before the year 1.
constexpr int64_t Runs = std::numeric_limits<int64_t>::min();
/// The frozen time, in ticks since 1970. Atomic, since network threads read it too.
std::atomic<int64_t> Stopped = Runs;

} // namespace

DateTime DeviceClock::UtcNow()
{
	// Read once, so that a Resume on another thread can't slip in between the test and the use.
	const int64_t stopped = Stopped;
	return DateTime::FromEpoch(stopped == Runs ? floor<TimeSpan>(system_clock::now().time_since_epoch()) : TimeSpan(stopped));
}

DateTime DeviceClock::ToLocal(DateTime utc)
{
	const std::time_t time = floor<seconds>(utc.SinceEpoch()).count();
	std::tm local{};
	localtime_r(&time, &local);
	return utc + seconds(local.tm_gmtoff);
}

void DeviceClock::Stop(DateTime utc)
{
	Stopped = utc.SinceEpoch().count();
}

bool DeviceClock::IsStopped()
{
	return Stopped != Runs;
}

void DeviceClock::Advance(TimeSpan span)
{
	Stop(UtcNow() + span);
}

void DeviceClock::Resume()
{
	Stopped = Runs;
}

} // namespace Tavro
