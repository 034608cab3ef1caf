#pragma once

#include "GameLogic/Units/PartyUnit.h"

namespace Tavro {

/// A companion that fills an empty place of the party, with skills that mirror those of a member.
class Npc : public PartyUnit {
public:
	/// `kind` is Npc, NpcTutorial or NpcArena.
	explicit Npc(Tavro::Dungeon &dungeon, ObjectClass kind = ObjectClass::Npc) : PartyUnit(dungeon, kind) {}

	/// Set the level first. Loading again replaces everything, also the skills.
	bool Load(uint64_t uid);
	/// The base stats of another level.
	void UpdateLevel(uint32_t level);
	/// Gives it, for each of a character's skills, its own skill of the same attribute.
	void SetSkills(const std::vector<uint64_t> &charSkillUids);

	std::string Name() const override;

private:
	static constexpr CombatErrorLog<CombatLogCategory::NPC> LogError{};

	/// False when there is no such item. An item without an active skill adds nothing.
	bool AddSkillOf(uint64_t skillItemUid);
};

} // namespace Tavro
