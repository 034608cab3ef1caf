/*
 * Puts lasting effects on units, in two ways. DoApplyInner renews an effect the target already has
 * or attaches a new one, then raises the apply event. DoApplyAura attaches one instance to the
 * owner and records the ids of the units it covers.
 */
#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

bool DoApplyInner(const SkillComp &comp, Unit &target, AddContinuousLogNode &node)
{
	const EffectDef &def = *comp.Effect;
	// Runs last on both paths, so handlers of the event see the final stacks and duration.
	const auto apply = [&node](SkillEffectInst &effect) {
		effect.OnEvent(CombatEventType::OnSkillEffectApply, EventParam::OfEffect(effect), node);
		return true;
	};
	// With IsUniqueInUnit set the search is skipped, and a new instance is created even if the
	// target holds the same Uid.
	if(!def.IsUniqueInUnit)
		for(size_t i = 0; i < target.ContinuousList.size(); ++i) {
			SkillEffectInst &effect = *target.ContinuousList[i];
			if(effect.Uid() != def.Uid)
				continue;
			// True here means handled, not applied: stacks, duration and event are all skipped.
			if(target.ApplyImmune(effect, &node))
				return true;
			if(def.Stackable) {
				effect.DoStack(int32_t(def.InitStack));
				target.IsUpdatedEffect();
			}
			effect.SetDurationBigger(def.Duration);
			node.AddDetailLog("Stack Existed Continuous {0}/{1}:{2}", effect.StackCount() + def.InitStack, def.MaxStack,
			                  def.Duration);
			return apply(effect);
		}

	SkillEffectInst &effect = SkillEffectInst::Create(def, SkillEffectInstType::Standard, comp.Owner, target, comp.Actor);
	// The immunity test needs an instance, so one is created first. If refused it was never
	// attached, and must be retired here.
	if(target.ApplyImmune(effect, &node)) {
		target.Dungeon.Effects.Retire(effect);
		return true;
	}
	effect.SetDuration(def.Duration);
	node.AddDetailLog("Insert Continuous {0}/{1}:{2}", effect.StackCount(), def.MaxStack, def.Duration);
	target.ApplySkillEffect(effect, node);
	effect.OnDoApply(node);
	return apply(effect);
}

bool DoApplyAura(const SkillCompInfo &info, Unit &owner, const SkillActor &actor, CombatLogNode &logNode)
{
	// Info must hold at least one effect; only the first is used.
	const SkillComp comp = {.Owner = owner, .Actor = actor, .Effect = info.Effects[0]};
	SkillCompLogNode &node = *CreateLogNode(comp, owner, logNode);
	const auto type = actor.SkillType == SkillType::Relic ? SkillEffectInstType::Relic : SkillEffectInstType::Aura;
	SkillEffectInst &aura = SkillEffectInst::Create(*comp.Effect, type, owner, owner, actor);
	aura.SetDuration(0);
	owner.ApplySkillEffect(aura, node);
	node.AddDetailLog("Insert Continuous {0}/{1}:{2}", aura.StackCount(), aura.Def->MaxStack, aura.Def->Duration);
	logNode.AddChild(node);

	// The members are chosen once: units that appear later are not affected.
	if(const std::optional<TargetList> members = GetTargetList(info.Target, owner, logNode)) {
		for(const Unit *member : *members)
			aura.Members.push_back(member->ObjectId);
		// Set even when no member was found, so an empty choice differs from no choice.
		aura.HasMemberList = true;
		aura.OnDoApply(node);
	}
	else
		TavroCombatLog::LogError(CombatLogCategory::Skill, "Get target aura error in OnDoApply.");
	logNode.AddDetailLog("Invoke ContinuousSkillComp : {0}", comp.Name());
	return true;
}

} // namespace Tavro
