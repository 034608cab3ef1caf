/*
 * Holds the rules of passive components: how they react to events, and what they answer when asked
 * about enhancements, immunity or taunts. LoadPassive works out the amounts for the level, and
 * later calls read them from the PassiveSkillComp. OnPassiveEvent builds a short-lived Reaction
 * for each event, which finds the hit behind it and writes result nodes into the log. What must
 * last from one event to the next, such as a barrier's remaining amount or carried damage,
 * therefore stays in the PassiveSkillComp.
 */
#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/Trunc.h"

namespace Tavro {

namespace {

/// A passive's percent at its skill's mastery.
float MasteredPercent(float percent, const SkillEffectInst &effect)
{
	const CombatConfig &config = effect.Caster->Dungeon.Defs().Config();
	return CalcBasePercent(percent, effect.Actor.Mastery, effect.Actor.Level, config.MasteryIncreasePercent, config.MasteryLevel);
}

/// One passive's reaction to one event. The passive belongs to the caster of its effect, whoever bears it.
struct Reaction {
	PassiveSkillComp &Passive;
	SkillEffectInst &Effect;
	const EventParam &Param;
	SkillEventLogNode &EventNode;

	// Comp is built from Owner, and members are initialised in the order of their declaration, so
	// Owner has to stay above Comp.
	Unit &Owner = *Effect.Caster;
	const SkillComp Comp = {.Owner = Owner, .Actor = Effect.Actor, .Passive = Passive.Def};
	/// The hit behind the event, if it was one.
	DamageSkillCompLogNode *const Hit = EventNode.Parent ? EventNode.Parent->As<DamageSkillCompLogNode>() : nullptr;

	template <class T> T &MakeNode(const Unit *target) { return MakeCompNode<T>(EventNode, Owner, target, &Comp); }

	// When the effect is applied

	void OnEnter()
	{
		PassiveSkillCompLogNode *node = nullptr;
		if(Passive.Def->PassiveType == PassiveSkillCompType::Mez) {
			auto &mez = MakeNode<MezPassiveSkillCompLogNode>(Effect.Target);
			mez.MezType = Passive.Def->MezType;
			node = &mez;
		}
		else if(Passive.Def->PassiveType == PassiveSkillCompType::BarrierDamage) {
			auto &barrier = MakeNode<BarrierPassiveSkillCompLogNode>(Effect.Target);
			barrier.MaxAmount = TruncTo<int32_t>(double(Passive.Amount));
			barrier.AddDetailLog("OrigBarrierAmount : {0}", Passive.OrigAmount);
			barrier.AddDetailLog("EnhancedBarrierAmount : {0}", Passive.EnhancedAmount);
			node = &barrier;
		}
		else
			node = &MakeNode<PassiveSkillCompLogNode>(Effect.Target);
		EventNode.AddChild(*node);
		EventNode.AddDetailLog("OnPassive SkillComp : {0}", Passive.Def->Key);
	}

	/// Crowd control interrupts its victim's cast.
	void Interrupt()
	{
		Unit &target = *Effect.Target;
		if(!target.IsCasting() && !target.IsChanneling())
			return;
		auto &node = MakeNode<InterruptSkillCompLogNode>(&target);
		if(!target.InterruptCasting(Owner, node))
			return;
		// Both sides hear of it only after the interrupt succeeded, the victim first, with the
		// same parameters.
		const EventParam param = {CombatEventCategory::Action, &Owner, &Owner, &target, &Effect.Actor, &Comp};
		target.OnEvent(CombatEventType::OnCastingCancel, param, node);
		Owner.OnEvent(CombatEventType::OnCastingInterrupt, param, node);
	}

	// Barriers

	bool RaiseBarrier()
	{
		// This type keeps its amount as it is: no enhancement is applied and no OnBarrier event is
		// raised.
		if(Passive.Def->Type == PassiveSkillCompType::BarrierDamageByTransferDamage)
			return true;
		Passive.OrigAmount = Passive.Amount;
		Passive.Amount = TruncToInt64(Owner.ApplyEnhance(EnhanceType::Barrier, float(Passive.Amount), EventNode.Parent));
		// An amount of 100 that enhancements raise to 130 is stored as 130, with 100 as OrigAmount
		// and 30 as EnhancedAmount.
		Passive.EnhancedAmount = Passive.Amount - Passive.OrigAmount;
		Owner.OnEvent(CombatEventType::OnBarrier, Param, EventNode);
		return true;
	}

