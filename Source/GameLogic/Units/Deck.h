#pragma once

#include "GameLogic/Skills/Skill.h"

namespace Tavro {

/// A character's loadout for a fight, provided by the host. The lists have four entries, one for each slot; an empty slot has
/// a null skill.
struct Deck {
	std::string CharacterId;
	std::vector<std::shared_ptr<Skill>> ActiveSkills, RelicSkills;
	/// Uids of the relics, whose main stats are added to the character's; in any order.
	std::vector<uint64_t> Relics;
	std::vector<GameLogic::SkillSlot> SkillSlots;
};

} // namespace Tavro
