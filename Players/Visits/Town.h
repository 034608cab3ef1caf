#pragma once

#include "Players/Visits/Visit.h"

namespace Tavro {

/// To the territory, past its greeting.
void GoHome(Veteran &player);
/// A building or an entry of the menu, by the name of its button. The map is turned to where it stands.
void EnterFacility(Veteran &player, const std::string &button);

/// For `Arrive`: some missions are done, and some medals earned.
void DoSomeMissions(StandIn::Hero &hero);
/// He was last here yesterday; with attended days he is in a run of days.
void StayAway(StandIn::Hero &hero, uint32_t attendedDays, uint32_t missedDays);

} // namespace Tavro
