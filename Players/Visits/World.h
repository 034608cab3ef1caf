#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// Opens the world map if need be, and drags it until the place is centred. `chapter` selects among the chapters' dungeons and
/// mines.
Vec2 FindPlace(Veteran &player, const std::string &name, int chapter = 0);
/// Like `FindPlace`, then taps the place.
void GoToPlace(Veteran &player, const std::string &name, int chapter = 0);
/// From a dungeon's popup: enters it and plays until the fight has begun.
void EnterDungeon(Veteran &player);
/// Plays until the result is shown.
void WaitForResult(Veteran &player);
/// Returns to the map by the result's button, or by leaving the running fight.
void ReturnToMap(Veteran &player);
/// Gives the hero rift stones; a `Veteran` has none by default.
void GiveRiftStones(StandIn::Hero &hero);

} // namespace Tavro
