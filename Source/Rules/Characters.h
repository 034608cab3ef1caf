#pragma once

#include "Rules/Prices.h"
#include "Rules/Records.h"

namespace Tavro {

/// The worn piece's id; empty for an empty slot.
const std::string &GetWornId(const DBSchema::DBCharacter &character, GameData::EquipType slot);
bool IsWorn(const DBSchema::DBCharacter &character, std::string_view equipId);

/// The model and portrait of a character at a grade. Logs an error and returns null when the data has none.
const GameData::ArtModelInfoSpec *GetCharacterModel(uint64_t characterUid, int32_t grade);

bool IsAtMaxLevel(const DBSchema::DBCharacter &character);

/// The stat from level and talent points, without equipment.
uint32_t GetBaseStat(const DBSchema::DBCharacter &character, GameData::StatType stat);

/// The common talent points that a stat has got.
int GetTalentPoints(const DBSchema::DBCharacter &character, GameData::StatType stat);
/// The total of spent talent points. Those in attack speed were free, so they do not count.
int GetSpentTalentPoints(const DBSchema::DBCharacter &character);
/// The price of a talent reset; the first few are free.
struct TalentResetPrice {
	bool IsFree = false;
	/// Null while it is free, and when the data has no price.
	const PriceList *Price = nullptr;
};
/// `kind` is "common" or "expert".
TalentResetPrice GetTalentResetPrice(std::string_view kind, int resetCount);

/// How many pieces of a grade the character has forged this week.
uint32_t GetCraftCount(const DBSchema::DBCharacter &character, GameData::EquipGradeType grade);

struct Presence {
	/// "Online", "just now", or how long the character has been away.
	std::string Text;
	bool IsOnline = false;
};
/// From a character's `active` and `activeTimestamp`.
Presence GetPresence(bool isActive, uint64_t activeTimestamp);

/// Whether something that a guide leads through ("equipEnhance", "exploration"...) is still to be done for the first
/// time.
bool IsFirstTime(const DBSchema::DBCharacter &character, std::string_view action);

} // namespace Tavro
