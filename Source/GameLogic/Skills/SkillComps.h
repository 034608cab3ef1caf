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

/// One application of a component: its definition, the unit that applies it, and the skill or effect that it belongs to. It
/// exists only during the application.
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

/// Selects the entry's targets and applies its components to them. `onEvent` is the event to which an effect reacts.
bool InvokeSkillComp(const SkillCompInfo &info, Unit &owner, const SkillActor &actor, CombatLogNode &logNode,
                     CombatEventType onEvent = CombatEventType::EventNone);
/// Applies the entry's effects to the owner as auras.
bool DoApplyAura(const SkillCompInfo &info, Unit &owner, const SkillActor &actor, CombatLogNode &logNode);
/// Applies a component to each living target for which the conditions hold, as often as they say.
bool DoApply(const SkillComp &comp, std::span<Unit *const> targets, const ConditionDefs &conditions, CombatLogNode &logNode);

// Targets (Targets.cpp)

/// The targets that a selector chooses. None when there is no unit to choose from; the entry is not applied then.
std::optional<TargetList> GetTargetList(SkillTargetType type, Unit &owner, const CombatLogNode &logNode);

// Conditions (Conditions.cpp)

/// How many times a component applies under these conditions; 0 when they fail. The node must be a SkillCompLogNode or a
/// SkillActionLogNode. The result for an empty list is 0 too, so call it only when there are conditions.
int32_t CheckActive(const ConditionDefs &conditions, Unit &owner, CombatLogNode &logNode);

// Features of active components (Features.cpp)

void DoApplyPreFeature(const SkillComp &comp, ActiveSkillCompLogNode &node);
void DoApplyPostFeature(const SkillComp &comp, ActiveSkillCompLogNode &node);

// Active components (ActiveComps.cpp)

/// Makes the result node for this type of component.
SkillCompLogNode *CreateLogNode(const SkillComp &comp, Unit &target, CombatLogNode &at);
/// Applies an active component once to one target.
bool DoApplyInner(const SkillComp &comp, Unit &target, SkillCompLogNode &node);
/// The damage pipeline: hit, immunity, critical, events, barriers, death. `comp` may be none.
bool DoApplyDamage(Unit &owner, const SkillComp *comp, DamageSkillCompLogNode &node);
/// The heal pipeline.
bool DoApplyHeal(Unit &owner, const SkillComp *comp, HealSkillCompLogNode &node);

// Effects (ContinuousComps.cpp)

/// Applies an effect to a unit, or refreshes the one that it has.
bool DoApplyInner(const SkillComp &comp, Unit &target, AddContinuousLogNode &node);

// Passive components, which belong to an effect (PassiveComps.cpp)

/// Calculates its amounts for the effect that it belongs to.
void LoadPassive(PassiveSkillComp &passive, SkillEffectInst &effect);
/// Lets a passive react to an event that reached its effect; true when it did.
bool OnPassiveEvent(PassiveSkillComp &passive, SkillEffectInst &effect, CombatEventType eventType, const EventParam &param,
                    SkillEventLogNode &eventNode);
/// Adds the passive's values for one kind of enhancement; false when it has none or its conditions fail.
bool GetEnhanceValue(const PassiveSkillComp &passive, SkillEffectInst &effect, EnhanceType type, float &abs, float &plus,
                     float &minus, CombatLogNode &node);
/// The amount that a stat passive adds for each stack.
int64_t GetBaseAbsolute(const PassiveSkillComp &passive, SkillEffectInst &effect);
/// The effect's stack count for a stackable passive, else 1.
uint32_t StackCount(const PassiveSkillComp &passive, const SkillEffectInst &effect);
bool CheckImmune(const PassiveSkillComp &passive, const SkillComp *activeComp);
bool CheckImmune(const PassiveSkillComp &passive, const SkillEffectInst &effect);
bool CheckImmune(const PassiveSkillComp &passive, ImmuneType type);
/// The unit that a taunt makes the target, as long as it is a living enemy of `caster`. Target selection doesn't use it.
Unit *GetAvailableTarget(const PassiveSkillComp &taunt, const Unit &caster);

} // namespace Tavro
