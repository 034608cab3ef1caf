#pragma once

#include "DevServer/GameServer.h"

// What players do with each other. Requests lead here, and so does what the neighbours do by themselves.

namespace Tavro::StandIn {

/// Everything that a character is born with: the skills of its class, something to wear, a place on the road and a party
/// of its own.
void Outfit(Visit &visit, Hero &hero);

/// Out of the former party, into this one. Refuses when it is full or no more.
void Admit(GameServer &server, Hero &hero, const std::string &partyId);
/// Both refuse a second time.
const DBSchema::DBPartyInvite &Invite(Ledger &ledger, Hero &hero, const std::string &partyId);
const DBSchema::DBPartyRequest &Apply(Ledger &ledger, Hero &hero, const std::string &partyId);
/// Counts for the party and for the member who did it.
void CountProcess(Hero &hero, GameData::PartyProcessType type, uint32_t count = 1);

/// Both sides have a record of it: "request" for who asked, "requested" for who may accept, then "friend".
DBSchema::DBFriend &SetFriend(Ledger &ledger, Hero &hero, const Hero &other, const std::string &state);
/// Yesterday's presents are forgotten.
void BeginPresentDay(DBSchema::DBFriend &record);
/// Each side keeps a copy; this is the sender's.
const DBSchema::DBNote &SendNote(Ledger &ledger, Hero &sender, Hero &receiver, const std::string &message);

} // namespace Tavro::StandIn
