#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

/// An invisible unit that never acts. It owns the passive skills that apply to a whole dungeon: affixes, party buffs and
/// buffs granted from outside the fight.
class InvisibleStructure : public Unit {
public:
	explicit InvisibleStructure(Tavro::Dungeon &dungeon) : Unit(dungeon, ObjectClass::InvisibleStructure) {}

	/// Set the level first. Throws when the structure is loaded already.
	bool Load(uint64_t uid);
	/// `timestamps` are the ends of external skills, in epoch milliseconds. Skills beyond its end have none.
	void UpdateSkills(std::span<const uint64_t> skillUids, std::span<const uint64_t> timestamps = {});
	bool AddSkill(uint64_t skillUid, uint64_t timestamp);
	/// Adds a skill in the middle of a fight and sends it the event at once.
	bool AddSkillAndTriggerEvent(uint64_t skillUid, CombatLogNode &logNode, CombatEventType eventType);
	bool RemoveSkill(uint64_t skillUid);

	void Tick(uint64_t deltaTime, TickLogNode &tick) override { TickEffects(deltaTime, tick); }
};

} // namespace Tavro
