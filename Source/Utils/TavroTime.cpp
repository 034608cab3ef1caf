#include "Utils/TavroTime.h"

#include "Utils/DeviceClock.h"
#include "Utils/PlatformLog.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

namespace Tavro {

using namespace std::chrono;

namespace {

/// Server time minus device time: in whole milliseconds for timestamps, and exactly.
uint64_t OffsetStamp = 0;
TimeSpan Offset{};

/// "-1.02:03:04.5000000": days and parts of a second only where there are any.
std::string ToText(TimeSpan span)
{
	const auto part = [&span](auto unit) { return static_cast<long long>(std::abs(span / unit)); };
	char text[64];
	int length = std::snprintf(text, sizeof(text), "%s", span < TimeSpan() ? "-" : "");
	if(part(days(1)))
		length += std::snprintf(text + length, sizeof(text) - length, "%lld.", part(days(1)));
	length += std::snprintf(text + length, sizeof(text) - length, "%02lld:%02lld:%02lld", part(hours(1)) % 24,
	                        part(minutes(1)) % 60, part(seconds(1)) % 60);
	if(part(TimeSpan(1)) % 10'000'000)
		std::snprintf(text + length, sizeof(text) - length, ".%07lld", part(TimeSpan(1)) % 10'000'000);
	return text;
}

} // namespace

uint64_t TavroTime::UtcNowULong()
{
	return FromDateTime(DeviceClock::UtcNow()) + OffsetStamp;
}

uint64_t TavroTime::NowULong()
{
	return FromDateTime(DeviceClock::Now()) + OffsetStamp;
}

DateTime TavroTime::UtcNow()
{
	return DeviceClock::UtcNow() + Offset;
}

DateTime TavroTime::Now()
{
	return DeviceClock::Now() + Offset;
}

uint64_t TavroTime::FromDateTime(DateTime time)
{
	return static_cast<uint64_t>(duration_cast<milliseconds>(time.SinceEpoch()).count());
}

DateTime TavroTime::ToDateTime(uint64_t timestamp)
{
	return ToDateTime(static_cast<int64_t>(std::min<uint64_t>(timestamp, INT64_MAX)));
}

DateTime TavroTime::ToDateTime(int64_t timestamp)
{
	// Beyond any date, but small enough to convert to ticks without overflow.
	constexpr int64_t most = 400'000'000'000'000;
	return DateTime::FromEpoch(milliseconds(std::clamp(timestamp, -most, most)));
}

std::string_view TavroTime::SimpleDayOfWeek(Tavro::DayOfWeek week)
{
	static constexpr std::string_view names[] = {"sun", "mon", "tue", "wed", "thu", "fri", "sat"};
	const auto index = static_cast<size_t>(week);
	if(index >= std::size(names))
		throw std::out_of_range("week: " + std::to_string(static_cast<int>(week)));
	return names[index];
}

void TavroTime::TuneUpTimestamp(uint64_t timestamp)
{
	const auto device = DeviceClock::UtcNow();
	Offset = ToDateTime(timestamp) - device;
	// Unsigned: an offset below zero wraps, and wraps back when it is added.
	OffsetStamp = timestamp - FromDateTime(device);
	WritePlatformLog(LogChannel::Info, "Tuneup timestamp : " + ToText(Offset));
}

} // namespace Tavro
