#pragma once

#include "Rules/Records.h"

namespace Tavro {

struct PartySlot {
	std::string UserId, CharacterId;
	/// 0 when the server doesn't tell.
	uint64_t JoinTimestamp = 0;
};
/// All four, free ones included.
std::array<PartySlot, 4> GetSlots(const DBSchema::DBParty &party);
bool IsMember(const DBSchema::DBParty &party, std::string_view characterId);
int GetMemberCount(const DBSchema::DBParty &party);
bool IsCaptain(const DBSchema::DBParty &party, std::string_view characterId);
bool IsManager(const DBSchema::DBParty &party, std::string_view characterId);
/// Who leaves again within four hours is warned.
bool JoinedJustNow(const DBSchema::DBParty &party, std::string_view characterId);

/// What a party that was given none is called, and says of itself.
std::string GetName(const DBSchema::DBParty &party);
std::string GetDesc(const DBSchema::DBParty &party);

/// What it takes to get into a party.
enum class PartyEntry { Free, Password, Request };
PartyEntry GetEntry(const DBSchema::DBParty &party);
/// Counted in the units of the server: 4 to 8 of UTF-16.
bool IsPassword(std::string_view text);
/// How long names and descriptions count as: what is beyond ASCII takes two.
int MultiByteStringLength(std::string_view text);
constexpr int ShortestPartyName = 4, LongestPartyName = 30, ShortestPartyDesc = 2, LongestPartyDesc = 100;

/// How much has been done of something that a party does together: a level from 1 to 5, and a bar from 0 to 1.
struct ProcessLevel {
	int Level = 0;
	float Share = 0;
};
/// Of the whole party, or of one member. Nothing for what has no levels.
ProcessLevel GetProcessLevel(GameData::PartyProcessType type, uint32_t count, bool isOfParty);

/// The roles that a party has no use for any more.
struct TakenRoles {
	bool Tank = false, Dealer = false, Healer = false;
};
TakenRoles GetTakenRoles(std::span<const GameData::ClassType> members);

} // namespace Tavro
