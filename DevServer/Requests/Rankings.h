#pragma once

#include "DevServer/GameServer.h"

namespace Tavro::StandIn {

// Leagues follow each other, fifteen days each. Everybody whom the server knows is ranked together, in a league or not.

/// The league that has begun at this moment.
DBSchema::DBLeague MakeLeague(uint64_t startTimestamp);
/// The one that runs now, where the server has leagues, and those in which the account's characters are.
void ListLeagues(Visit &visit, const Account &account, google::protobuf::RepeatedPtrField<DBSchema::DBLeague> &leagues);
/// For a character who comes back: the payments of its league that have fallen due, and how the party's place has changed.
void OpenLeague(Visit &visit);
/// The party and its neighbours in the ranking.
void TellLeagueRanks(Visit &visit, Protocol::ResCharacterSelect &answer);

} // namespace Tavro::StandIn
