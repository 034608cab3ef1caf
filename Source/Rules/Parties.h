#pragma once

#include "Rules/Records.h"

namespace Tavro {

struct PartySlot {
	std::string UserId, CharacterId;
	/// 0 when the server doesn't tell.
	uint64_t JoinTimestamp = 0;
};
/// All four slots, empty ones included.
std::array<PartySlot, 4> GetSlots(const DBSchema::DBParty &party);
bool IsMember(const DBSchema::DBParty &party, std::string_view characterId);
int GetMemberCount(const DBSchema::DBParty &party);
bool IsCaptain(const DBSchema::DBParty &party, std::string_view characterId);
bool IsManager(const DBSchema::DBParty &party, std::string_view characterId);
/// True within four hours of joining, when leaving brings a warning.
bool JoinedJustNow(const DBSchema::DBParty &party, std::string_view characterId);

/// The party's name and description, or the defaults when it has none.
std::string GetName(const DBSchema::DBParty &party);
std::string GetDesc(const DBSchema::DBParty &party);

/// What it takes to get into a party.
enum class PartyEntry { Free, Password, Request };
PartyEntry GetEntry(const DBSchema::DBParty &party);
/// A party password is 4 to 8 UTF-16 units long, as the server counts.
bool IsPassword(std::string_view text);
/// The length for the limits on names and descriptions: non-ASCII characters count as two.
int MultiByteStringLength(std::string_view text);
constexpr int ShortestPartyName = 4, LongestPartyName = 30, ShortestPartyDesc = 2, LongestPartyDesc = 100;

/// The progress of a party activity: a level from 1 to 5, and a fraction from 0 to 1.
struct ProcessLevel {
	int Level = 0;
	float Share = 0;
};
/// Of the whole party, or of one member. Nothing for what has no levels.
ProcessLevel GetProcessLevel(GameData::PartyProcessType type, uint32_t count, bool isOfParty);

/// The roles that are already filled in a party.
struct TakenRoles {
	bool Tank = false, Dealer = false, Healer = false;
};
TakenRoles GetTakenRoles(std::span<const GameData::ClassType> members);

} // namespace Tavro