	bool Absorb()
	{
		if(Hit->IgnoreBarrier) {
			Hit->AddDetailLog("Ignored Barrier by Feature");
			return false;
		}
		const int64_t absorbed = Hit->Absorb(Passive.Amount, Passive.BasePercent);
		if(absorbed <= 0)
			return false;
		Passive.Amount -= absorbed;
		// A barrier of 500 that absorbs 200 goes on with 300. Once less than 1 is left, the whole
		// effect ends and the break event follows.
		if(Passive.Amount < 1) {
			Effect.DoOver(EventNode);
			Effect.OnEvent(CombatEventType::OnSkillEffectBarrierBreak, EventParam::OfEffect(Effect), EventNode);
		}
		auto &node = MakeNode<AbsorbDamageLogNode>(Effect.Target);
		node.SkillEffectId = Effect.ObjectId;
		node.AbsorbAmount = TruncTo<int32_t>(double(absorbed));
		Hit->AddChild(node);
		return true;
	}

	// Hits that bring another result

	/// Part of the hit, for a later handler.
	void Carry(float rate) { Passive.Carried = TruncToInt64(Hit->Damage * rate); }

	/// Deals the carried amount as damage or a heal. Barriers apply; enhancements, criticals and hit events do not.
	template <class Node, class Result> bool Deal(const Unit *nodeTarget, const Unit *target, bool ignoreDefence)
	{
		Node &node = MakeNode<Node>(nodeTarget);
		node.SetParent(Hit);
		auto &result = MakeCompNode<Result>(EventNode, Owner, target, nullptr);
		result.IgnoreEnhance = result.IgnoreCritical = result.IgnoreEvent = true;
		result.IgnoreDefence = ignoreDefence;
		*result.Output() = float(Passive.Carried);
		node.AddChild(result);
		if constexpr(std::is_same_v<Result, HealSkillCompLogNode>)
			DoApplyHeal(Owner, nullptr, result);
		else
			DoApplyDamage(Owner, nullptr, result);
		EventNode.AddChild(node);
		return true;
	}

	bool Transfer()
	{
		const int64_t moved =
		    TruncToInt64(Hit->TransferOutput(Passive.BaseAbsolute, Passive.BasePercent, Passive.Def->ReduceRate));
		auto &node = MakeNode<TransferDamagePassiveSkillCompLogNode>(&Owner);
		node.TotalDamage = TruncToInt64(Hit->Damage);
		node.TransferDamge = moved;
		// The transfer component runs with this node as its log context. If it fails, the node is
		// not added to the event.
		if(!InvokeSkillComp(Passive.Def->Transfer, Owner, Effect.Actor, node)) {
			TavroCombatLog::LogError(CombatLogCategory::Skill, "can't transfer damage.");
			return false;
		}
		EventNode.AddChild(node);
		return true;
	}

