#pragma once

#include "Players/Visits/Visit.h"

namespace Tavro {

/// Goes to the arena's entrance by the world map.
void EnterArena(Veteran &player);
/// From the arena's entrance: finds an opponent and plays until the fight has begun.
void BeginDuel(Veteran &player);
/// During the adventure: adds two other members to the party.
void GatherParty(Veteran &player);
/// For `Arrive`: puts the hero in a league that began `days` ago, with none of its rewards paid yet.
void JoinLeague(StandIn::Hero &hero, int days);

} // namespace Tavro
