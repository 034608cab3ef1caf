#pragma once

#include "Rules/Records.h"

#include <span>

namespace Tavro {

/// An expert talent, and how often it was learned.
struct ExpertTalent {
	uint64_t Uid;
	int Level;
	bool operator==(const ExpertTalent &) const = default;
};
/// In the order in which they first came; `picks` count as learned, after all others.
std::vector<ExpertTalent> GetExpertTalents(const DBSchema::DBCharacter &character, std::span<const uint64_t> picks = {});

/// The skills that a character's grades have given it, the earliest first.
std::vector<uint64_t> GetGradePassives(const DBSchema::DBCharacter &character);

/// How far a stat reaches in the chart of talents, with so many points in it: 1 is about what a character of this level and
/// grade could have put there.
float GetTalentReach(const DBSchema::DBCharacter &character, GameData::StatType stat, uint32_t points);

} // namespace Tavro