	bool SaveFromDeath()
	{
		Unit &target = *Effect.Target;
		// Another handler of the same death may have restored health already, and then this
		// passive does nothing.
		if(target.CurHP)
			return false;
		// The record's share as it stands: it doesn't grow with the level.
		const float factor = Passive.Def->BasePercent;
		// Of 1000 maximum health a share of 0.25 restores 250; a share above 1 is cut to the
		// maximum.
		target.ResetHP(factor > 1 ? target.MaxHP() : TruncToInt64(factor * float(target.MaxHP())));
		EventNode.AddChild(MakeCompNode<SaveFromDeathPassiveSkillCompLogNode>(EventNode, target, &target, &Comp));
		return true;
	}
};

} // namespace

// Turns the record's values into those for this effect's level. It has to run before the passive
// gets events or queries, because they read the results.
void LoadPassive(PassiveSkillComp &passive, SkillEffectInst &effect)
{
	const PassiveDef &def = *passive.Def;
	const uint32_t level = effect.Actor.Level;
	passive.BaseAbsolute =
	    CalcBaseAmount(def.BaseAbsolute, def.LevelModifier, level, effect.Caster->Dungeon.Defs().Config().SkillPassiveFactor);
	// A percent of 0.02 at level 5 becomes 0.1 with IsPassiveLevel and stays 0.02 without it.
	passive.BasePercent = def.IsPassiveLevel ? def.BasePercent * float(level) : def.BasePercent;
	if(def.Type == PassiveSkillCompType::BarrierDamage) {
		// With a base of 100, a mastered factor of 0.5 and a stat of 400 the barrier gets 300.
		// Other types get no amount here.
		const float part = MasteredPercent(def.AbsorbFactor, effect) * float(effect.Caster->GetStat(def.StatFactorType));
		passive.Amount = TruncToInt64(float(passive.BaseAbsolute) + part);
	}
}

// Returns whether the passive did something with the event; entering gives false even though it
// adds nodes. The order of the checks matters: entering, raising a barrier and saving from death
// work without a hit, while everything after the test of Hit dereferences it.
bool OnPassiveEvent(PassiveSkillComp &passive, SkillEffectInst &effect, CombatEventType eventType, const EventParam &param,
                    SkillEventLogNode &eventNode)
{
	using Type = PassiveSkillCompType;
	using enum CombatEventType;
	Reaction reaction{passive, effect, param, eventNode};
	if(eventType == OnSkillEffectEnter) {
		reaction.OnEnter();
		if(passive.Def->Type == Type::Mez)
			reaction.Interrupt();
		if(passive.Def->Type == Type::Taunt)
			passive.TauntTarget = effect.Caster->ObjectId;
		return false;
	}

	// This looks at PassiveType, not Type, so barriers of different types share the path and
	// RaiseBarrier can still tell them apart.
	const bool isBarrier = passive.Def->PassiveType == Type::BarrierDamage;
	if(isBarrier && eventType == OnSkillEffectApply)
		return reaction.RaiseBarrier();
	if(passive.Def->Type == Type::SaveFromDeath && eventType == OnDead)
		return reaction.SaveFromDeath();
	// All others look at a hit.
	if(!reaction.Hit)
		return false;
	if(isBarrier)
		return eventType == OnBeingHitAlways && reaction.Absorb();

	switch(passive.Def->Type) {
	case Type::Mez:
		// Only sleep ends when its bearer is hit; other crowd control runs on.
		if(eventType != OnBeingHit || passive.Def->MezType != MezType::Sleep)
			return false;
		effect.DoOver(eventNode);
		return true;
	case Type::TransferDamage:
		return eventType == OnBeingPreHit && reaction.Transfer();
	case Type::ReflectDamage:
		// The share is taken in one event and dealt in a later one. A Reaction lives for a single
		// event, so Carried on the passive bridges the two: 500 damage at 0.25 carries 125.
		if(eventType == OnBeingHit)
			reaction.Carry(passive.BasePercent);
		return eventType == OnBeingPostHit && reaction.Deal<ReflectDamagePassiveSkillCompLogNode, DamageSkillCompLogNode>(
		                                          effect.Caster, effect.Caster->Dungeon.GetUnit(reaction.Hit->CasterId), false);
	case Type::ConvertToTrueDamage: {
		if(eventType == OnActiveHit) {
			// The clamp keeps the hit from losing more than it has: 1000 damage at 0.25 leaves 750
			// on the hit and carries 250, which later ignores defence.
			reaction.Carry(std::clamp(passive.BasePercent, 0.0f, 1.0f));
			reaction.Hit->Damage -= float(passive.Carried);
		}
		// Nothing is dealt when the share was truncated to 0, nor below when the target can no
		// longer be found.
		if(eventType != OnActivePostHit || !passive.Carried)
			return false;
		const Unit *target = effect.Caster->Dungeon.GetUnit(reaction.Hit->TargetId);
		return target && reaction.Deal<ConvertToTrueDamagePassiveSkillCompLogNode, DamageSkillCompLogNode>(target, target, true);
	}
	case Type::Vampiric:
		// The share is taken from the damage as it stands, so a conversion that ran earlier on
		// this hit has already lowered it.
		if(eventType == OnActiveHit)
			reaction.Carry(passive.BasePercent);
		return eventType == OnActivePostHit &&
		       reaction.Deal<VampiricPassiveSkillCompLogNode, HealSkillCompLogNode>(effect.Caster, effect.Caster, true);
	default:
		return false;
	}
}

// Queries by units

uint32_t StackCount(const PassiveSkillComp &passive, const SkillEffectInst &effect)
{
	return passive.Def->Stackable ? effect.StackCount() : 1;
}

// With a stat factor the result is the mastered percent of the caster's stat, and BaseAbsolute is
// not part of it: 0.5 of 400 gives 200.
int64_t GetBaseAbsolute(const PassiveSkillComp &passive, SkillEffectInst &effect)
{
	if(passive.Def->StatFactorType == GameData::ST_None)
		return passive.BaseAbsolute;
	return TruncToInt64(MasteredPercent(passive.BasePercent, effect) *
	                    float(effect.Caster->GetStat(passive.Def->StatFactorType)));
}

// Adds this passive's share to the caller's running values and returns whether it had one.
// Absolute amounts and positive percents are summed, while other percents are multiplied into
// minus.
bool GetEnhanceValue(const PassiveSkillComp &passive, SkillEffectInst &effect, EnhanceType type, float &abs, float &plus,
                     float &minus, CombatLogNode &node)
{
	const PassiveDef &def = *passive.Def;
	if(def.PassiveType != PassiveSkillCompType::Enhance || def.EnhanceType != type)
		return false;
	// The condition check gives a count, and the enhancement is added that many times below;
	// without conditions it is added once.
	const int32_t count = def.Conditions.empty() ? 1 : CheckActive(def.Conditions, *effect.Caster, node);
	if(count <= 0)
		return false;
	const uint32_t stacks = StackCount(passive, effect);
	// A probability goes into abs as a plain sum over the stacks, untouched by the condition count
	// and by the stat and skill factors.
	if(def.IsProb) {
		abs += passive.BasePercent * float(stacks);
		return true;
	}

	int64_t amount = passive.BaseAbsolute;
	float percent = passive.BasePercent;
	// The percent is used up as a share of the stat here. At 0 it leaves plus alone and multiplies
	// minus by 1, which changes nothing.
	if(def.StatFactorType != GameData::ST_None) {
		amount += GetBaseAbsolute(passive, effect);
		percent = 0;
	}
	double factor = 1;
	if(def.SkillFactorType != SkillFactorType::None) {
		// The node may be the action itself or a direct child of it. Nothing further up is
		// searched, and without an action the factor stays 1.
		const auto *action = node.As<SkillActionLogNode>();
		if(!action && node.Parent)
			action = node.Parent->As<SkillActionLogNode>();
		if(action)
			factor = def.SkillFactorType == SkillFactorType::ManaCost ? double(action->ManaCost) : double(action->CastingTime);
	}
	percent *= float(factor);
	for(int32_t i = 0; i < count; ++i) {
		// Multiplied in double: exact for any realistic amount, and safe from integer overflow.
		abs += float(double(amount) * factor * stacks);
		// Two stacks of 0.1 add 0.2 to plus, but two stacks of -0.1 take minus from 1 to 0.9 and
		// then to 0.81.
		if(percent > 0)
			plus += percent * float(stacks);
		else
			for(uint32_t stack = 0; stack < stacks; ++stack)
				minus *= 1 + percent;
	}
	return true;
}

// Without an active component, or with one that deals no damage, the answer is false whatever the
// immunity.
bool CheckImmune(const PassiveSkillComp &passive, const SkillComp *activeComp)
{
	const ImmuneType immune = passive.Def->ImmuneType;
	return activeComp && activeComp->Active && activeComp->Active->IsDamage &&
	       (immune == ImmuneType::Damage || immune == ImmuneType::All);
}

bool CheckImmune(const PassiveSkillComp &passive, const SkillEffectInst &effect)
{
	const ImmuneType immune = passive.Def->ImmuneType;
	const bool isAll = immune == ImmuneType::All;
	// This test comes first, so a debuff is stopped even if it carries one of the exempt kinds
	// below.
	if((isAll || immune == ImmuneType::Debuff) && effect.BenefitType() == ContinuousBenefitType::Debuff)
		return true;
	if(!isAll && immune != ImmuneType::Mez)
		return false;
	// Fortify and exhaustion are self-inflicted, so immunity to crowd control does not stop them.
	bool isControl = false;
	// One exempt passive anywhere in the list frees the whole effect, so the loop can't stop at
	// the first control that it finds.
	for(const PassiveDef *other : effect.Def->Passives) {
		if(other->MezType == MezType::Fortify || other->MezType == MezType::Exausted)
			return false;
		isControl |= other->MezType != MezType::None;
	}
	return isControl;
}

bool CheckImmune(const PassiveSkillComp &passive, ImmuneType type)
{
	const ImmuneType immune = passive.Def->ImmuneType;
	// All matches from either side: a passive with it covers each type asked for, and asking for
	// it matches whatever type the passive has.
	return immune == ImmuneType::All || type == ImmuneType::All || immune == type;
}

Unit *GetAvailableTarget(const PassiveSkillComp &taunt, const Unit &caster)
{
	// The taunter is kept as an id and looked up on each call. One that is missing, dead or a
	// friend of the caster gives no target.
	Unit *target = taunt.TauntTarget ? caster.Dungeon.GetUnit(taunt.TauntTarget) : nullptr;
	return target && !target->IsFriend(caster) && target->IsLive() ? target : nullptr;
}

} // namespace Tavro
