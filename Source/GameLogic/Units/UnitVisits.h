#pragma once

// Unit.h includes this: the visits that every question about effects is made of, at the cost of a loop.

#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

template <class F> void Unit::VisitEffects(F &&visit)
{
	const auto one = [&](SkillEffectInst *effect) {
		if(effect->ActsOn(*this))
			visit(*effect);
	};
	for(size_t i = 0; i < ContinuousList.size(); ++i)
		one(ContinuousList[i]);
	Dungeon.DoUnitAction([&](Unit &other) {
		if(&other == this)
			return;
		for(size_t i = 0; i < other.ContinuousList.size(); ++i)
			if(other.ContinuousList[i]->IsAura())
				one(other.ContinuousList[i]);
		for(size_t i = 0; i < other.RelicPreContinuousList.size(); ++i)
			one(other.RelicPreContinuousList[i]);
		for(size_t i = 0; i < other.RelicPostContinuousList.size(); ++i)
			one(other.RelicPostContinuousList[i]);
	});
	// A relic's effect counts for its own character only while a skill is under way.
	const auto relic = [&](SkillEffectInst *effect) {
		if(CurAction && CurAction->Def.Type != SkillType::Relic)
			one(effect);
	};
	for(size_t i = 0; i < RelicPreContinuousList.size(); ++i)
		relic(RelicPreContinuousList[i]);
	for(size_t i = 0; i < RelicPostContinuousList.size(); ++i)
		relic(RelicPostContinuousList[i]);
}

template <class F> void Unit::VisitPassives(PassiveSkillCompType type, F &&visit)
{
	const uint32_t bit = PassiveBit(type);
	VisitEffects([&](SkillEffectInst &effect) {
		if(effect.Def->PassiveKinds & bit)
			for(PassiveSkillComp &passive : effect.PassiveList)
				if(passive.Def->Type == type)
					visit(passive, effect);
	});
}

} // namespace Tavro
