#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Coming back day after day earns a reward each, and at the end the one that the player chose. A missed day can be
// bought back; else the run is over.

enum class DayState { ToCome, Missed, ToClaim, Claimed };
DayState GetState(const GameData::AttendanceInfo &day);

/// There is no run, or it has failed: the player chooses a new reward.
bool IsOver(const DBSchema::DBAttendance *run);
/// The highest day that the character was there; 0 for none.
uint32_t GetLastSuccessfulAttendanceDay(const DBSchema::DBAttendance &run);
/// The day that has to be bought back; 0 for none.
uint32_t GetLastFailedAttendanceDay(const DBSchema::DBAttendance &run);
/// What buying a day back costs; null when the data doesn't say.
const GameData::ConsumeValue *GetProlongPrice(uint32_t day);
/// Something can be taken, and no missed day stands in the way.
bool CanClaim(const DBSchema::DBAttendance &run);
/// Whether it lights the mark on the button.
bool HasNews(const DBSchema::DBAttendance *run);

} // namespace Tavro
