#pragma once

#include "DevServer/GameServer.h"

namespace Tavro::StandIn {

// Fights outside the adventure are paid for at their start, before the client joins them at the combat server. A price that led
// to no fight is given back, and a fight that was decided is rewarded, even when the client never asks.

/// Begins a try at a dungeon, by the id of its setting, or at a duel, by its key. Its former fight there is given up.
void BeginTry(Context &context, const std::string &key, std::function<void(Hero &)> giveBack = {});
/// Gives up an undecided fight. False when there is none.
bool StopTry(Context &context, const std::string &key);
/// Rewards a decided fight, once. The answer for an undecided one is empty.
void FinishTry(Context &context, const std::string &key);
/// Gives back what was not fought, and rewards what was decided. Call it before a new start, for that place, and when the player
/// signs in or looks at the places again, for all.
void SettleTries(Context &context, const std::string &key = {});

/// Rewards the fight of a run, and records the gains there.
void FinishRun(Context &context, DBSchema::DBInstanceProcess &run, bool isWin);
/// Rewards a duel, and records it for both sides.
void FinishDuel(Context &context, const std::string &dungeonKey, bool isWin);

} // namespace Tavro::StandIn
