#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"

namespace Tavro {

class SkillEffectInst;

/// What a component asks of the skill or the effect that it belongs to. An effect outlives the skill that made it,
/// so it has a copy of its own.
struct SkillActor {
	/// The skill's level-independent uid, and its own.
	uint64_t SkillBaseUid = 0, SkillUid = 0;
	Tavro::SkillType SkillType = Tavro::SkillType::None;
	/// Skill or SkillContinuous.
	SkillActorType ActorType = SkillActorType::None;
	GameData::SkillAttributeType AttributeType = {};
	uint32_t Level = 0, Mastery = 0;
	/// The effect, when it is one.
	SkillEffectInst *Effect = nullptr;

	/// A skill counts once, an effect as often as it is stacked.
	uint32_t StackCount() const;
};

} // namespace Tavro
