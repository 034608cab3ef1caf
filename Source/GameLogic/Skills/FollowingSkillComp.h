#pragma once

#include "GameLogic/Skills/SkillComps.h"

namespace Tavro {

/// Entries that are applied one after the other as a follow-up, each to its own targets and without its conditions.
/// No component type of the game data makes one.
struct FollowingSkillComp {
	Unit &Owner;
	const SkillActor &Actor;
	std::vector<SkillCompInfo> ActiveList = {}, EffectList = {};

	/// Applies the active entries, then the effects.
	void DoApplyInner(CombatLogNode &logNode) const;
};

} // namespace Tavro
