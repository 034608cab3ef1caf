#pragma once

#include "GameLogic/Log/Snapshots.h"

#include <memory>
#include <vector>

namespace Tavro {

class Dungeon;
class Unit;

/// Fills a snapshot with the present state of a fight. A snapshot that is filled again keeps its memory, so a server can reuse
/// one for all steps of a dungeon.
void TakeSnapshot(const Unit &unit, SharedCharacter &snapshot);
void TakeSnapshot(const Dungeon &dungeon, SharedDungeon &snapshot);
void TakeSnapshot(const Dungeon &dungeon, const std::vector<std::shared_ptr<Unit>> &enemies, uint32_t suddenDeathCount,
                  SharedArena &snapshot);

} // namespace Tavro
