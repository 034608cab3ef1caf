#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Rules of attendance: each consecutive day earns a reward, and the last day the one that the player chose. A missed day can be
// bought back; otherwise the run is over.

enum class DayState { ToCome, Missed, ToClaim, Claimed };
DayState GetState(const GameData::AttendanceInfo &day);

/// There is no run, or it has failed: the player chooses a new reward.
bool IsOver(const DBSchema::DBAttendance *run);
/// The last day attended; 0 for none.
uint32_t GetLastSuccessfulAttendanceDay(const DBSchema::DBAttendance &run);
/// The day that has to be bought back; 0 for none.
uint32_t GetLastFailedAttendanceDay(const DBSchema::DBAttendance &run);
/// What buying a day back costs; null when the data doesn't say.
const GameData::ConsumeValue *GetProlongPrice(uint32_t day);
/// True when a reward can be claimed and no missed day blocks it.
bool CanClaim(const DBSchema::DBAttendance &run);
/// Whether the attendance button shows its red dot.
bool HasNews(const DBSchema::DBAttendance *run);

} // namespace Tavro
