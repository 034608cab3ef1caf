#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// Goes to the world map unless the player is there, and pushes it until a place is in its middle. Of chapters' dungeons and
/// mines the number of the chapter says which.
Vec2 FindPlace(Veteran &player, const std::string &name, int chapter = 0);
/// And presses it.
void GoToPlace(Veteran &player, const std::string &name, int chapter = 0);
/// From the popup of a dungeon until blows are struck.
void EnterDungeon(Veteran &player);
/// Until the result is told.
void WaitForResult(Veteran &player);
/// By the result's button, or out of the running fight.
void ReturnToMap(Veteran &player);
/// The veteran's rift stones; he has none by himself.
void GiveRiftStones(StandIn::Hero &hero);

} // namespace Tavro
