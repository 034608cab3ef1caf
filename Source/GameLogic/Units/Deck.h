#pragma once

#include "GameLogic/Skills/Skill.h"

namespace Tavro {

/// A character's loadout for a fight, as the host hands it over. Each list has four entries in the order of the slots;
/// an empty slot is an absent skill, never a missing entry.
struct Deck {
	std::string CharacterId;
	std::vector<std::shared_ptr<Skill>> ActiveSkills, RelicSkills;
	/// Uids of the relics, whose main stats go to the character; their order doesn't matter.
	std::vector<uint64_t> Relics;
	std::vector<GameLogic::SkillSlot> SkillSlots;
};

} // namespace Tavro
