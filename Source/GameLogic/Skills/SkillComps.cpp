/*
 * Turns one entry of a skill or an effect into applications on units. InvokeSkillComp selects the
 * targets once and builds a short-lived SkillComp for each active and effect definition of the
 * entry. DoApply then walks the targets, checks the conditions and hands each application to the
 * DoApplyInner overload for its kind. The log nodes do more than record: GetTargetList reads the
 * targets from them, and ActiveCount in the result node drives the inner loop.
 */
#include "GameLogic/Skills/SkillComps.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/TavroException.h"

namespace Tavro {

int64_t SkillComp::BaseAmount() const
{
	// An active that gives 100 at this level gives 300 from an effect with 3 stacks, provided that
	// both are stackable. A skill has no effect and counts as 1 stack.
	const int64_t amount =
	    CalcBaseAmount(Active->BaseAmount, Active->LevelModifier, Actor.Level, Owner.Dungeon.Defs().Config().SkillActiveFactor);
	return Active->Stackable ? amount * Actor.StackCount() : amount;
}

float SkillComp::BaseFactor() const
{
	const CombatConfig &config = Owner.Dungeon.Defs().Config();
	const float factor =
	    CalcBasePercent(Active->ApFactor, Actor.Mastery, Actor.Level, config.MasteryIncreasePercent, config.MasteryLevel);
	return Active->Stackable ? factor * float(Actor.StackCount()) : factor;
}

bool InvokeSkillComp(const SkillCompInfo &info, Unit &owner, const SkillActor &actor, CombatLogNode &logNode,
                     CombatEventType onEvent)
{
	const std::optional<TargetList> targets = GetTargetList(info.Target, owner, logNode);
	if(!targets)
		return false;
	// The span only refers to the list inside `targets`, which therefore has to live until the
	// last application.
	const std::span<Unit *const> units(targets->begin(), targets->end());
	const auto apply = [&](SkillComp comp) {
		comp.IgnoreEvent = onEvent != CombatEventType::EventNone;
		comp.IgnoreCritical = comp.Active && onEvent == CombatEventType::OnSkillEffectTick;
		const bool isApplied = DoApply(comp, units, info.Conditions, logNode);
		if(isApplied || info.SkillCompType != SkillCompType::Continuous)
			logNode.AddDetailLog("Invoke {0}SkillComp : {1}", comp.Active ? "Active" : "Continuous", comp.Name());
		return isApplied;
	};
	if(info.SkillCompType == SkillCompType::Array)
		logNode.AddDetailLog("Invoke ArraySkillComp ");
	bool isApplied = false;
	// `|=` doesn't short-circuit, so a later component is applied even when an earlier one has
	// succeeded.
	for(const ActiveDef *active : info.Actives)
		isApplied |= apply({.Owner = owner, .Actor = actor, .Active = active});
	for(const EffectDef *effect : info.Effects)
		isApplied |= apply({.Owner = owner, .Actor = actor, .Effect = effect});
	// Only an entry with a single effect reports failure; actives and arrays always count as invoked.
	return isApplied || info.SkillCompType != SkillCompType::Continuous;
}

bool DoApply(const SkillComp &comp, std::span<Unit *const> targets, const ConditionDefs &conditions, CombatLogNode &logNode)
{
	Dungeon &dungeon = comp.Owner.Dungeon;
	// The count is kept in the dungeon, so nested calls, such as an effect's reaction to an event,
	// add to the same total. This ends a chain of components that keep triggering each other.
	if(++dungeon.DoApplyCallCount > Dungeon::MostApplications)
		throw TavroException("Too Many CallCount[{0}] in Dungeon[{1}] / CharacterId[{2}] / Uid[{3}] / ParentUid[{4}]",
		                     dungeon.DoApplyCallCount, dungeon.DungeonType, comp.Owner.DbId, comp.Uid(), comp.Actor.SkillUid);
	const TavroStackTrace trace(dungeon);
	if(!trace.IsValid()) {
		TavroCombatLog::LogFatal(CombatLogCategory::DungeonStackOverFlow, "StackOverflow skillComp {0}", comp.Uid());
		return false;
	}

	// Counts the selected units, including the dead ones that the loop skips.
	logNode.TargetCount = int32_t(targets.size());
	bool isApplied = false;
	SkillCompLogNode *node = nullptr;
	for(Unit *target : targets) {
		if(!target->IsLive())
			continue;
		// Without IsEachTarget an active shares one node: of 3 living targets, the first makes it
		// and the other two reuse it. An effect gets a new node for each target.
		const bool isNew = !node || !comp.Active || comp.Active->IsEachTarget;
		if(isNew)
			node = CreateLogNode(comp, *target, logNode);
		node->SetParent(&logNode);
		if(const auto *parent = node->IsRecordingDetails() ? logNode.As<SkillActorLogNode>() : nullptr)
			node->AddDetailLog("SkillComp {0} to {1} invoked by {2}", comp.Name(), target->Name(), parent->GetName());
		if(!conditions.empty()) {
			const int32_t count = CheckActive(conditions, comp.Owner, *node);
			if(count <= 0)
				continue;
			node->ActiveCount = count;
		}
		// A component may change how often it applies.
		for(int32_t i = 0; i < node->ActiveCount; ++i) {
			const bool isOk =
			    comp.Active ? DoApplyInner(comp, *target, *node) : DoApplyInner(comp, *target, *node->As<AddContinuousLogNode>());
			if(isOk && isNew)
				logNode.AddChild(*node);
			isApplied |= isOk;
		}
	}
	return isApplied;
}

} // namespace Tavro
