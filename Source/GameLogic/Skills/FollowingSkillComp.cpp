/*
 * Applies two lists of component entries in order, looking up the targets anew for each single
 * definition, so an entry with three actives asks three times.
 */
#include "GameLogic/Skills/FollowingSkillComp.h"

#include "Utils/TavroCombatLog.h"

namespace Tavro {

void FollowingSkillComp::DoApplyInner(CombatLogNode &logNode) const
{
	const auto apply = [&](const SkillCompInfo &info, const SkillComp &comp) {
		// Getting no list at all is an error that skips only this definition; the ones after it
		// still run.
		if(const std::optional<TargetList> targets = GetTargetList(info.Target, Owner, logNode))
			DoApply(comp, {targets->begin(), targets->end()}, {}, logNode);
		else
			TavroCombatLog::LogError(CombatLogCategory::Skill, "Invalid ActiveSkillComp & Target: ");
	};
	for(const SkillCompInfo &info : ActiveList)
		for(const ActiveDef *active : info.Actives)
			apply(info, {.Owner = Owner, .Actor = Actor, .Active = active});
	for(const SkillCompInfo &info : EffectList)
		for(const EffectDef *effect : info.Effects)
			apply(info, {.Owner = Owner, .Actor = Actor, .Effect = effect});
}

} // namespace Tavro
