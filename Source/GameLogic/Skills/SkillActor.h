#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"

namespace Tavro {

class SkillEffectInst;

/// What a component needs to know about the skill or the effect that applies it. Effects can outlive their skill, so each has
/// a copy.
struct SkillActor {
	/// The uid that all levels of the skill share, and that of this level.
	uint64_t SkillBaseUid = 0, SkillUid = 0;
	Tavro::SkillType SkillType = Tavro::SkillType::None;
	/// Skill or SkillContinuous.
	SkillActorType ActorType = SkillActorType::None;
	GameData::SkillAttributeType AttributeType = {};
	uint32_t Level = 0, Mastery = 0;
	/// Set when an effect applies the component.
	SkillEffectInst *Effect = nullptr;

	/// The effect's stacks; 1 for a skill.
	uint32_t StackCount() const;
};

} // namespace Tavro
