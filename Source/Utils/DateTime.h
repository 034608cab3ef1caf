#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Tavro {

/// A duration in ticks of 100 nanoseconds. `span / 24h` is its whole days, `span % 24h / 1h` the hours left.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

/// A date and time without a time zone: the caller must know whether it is local or UTC.
class DateTime {
public:
	/// The Unix epoch, from which the timestamps of server and data count.
	DateTime() = default;
	DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
	/// Throws std::out_of_range outside the years 1 to 9999.
	static DateTime FromEpoch(TimeSpan sinceEpoch);

	int Year() const { return static_cast<int>(Calendar().year()); }
	int Month() const { return static_cast<int>(static_cast<unsigned>(Calendar().month())); }
	int Day() const { return static_cast<int>(static_cast<unsigned>(Calendar().day())); }
	int Hour() const { return static_cast<int>(TimeOfDay() / std::chrono::hours(1)); }
	int Minute() const { return static_cast<int>(TimeOfDay() / std::chrono::minutes(1) % 60); }
	int Second() const { return static_cast<int>(TimeOfDay() / std::chrono::seconds(1) % 60); }
	Tavro::DayOfWeek DayOfWeek() const;
	/// The midnight at which the day began.
	DateTime Date() const { return FromEpoch(_sinceEpoch - TimeOfDay()); }
	TimeSpan TimeOfDay() const;
	TimeSpan SinceEpoch() const { return _sinceEpoch; }
	/// Steps of 100 nanoseconds since the year 1.
	int64_t Ticks() const;

	auto operator<=>(const DateTime &) const = default;
	friend DateTime operator+(DateTime time, TimeSpan span) { return FromEpoch(time._sinceEpoch + span); }
	friend DateTime operator-(DateTime time, TimeSpan span) { return FromEpoch(time._sinceEpoch - span); }
	friend TimeSpan operator-(DateTime a, DateTime b) { return a._sinceEpoch - b._sinceEpoch; }

	/// Formats by a pattern; the default is "yyyy-MM-dd HH:mm:ss".
	std::string ToString(std::string_view pattern = {}) const;

private:
	std::chrono::year_month_day Calendar() const;

	TimeSpan _sinceEpoch{};
};

} // namespace Tavro
