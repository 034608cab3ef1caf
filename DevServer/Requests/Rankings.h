#pragma once

#include "DevServer/GameServer.h"

namespace Tavro::StandIn {

// Leagues run back to back, fifteen days each. All characters are ranked together, in a league or not.

/// Creates the record of the league that starts at this time.
DBSchema::DBLeague MakeLeague(uint64_t startTimestamp);
/// Lists the running league (if leagues are enabled) and the leagues of the account's characters.
void ListLeagues(Visit &visit, const Account &account, google::protobuf::RepeatedPtrField<DBSchema::DBLeague> &leagues);
/// On selecting a character: reports the league rewards that are due, and the change of the party's rank.
void OpenLeague(Visit &visit);
/// Adds the party's rank and the adjacent ranks to the answer.
void TellLeagueRanks(Visit &visit, Protocol::ResCharacterSelect &answer);

} // namespace Tavro::StandIn
