#pragma once

#include "Rules/Records.h"

namespace Tavro {

// What a character takes into a fight: four skills, the slots they sit in and the relics bound to them.

/// Of two copies of one skill: the higher level wins, then the higher grade.
bool Outranks(const DBSchema::DBSkill &a, const DBSchema::DBSkill &b);
/// The best of a character's copies of one skill: the one that loadouts mean, that is marked as new and that is never
/// used up. Null when there is none.
const DBSchema::DBSkill *GetTopSkill(const Records<DBSchema::DBSkill> &skills, uint64_t baseUid);

/// A loadout as it is stored: skills and relics by their base uid, slots by their id. 0 and "" mean empty.
struct LoadoutNames {
	std::array<uint64_t, 4> SkillUids{}, RelicUids{};
	std::array<std::string, 4> SlotIds;
	bool operator==(const LoadoutNames &) const = default;
};
/// A character's place in a formation: that of a party, of the character's own party, of the arena's attack or defence
/// (they are built alike). Nothing when it has none there.
std::optional<LoadoutNames> GetNames(const google::protobuf::Message &formation, std::string_view characterId);
LoadoutNames GetNames(const DBSchema::DBCharacterSetting &own);
/// A preset has no slots: loading it leaves them unchanged.
LoadoutNames GetNames(const DBSchema::DBCharacterPreset &preset);

/// A loadout resolved to the character's records; null where it does not own one.
struct Loadout {
	std::array<const DBSchema::DBSkill *, 4> Skills{};
	std::array<const DBSchema::DBSkillSlot *, 4> Slots{};
	std::array<const DBSchema::DBRelic *, 4> Relics{};
};
Loadout FindLoadout(const LoadoutNames &names, const Records<DBSchema::DBSkill> &skills,
                    const Records<DBSchema::DBSkillSlot> &slots, const Records<DBSchema::DBRelic> &relics);

/// The name offered for a new preset on a button counted from 1: "Preset 3", or "Preset 3 (2)" when it is taken.
std::string DefaultPresetName(const Records<DBSchema::DBCharacterPreset> &presets, int button);

/// What a slot's mastery does for a skill.
struct Mastery {
	/// What the slot could add to a skill's factors, rounded to two decimals.
	float Percent = 0;
	/// What it adds to a skill of this level.
	float RealPercent = 0;
	/// The levels that the skill lacks for the full bonus.
	uint32_t MissingLevels = 0;
};
Mastery GetMastery(const DBSchema::DBSkillSlot &slot, uint32_t skillLevel);

} // namespace Tavro
