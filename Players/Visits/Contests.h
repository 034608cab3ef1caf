#pragma once

#include "Players/Visits/Visit.h"

namespace Tavro {

/// By the world map, to the gate of the arena.
void EnterArena(Veteran &player);
/// From there to the first blows against whoever is found.
void BeginDuel(Veteran &player);
/// On the road: two others come along.
void GatherParty(Veteran &player);
/// For `Arrive`: he plays in a league that began so many days ago, and was last here before it paid anything.
void JoinLeague(StandIn::Hero &hero, int days);

} // namespace Tavro
