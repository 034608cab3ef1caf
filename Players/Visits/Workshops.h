#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// Prepares the hero for the refinery: equipment of which it has more than two copies is at the highest level of its grade.
void FinishSpares(StandIn::Hero &hero);
/// Leaves the hero without tickets.
void TakeTickets(StandIn::Hero &hero);
/// Resets the guide to the first enhancement, so that it is shown again.
void ForgetTheAnvilLesson(StandIn::Hero &hero);
/// Taps the first piece in the refinery's list that matches the predicate, and returns its id. `what` is for the message when
/// there is none.
std::string TapPiece(Veteran &player, const std::string &what, const std::function<bool(const DBSchema::DBEquip &)> &isWanted);
/// Selects two matching pieces for merging, and returns their ids.
std::pair<std::string, std::string> TapPair(Veteran &player);
/// Taps the cell of the warehouse that shows an item.
void TapItem(Veteran &player, const char *key);

} // namespace Tavro
