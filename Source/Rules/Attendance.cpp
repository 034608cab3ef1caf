/*
 * Derives the state of an attendance run from its day records and the clock. No state is stored
 * here, so an unattended day becomes missed merely by time passing. GetState judges a single day,
 * and the search for missed days, CanClaim and HasNews build on it.
 */
#include "Rules/Attendance.h"

#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;

DayState GetState(const AttendanceInfo &day)
{
	// The order matters: the clock is asked last, so that an attended day stays claimable after it
	// has ended.
	return day.Reward()                              ? DayState::Claimed
	       : day.Success()                           ? DayState::ToClaim
	       : day.DayEnd() < TavroTime::UtcNowULong() ? DayState::Missed
	                                                 : DayState::ToCome;
}

bool IsOver(const DBAttendance *run)
{
	// Servers have used both words.
	return !run || run->State() == "fail" || run->State() == "failed";
}

namespace {

template <class F> uint32_t HighestDay(const DBAttendance &run, F isMeant)
{
	// Stays 0 when no day matches; taking the maximum makes the order of the records irrelevant.
	uint32_t highest = 0;
	for(const AttendanceInfo &day : run.AttendanceDays())
		if(isMeant(day))
			highest = std::max(highest, day.Day());
	return highest;
}

} // namespace

uint32_t GetLastSuccessfulAttendanceDay(const DBAttendance &run)
{
	return HighestDay(run, [](const AttendanceInfo &day) { return day.Success(); });
}

uint32_t GetLastFailedAttendanceDay(const DBAttendance &run)
{
	return HighestDay(run, [](const AttendanceInfo &day) { return GetState(day) == DayState::Missed; });
}

const ConsumeValue *GetProlongPrice(uint32_t day)
{
	const auto *spec = GameDataManager::GetData<AttendanceDayInfoSpec>(UidOf("attendance.day.", day));
	return spec ? &spec->ProlongConsumeValue() : nullptr;
}

bool CanClaim(const DBAttendance &run)
{
	const uint32_t missed = GetLastFailedAttendanceDay(run);
	bool canClaim = false;
	// The missed day cancels a claimable day listed before it, so here the order of the records
	// counts: day 2 to claim, followed by day 3 missed, gives false.
	for(const AttendanceInfo &day : run.AttendanceDays()) {
		if(GetState(day) == DayState::ToClaim)
			canClaim = true;
		else if(missed && day.Day() == missed)
			canClaim = false;
	}
	return canClaim;
}

bool HasNews(const DBAttendance *run)
{
	// IsOver also covers a null run, so it must come before the dereference.
	if(IsOver(run) || GetLastFailedAttendanceDay(*run))
		return true;
	const auto &days = run->AttendanceDays();
	return std::any_of(days.begin(), days.end(), [](const AttendanceInfo &day) { return GetState(day) == DayState::ToClaim; });
}

} // namespace Tavro
