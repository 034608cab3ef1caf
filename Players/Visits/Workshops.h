#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// Gives the hero work for the refinery: his spare pieces are at the highest level of their grade.
void FinishSpares(StandIn::Hero &hero);
/// The hero has used up his tickets.
void TakeTickets(StandIn::Hero &hero);
/// The smith has yet to show him the first enhancement.
void ForgetTheAnvilLesson(StandIn::Hero &hero);
/// Taps the cell of the refinery's list that shows the first piece of which this holds; its id.
std::string TapPiece(Veteran &player, const std::function<bool(const DBSchema::DBEquip &)> &isWanted);
/// Lays two pieces of a kind on the workbench for joining.
std::pair<std::string, std::string> TapPair(Veteran &player);
/// Taps the cell of the warehouse that shows an item.
void TapItem(Veteran &player, const char *key);

} // namespace Tavro
