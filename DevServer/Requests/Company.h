#pragma once

#include "DevServer/GameServer.h"
#include "GameLogic/Log/PartyLog.h"

// Social actions between players, shared by the request handlers and the bots (`Neighbours`).

namespace Tavro::StandIn {

/// Sets up a new character: class skills, starting equipment, adventure progress and a party of its own.
void Outfit(Context &context, Hero &hero);

/// Moves the hero from its former party into this one. Refuses when the party is full or no longer exists.
void Admit(GameServer &server, Hero &hero, const std::string &partyId);
/// Moves the hero out of the party into a new one of its own.
void Leave(GameServer &server, Hero &hero, PartyLogType how = PartyLogType::PartyLeave);
/// An invitation and a join request. Both refuse a duplicate, and the latter refuses a hero who has companions.
const DBSchema::DBPartyInvite &Invite(Ledger &ledger, Hero &hero, const std::string &partyId);
const DBSchema::DBPartyRequest &Apply(Ledger &ledger, Hero &hero, const std::string &partyId);
/// Adds to a progress counter of the party and of the member.
void CountProcess(Hero &hero, GameData::PartyProcessType type, uint32_t count = 1);

/// Sets the state of one side's friend record: "request" for the sender, "requested" for the receiver, then "friend".
DBSchema::DBFriend &SetFriend(Ledger &ledger, Hero &hero, const Hero &other, const std::string &state);
/// Resets the record's daily presents on a new day.
void BeginPresentDay(DBSchema::DBFriend &record);
/// Stores a copy of the note for each side, and returns the sender's.
const DBSchema::DBNote &SendNote(Ledger &ledger, Hero &sender, Hero &receiver, const std::string &message);

} // namespace Tavro::StandIn
