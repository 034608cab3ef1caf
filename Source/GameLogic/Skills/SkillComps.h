#pragma once

#include "GameLogic/Definitions.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Skills/SkillActor.h"
#include "GameLogic/SmallList.h"

#include <optional>
#include <span>

namespace Tavro {

struct EventParam;
struct PassiveSkillComp;
class SkillEffectInst;
class Unit;

using TargetList = SmallList<Unit *, 12>;

/// A component as one skill or effect applies it: the definition, who applies it and for what. It exists only while it
/// is applied.
struct SkillComp {
	Unit &Owner;
	const SkillActor &Actor;
	/// Exactly one of these is set.
	const ActiveDef *Active = nullptr;
	const EffectDef *Effect = nullptr;
	const PassiveDef *Passive = nullptr;
	/// Set when an effect applies the component in reaction to an event.
	bool IgnoreEvent = false, IgnoreCritical = false;

	uint64_t Uid() const { return Active ? Active->Uid : Effect ? Effect->Uid : Passive->Uid; }
	const std::string &Name() const { return Active ? Active->Name : Effect ? Effect->Name : Passive->Name; }
	/// An active component's amount at the actor's level, and its factor at the actor's mastery, times its stacks.
	int64_t BaseAmount() const;
	float BaseFactor() const;
};

// Entries, and the one loop that applies a component (SkillComps.cpp)

/// Picks the entry's targets and applies its components to them. `onEvent` tells which event an effect answers.
bool InvokeSkillComp(const SkillCompInfo &info, Unit &owner, const SkillActor &actor, CombatLogNode &logNode,
                     CombatEventType onEvent = CombatEventType::EventNone);
/// Lays the entry's effects on the owner as auras.
bool DoApplyAura(const SkillCompInfo &info, Unit &owner, const SkillActor &actor, CombatLogNode &logNode);
/// Applies a component to each living target for which the conditions hold, as often as they say.
bool DoApply(const SkillComp &comp, std::span<Unit *const> targets, const ConditionDefs &conditions, CombatLogNode &logNode);

// Whom a component is for (Targets.cpp)

/// None when there is nobody to choose from, which skips the application; an empty list applies to nobody.
std::optional<TargetList> GetTargetList(SkillTargetType type, Unit &owner, const CombatLogNode &logNode);

// On what conditions (Conditions.cpp)

/// How often something applies: 0 for not at all. The node is a SkillCompLogNode or a SkillActionLogNode; conditions
/// never hold on others. An empty list says 0 too: ask it only when there are conditions.
int32_t CheckActive(const ConditionDefs &conditions, Unit &owner, CombatLogNode &logNode);

// Features of active components (Features.cpp)

void DoApplyPreFeature(const SkillComp &comp, ActiveSkillCompLogNode &node);
void DoApplyPostFeature(const SkillComp &comp, ActiveSkillCompLogNode &node);

// What active components do (ActiveComps.cpp)

/// The kind's own result node.
SkillCompLogNode *CreateLogNode(const SkillComp &comp, Unit &target, CombatLogNode &at);
/// Applies an active component once to one target.
bool DoApplyInner(const SkillComp &comp, Unit &target, SkillCompLogNode &node);
/// The damage pipeline: hit, immunity, critical, events, barriers, death. `comp` may be none.
bool DoApplyDamage(Unit &owner, const SkillComp *comp, DamageSkillCompLogNode &node);
/// The heal pipeline.
bool DoApplyHeal(Unit &owner, const SkillComp *comp, HealSkillCompLogNode &node);

// Effects (ContinuousComps.cpp)

/// Lays an effect on a unit, or refreshes the one that is there.
bool DoApplyInner(const SkillComp &comp, Unit &target, AddContinuousLogNode &node);

// Passive components, which belong to an effect (PassiveComps.cpp)

/// Scales it for the effect that it belongs to.
void LoadPassive(PassiveSkillComp &passive, SkillEffectInst &effect);
/// The reaction of a passive to an event that reached its effect; whether it did something.
bool OnPassiveEvent(PassiveSkillComp &passive, SkillEffectInst &effect, CombatEventType eventType, const EventParam &param,
                    SkillEventLogNode &eventNode);
/// Adds the passive's values for one kind of enhancement; false when it has none or its conditions fail.
bool GetEnhanceValue(const PassiveSkillComp &passive, SkillEffectInst &effect, EnhanceType type, float &abs, float &plus,
                     float &minus, CombatLogNode &node);
/// What a stat passive adds, for each of its stacks.
int64_t GetBaseAbsolute(const PassiveSkillComp &passive, SkillEffectInst &effect);
/// The effect's stack count for a stackable passive, else 1.
uint32_t StackCount(const PassiveSkillComp &passive, const SkillEffectInst &effect);
bool CheckImmune(const PassiveSkillComp &passive, const SkillComp *activeComp);
bool CheckImmune(const PassiveSkillComp &passive, const SkillEffectInst &effect);
bool CheckImmune(const PassiveSkillComp &passive, ImmuneType type);
/// The unit that taunts, as long as it is an enemy of this one and lives. Selectors don't ask for it.
Unit *GetAvailableTarget(const PassiveSkillComp &taunt, const Unit &caster);

} // namespace Tavro
