#pragma once

#include "Players/Visits/Visit.h"

namespace Tavro {

/// Goes to the territory and dismisses its greeting.
void GoHome(Veteran &player);
/// Opens a building or a menu entry by its button's name, scrolling the map to it first.
void EnterFacility(Veteran &player, const std::string &button);

/// For `Arrive`: some missions are done, and some medals earned.
void DoSomeMissions(StandIn::Hero &hero);
/// Sets the hero's last sign-in to yesterday; `attendedDays` starts an attendance streak.
void StayAway(StandIn::Hero &hero, uint32_t attendedDays, uint32_t missedDays);

} // namespace Tavro
