#pragma once

#include "GameLogic/Enums.h"

namespace Tavro {

struct SkillComp;
struct SkillActor;
class SkillEffectInst;
class Unit;

/// What travels with a combat event: whose doing it is, who acted, on whom, and with what.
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
