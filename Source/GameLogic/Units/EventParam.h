#pragma once

#include "GameLogic/Enums.h"

namespace Tavro {

struct SkillComp;
struct SkillActor;
class SkillEffectInst;
class Unit;

/// The group of an event, by its number. The markers 200, 300 and 400 belong to none.
constexpr CombatEventCategory GetCombatEventCategory(CombatEventType eventType)
{
	const auto value = int32_t(eventType);
	if(value <= 0 || value == 200 || value == 300 || value == 400)
		return CombatEventCategory::None;
	if(value < 300)
		return value < 200 ? CombatEventCategory::Rule : CombatEventCategory::Unit;
	return value < 400 ? CombatEventCategory::Action : CombatEventCategory::Effect;
}

/// The arguments of a combat event: the units involved, and the skill, component or effect that raised it.
struct EventParam {
	CombatEventCategory EventCategory = CombatEventCategory::None;
	Unit *Owner = nullptr, *Caster = nullptr, *Target = nullptr;
	/// The skill or effect behind the event.
	const SkillActor *Actor = nullptr;
	/// The component, when a component raised it.
	const SkillComp *Comp = nullptr;
	SkillEffectInst *EffectInst = nullptr;

	static EventParam OfUnit(Unit &unit) { return {CombatEventCategory::Unit, &unit, &unit, &unit}; }
	static EventParam OfEffect(SkillEffectInst &effect);
};

} // namespace Tavro
