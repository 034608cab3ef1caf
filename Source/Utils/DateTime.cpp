/*
 * Keeps a time as one count of 100-nanosecond ticks since 1970 and works out the calendar fields
 * from it at each call. The constructor and the header's operators that shift a time by a span go
 * through FromEpoch, which checks the range.
 */
#include "Utils/DateTime.h"

#include <algorithm>
#include <stdexcept>

namespace Tavro {

using namespace std::chrono;

namespace {

constexpr TimeSpan First = sys_days(year(1) / 1 / 1).time_since_epoch();
constexpr TimeSpan End = sys_days(year(10000) / 1 / 1).time_since_epoch();

} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second)
{
	const auto date = std::chrono::year(year) / month / day;
	// Catches days such as 30 February. The time parts are not checked here: hour 24 carries over
	// to the next midnight.
	if(!date.ok())
		throw std::out_of_range("DateTime: no such day");
	*this = FromEpoch(sys_days(date).time_since_epoch() + hours(hour) + minutes(minute) + seconds(second));
}

DateTime DateTime::FromEpoch(TimeSpan sinceEpoch)
{
	if(sinceEpoch < First || sinceEpoch >= End)
		throw std::out_of_range("DateTime: outside the years 1 to 9999");
	DateTime time;
	time._sinceEpoch = sinceEpoch;
	return time;
}

Tavro::DayOfWeek DateTime::DayOfWeek() const
{
	return static_cast<Tavro::DayOfWeek>(weekday(floor<days>(sys_time<TimeSpan>(_sinceEpoch))).c_encoding());
}

TimeSpan DateTime::TimeOfDay() const
{
	// Rounding down keeps this positive before 1970: -1 h belongs to the day at -24 h, which
	// leaves 23 h.
	return _sinceEpoch - floor<days>(_sinceEpoch);
}

int64_t DateTime::Ticks() const
{
	return (_sinceEpoch - First).count();
}

year_month_day DateTime::Calendar() const
{
	return floor<days>(sys_time<TimeSpan>(_sinceEpoch));
}

std::string DateTime::ToString(std::string_view pattern) const
{
	if(pattern.empty())
		pattern = "yyyy-MM-dd HH:mm:ss";
	std::string text;
	while(!pattern.empty()) {
		const char letter = pattern.front();
		// A run of one letter is one field, and its length the least number of digits: in March, M
		// gives 3 and MM gives 03.
		const size_t count = std::min(pattern.find_first_not_of(letter), pattern.size());
		pattern.remove_prefix(count);
		const auto write = [&](int number) {
			const auto digits = std::to_string(number);
			text.append(count > digits.size() ? count - digits.size() : 0, '0').append(digits);
		};
		switch(letter) {
		case 'y':
			write(count > 2 ? Year() : Year() % 100);
			break;
		case 'M':
			write(Month());
			break;
		case 'd':
			write(Day());
			break;
		case 'H':
			write(Hour());
			break;
		case 'h':
			// Hours 0 and 12 both give 12; 13 gives 24 % 12 + 1 = 1.
			write((Hour() + 11) % 12 + 1);
			break;
		case 'm':
			write(Minute());
			break;
		case 's':
			write(Second());
			break;
		default:
			text.append(count, letter);
		}
	}
	return text;
}

} // namespace Tavro
