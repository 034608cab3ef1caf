#pragma once

#include "GameLogic/Log/Snapshots.h"

#include <memory>
#include <vector>

namespace Tavro {

class Dungeon;
class Unit;

/// Writes down how a running fight stands. A snapshot that is filled again keeps its memory, so a server can use one for
/// all steps of a dungeon.
void TakeSnapshot(const Unit &unit, SharedCharacter &snapshot);
void TakeSnapshot(const Dungeon &dungeon, SharedDungeon &snapshot);
void TakeSnapshot(const Dungeon &dungeon, const std::vector<std::shared_ptr<Unit>> &enemies, uint32_t suddenDeathCount,
                  SharedArena &snapshot);

} // namespace Tavro
