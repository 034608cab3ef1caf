/*
 * Evaluates a list of conditions against a combat log node and returns a strength rather than a
 * plain yes or no: 0 means not met, 1 is a plain match, and a countable condition can give more.
 * CheckActive picks a Check overload by the kind of node. For a component node, dungeon and skill
 * conditions are answered at once, and the rest first find a unit through Criteria and go on to
 * CheckUnit. Nothing is stored between calls.
 */
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

namespace {

/// A cast or a channel is an active skill too.
bool IsSkillType(SkillType wanted, SkillType type)
{
	// The widening goes one way: wanting Active accepts Casting, but wanting Casting does not
	// accept Active.
	return wanted == SkillType::None || wanted == type ||
	       (wanted == SkillType::Active && (type == SkillType::Casting || type == SkillType::Channeling));
}

/// Whether the skill whose use set this off hit or healed critically.
bool CheckCritical(const ConditionDef &condition, const SkillCompLogNode &node)
{
	// The walk goes up two levels, from the component to its OnSkill event and on to the action,
	// whose children hold the damage and heal results.
	const auto *event = node.Parent ? node.Parent->As<SkillEventLogNode>() : nullptr;
	const auto *action = event && event->EventType == CombatEventType::OnSkill && event->Parent
	                         ? event->Parent->As<SkillActionLogNode>()
	                         : nullptr;
	if(!action) {
		TavroCombatLog::LogError(CombatLogCategory::Skill, "invalid parent logNode in CheckCriticalConditionComp");
		return false;
	}
	// The range is tested before the value is used as a result type, so a bad record fails with a
	// log entry.
	if(condition.Value < 0 || condition.Value > GameData::SkillResult_Heal) {
		TavroCombatLog::LogError(CombatLogCategory::Skill, "invalid condition params[{0}] for {1}",
		                         GameData::SkillResultType(condition.Value), GameDataManager::GetStrByUid(condition.Uid));
		return false;
	}
	// One critical child is enough, and no children means false. SkillResult_Damage ignores heals,
	// SkillResult_Heal ignores damage, and other values in range accept either.
	return std::any_of(action->Childs.begin(), action->Childs.end(), [&condition](const CombatLogNode *child) {
		const auto *damage = child->As<DamageSkillCompLogNode>();
		const auto *heal = child->As<HealSkillCompLogNode>();
		return (damage && damage->IsCritical && condition.Value != GameData::SkillResult_Heal) ||
		       (heal && heal->IsCritical && condition.Value != GameData::SkillResult_Damage);
	});
}

// Whether the chosen attribute is the unit's strongest or weakest from Fire to Shadow. Ties pass:
// with powers 30, 30 and 10, both 30s count as Highest.
bool CheckAttributePower(const ConditionDef &condition, const Unit &unit)
{
	// No attribute means no restriction, so this passes before Select is looked at.
	if(condition.Value == GameData::SAT_None)
		return true;
	const uint32_t power = unit.GetAttributePower(GameData::SkillAttributeType(condition.Value));
	for(int i = GameData::SAT_Fire; i <= GameData::SAT_Shadow; ++i) {
		const uint32_t other = unit.GetAttributePower(GameData::SkillAttributeType(i));
		// Anything but Highest is compared as lowest here; the final return then rejects None.
		if(condition.Select == SelectCriteriaType::Highest ? power < other : power > other)
			return false;
	}
	return condition.Select != SelectCriteriaType::None;
}

/// The stacks of the unit's effects that pass all filters.
int32_t CountContinuous(const ConditionDef &condition, const Unit &owner, const Unit &unit)
{
	uint32_t count = 0;
	for(const SkillEffectInst *effect : unit.ContinuousList) {
		const EffectDef &def = *effect->Def;
		const bool isSelf = condition.Type == ConditionCompType::CheckContinuousSelf;
		// CheckContinuousSelf looks only at whether the unit cast the effect on itself and skips
		// the other filters. Elsewhere an unset filter lets everything through. IsDispel filters
		// on both True and False, while IsOwner filters on True alone.
		if(isSelf ? effect->Caster == &unit
		          : (condition.BenefitType == ContinuousBenefitType::None || condition.BenefitType == def.BenefitType) &&
		                (condition.GroupType == ContinuousGroupType::None || condition.GroupType == def.GroupType) &&
		                (condition.Value == GameData::SAT_None || condition.Value == effect->Actor.AttributeType) &&
		                (!condition.WantedUid || condition.WantedUid == def.Uid) &&
		                (condition.IsDispel == ContinuousDispelType::None ||
		                 def.IsDispel == (condition.IsDispel == ContinuousDispelType::True)) &&
		                (condition.IsOwner != ContinuousDispelType::True || effect->Caster == &owner))
			count += effect->StackCount();
	}
	// Effects with 2 and 3 stacks give 5 when Countable, otherwise 1.
	return condition.Countable ? int32_t(count) : count > 0;
}

// Conditions about one unit. The owner is passed along only so that effects can be matched to
// their caster.
int32_t CheckUnit(const ConditionDef &condition, Unit &owner, Unit &unit)
{
	const int32_t value = condition.Value;
	switch(condition.Type) {
	case ConditionCompType::RoleType:
		return !value || value == unit.RoleType;
	case ConditionCompType::ClassType:
		return !value || value == unit.ClassType;
	case ConditionCompType::CurHPPercent: {
		const float rate = unit.CurHPRate();
		// Under and Over both include the limit itself.
		return condition.Compare == CompareCriteriaType::Under  ? rate <= condition.Percent
		       : condition.Compare == CompareCriteriaType::Over ? rate >= condition.Percent
		                                                        : rate == condition.Percent;
	}
	case ConditionCompType::Immune:
		return unit.ApplyImmune(ImmuneType(value));
	case ConditionCompType::Mez:
		return unit.ApplyMez(MezType(value));
	case ConditionCompType::Barrier:
		return unit.ApplyBarrier();
	case ConditionCompType::CheckContinuous:
	case ConditionCompType::CheckContinuousSelf:
		return CountContinuous(condition, owner, unit);
	case ConditionCompType::CheckAttributePower:
		return CheckAttributePower(condition, unit);
	default:
		return 0;
	}
}

// Types not handled in the switch fall through to the unit lookup, so a new type that needs no
// unit must get its own case here.
int32_t Check(const ConditionDef &condition, Unit &owner, const SkillCompLogNode &node)
{
	const int32_t value = condition.Value;
	switch(condition.Type) {
	case ConditionCompType::DungeonType:
		return !value || value == int32_t(owner.Dungeon.DungeonType);
	case ConditionCompType::DungeonTime:
		// The limit is exclusive: at tick 100 with DungeonTime 100 this no longer holds.
		return owner.Dungeon.CurCombatTick() < condition.DungeonTime;
	case ConditionCompType::SkillBaseUid:
		// An unset uid matches nothing here, whereas in CountContinuous it means no filter.
		return condition.WantedUid && condition.WantedUid == node.GetSkillBaseUid();
	case ConditionCompType::SkillType:
		return IsSkillType(SkillType(value), node.GetSkillType());
	case ConditionCompType::SkillAttributeType:
		return !value || (node.HasSkillComp && value == node.GetAttributeType());
	case ConditionCompType::SkillActorType:
		// Zero fails here, unlike in the neighbouring cases, where it accepts everything.
		return value && value == int32_t(node.GetSkillActorType());
	case ConditionCompType::SkillAreaType:
		return !value || value == int32_t(node.GetSkillAreaType());
	case ConditionCompType::CheckCritical:
		return CheckCritical(condition, node);
	case ConditionCompType::SkillHitCount:
	case ConditionCompType::SkillResultType:
		// Records may name these two, but the combat server never lets them hold, and each device must fight as it does.
		return 0;
	default:
		break;
	}
	// Stays null for any other Criteria, and the condition then gives 0.
	Unit *unit = nullptr;
	if(condition.Criteria == SkillTargetType::Self)
		unit = &owner;
	else if(condition.Criteria == SkillTargetType::Caster || condition.Criteria == SkillTargetType::Attacker)
		unit = owner.Dungeon.GetUnit(node.CasterId);
	else if(condition.Criteria == SkillTargetType::Target)
		unit = owner.Dungeon.GetUnit(node.TargetId);
	return unit ? CheckUnit(condition, owner, *unit) : 0;
}

/// An action node has no component and no result yet, so only conditions on the skill itself can hold.
int32_t Check(const ConditionDef &condition, const SkillActionLogNode &node)
{
	if(condition.Type == ConditionCompType::SkillType)
		return IsSkillType(SkillType(condition.Value), node.SkillType);
	// Other condition types give 0, which fails the whole list if they are Case_And.
	return condition.Type == ConditionCompType::SkillAttributeType &&
	       (!condition.Value || condition.Value == node.SkillAttribute());
}

} // namespace

// A Case_And condition that gives 0 ends the list with 0; the others can only raise the result. An
// empty list also gives 0.
int32_t CheckActive(const ConditionDefs &conditions, Unit &owner, CombatLogNode &logNode)
{
	const auto *comp = logNode.As<SkillCompLogNode>();
	const auto *action = logNode.As<SkillActionLogNode>();
	int32_t result = 0;
	for(const ConditionDef &condition : conditions) {
		const int32_t count = comp ? Check(condition, owner, *comp) : action ? Check(condition, *action) : 0;
		if(!count && condition.CaseType == GameData::Case_And)
			return 0;
		// The largest count wins, not the sum: 1, 4 and 0, with the 0 not Case_And, give 4.
		result = std::max(result, count);
	}
	return result;
}

} // namespace Tavro
