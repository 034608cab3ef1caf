/*
 * Settles what a hit or heal does to a unit, and keeps its HP, barrier and death. Chances and
 * amounts pass through ApplyEnhance, which joins the features in the log node with the effects
 * found by VisitEffects. Flags in the node can force or skip a step, and results such as a miss,
 * an immunity or a critical are written back to it. The methods that change HP raise no event
 * themselves: death is handled when OnDeadCompletely arrives through OnEvent.
 */
#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/Trunc.h"

namespace Tavro {

// Hits

bool Unit::ApplyHit(Unit &caster, ActiveSkillCompLogNode &node)
{
	// A forced hit takes no number from Dungeon.Random and ignores evasion.
	if(node.ForceHit)
		return true;
	const float hit = caster.ApplyEnhance(EnhanceType::HitProb, UnitStatHelper::GetHitProb(caster.Level, caster.Hit()), &node);
	const float evasion = ApplyEnhance(EnhanceType::EvasionProb, UnitStatHelper::GetEvasionProb(Level, Evasion()), &node);
	// With a hit chance of 0.9 and an evasion of 0.15, the result is 0.9 + 0.05 - 0.15 = 0.8, and
	// draws up to 0.8 hit. The sum isn't limited to the range from 0 to 1.
	const float prob = hit + 0.05f - evasion;
	const float draw = Dungeon.Random.Prob();
	const bool isHit = prob >= draw;
	if(!isHit)
		node.IsMiss = true;
	node.AddDetailLog("casterLevel:{0}, hitRate:{1}, targetLevel:{2},evasionRate:{3}", caster.Level, caster.Hit(), Level,
	                  Evasion());
	node.AddDetailLog("hitFinalProb:{0}, evasionFinalProb:{1}", hit, evasion);
	node.AddDetailLog("Hit:{0}, resultProb:{1}, calcProb:{2}", isHit, prob, draw);
	return isHit;
}

bool Unit::ApplyImmune(ImmuneType type)
{
	if(CurActiveSkill && CurActiveSkill->IsImmune() && (type == ImmuneType::Mez || type == ImmuneType::Interrupt))
		return true;
	bool isImmune = false;
	VisitPassives(PassiveSkillCompType::Immune,
	              [&](PassiveSkillComp &passive, SkillEffectInst &) { isImmune |= CheckImmune(passive, type); });
	return isImmune;
}

bool Unit::ApplyImmune(const SkillComp *comp, ActiveSkillCompLogNode &node)
{
	// This outranks the unit's immunities, and the node isn't marked as immune.
	if(node.IgnoreImmune) {
		node.AddDetailLog("Ignored Immune by Feature");
		return false;
	}
	bool isImmune = false;
	VisitPassives(PassiveSkillCompType::Immune,
	              [&](PassiveSkillComp &passive, SkillEffectInst &) { isImmune |= CheckImmune(passive, comp); });
	if(isImmune)
		node.IsImmune = true;
	return isImmune;
}

bool Unit::ApplyImmune(SkillEffectInst &effect, AddContinuousLogNode *node)
{
	// An immune skill in use refuses only effects that contain a Mez passive. Any other effect is
	// still checked against the unit's Immune passives.
	bool isImmune = CurAction && CurAction->IsImmune() && effect.Def->PassiveKinds & PassiveBit(PassiveSkillCompType::Mez);
	if(!isImmune)
		VisitPassives(PassiveSkillCompType::Immune,
		              [&](PassiveSkillComp &passive, SkillEffectInst &) { isImmune |= CheckImmune(passive, effect); });
	if(isImmune && node)
		node->IsImmune = true;
	return isImmune;
}

// A failed draw also returns true, so only node.IsCritical tells whether the hit became critical.
bool Unit::ApplyCritical(Unit &target, DamageSkillCompLogNode &node)
{
	// Checked before ForceCritical, so it wins when both are set.
	if(node.IgnoreCritical) {
		node.AddDetailLog("Ignored Critical by Feature");
		return false;
	}
	if(node.ForceCritical)
		node.AddDetailLog("Force Critical");
	else {
		// Rising above the target's level helps, falling below it hurts, each by the square of the gap.
		float levelGap = 0;
		// Level 30 against 20 gives 10 * 10 / 200 = 0.5, and the reverse gives -0.5. A level of 0
		// on either side leaves the gap out. The levels are unsigned, so they are widened before
		// subtracting to keep a negative gap from wrapping.
		if(Level && target.Level) {
			const auto gap = float(int64_t(Level) - int64_t(target.Level));
			levelGap = gap * gap / 200;
			if(gap < 0)
				levelGap = -levelGap;
		}
		float crit = UnitStatHelper::GetCritProb(Level, CritRate());
		float resilience = UnitStatHelper::GetResilienceProb(target.Level, target.Resilience());
		if(!node.IgnoreEnhance) {
			crit = ApplyEnhance(EnhanceType::CritProb, crit, &node);
			resilience = target.ApplyEnhance(EnhanceType::ResilienceProb, resilience, &node);
		}
		const float draw = Dungeon.Random.Prob();
		const float prob = levelGap + (crit - resilience);
		const bool isCritical = prob >= draw;
		node.AddDetailLog("casterLevel:{0}, critRate:{1}, targetLevel:{2},resilienceRate:{3}", Level, CritRate(), target.Level,
		                  target.Resilience());
		node.AddDetailLog("lvlMode:{0}, critFinalProb:{1}, resilienceFinalProb:{2}", levelGap, crit, resilience);
		node.AddDetailLog("Crit:{0}, resultProb:{1}, calcProb:{2}", isCritical ? "true" : "false", prob, draw);
		if(!isCritical)
			return true;
	}
	// A forced critical arrives here too, without a draw. The target's own effects can still
	// change the bonus.
	float percent = UnitStatHelper::GetCritDmgPercent(Level, CritDmg());
	if(!node.IgnoreEnhance) {
		percent = ApplyEnhance(EnhanceType::CritDamage, percent, &node);
		percent = target.ApplyEnhance(EnhanceType::IncomingCritDamage, percent, &node);
	}
	// The percentage is a bonus on top of the hit: 0.5 turns 200 damage into 300.
	const float damage = (percent + 1) * node.Damage;
	node.AddDetailLog("Crit Damage : {0}", CritDmg());
	node.AddDetailLog("Damage:{0}, FinalDamage:{1}", node.Damage, damage);
	node.Damage = damage;
	node.IsCritical = true;
	return true;
}

bool Unit::ApplyCritical(HealSkillCompLogNode &node)
{
	if(node.IgnoreCritical) {
		node.AddDetailLog("Ignored Critical by Feature");
		return false;
	}
	if(node.ForceCritical)
		node.AddDetailLog("Force Critical");
	else {
		const auto crit = float(CritRate()), level = float(Level);
		// The chance rises ever more slowly with the rate, and a higher level needs more of it. At
		// level 10 the fixed part is 3614.7 + 929.31 = 4544.01, so a rate of 4544 gives about 0.5
		// + 0.05 = 0.55. A heal has no opponent, so neither resilience nor a level gap counts.
		float prob = crit / (3614.7f + level * 9.2931f * level + crit) + 0.05f;
		prob = ApplyEnhance(EnhanceType::CritProb, prob, &node);
		const float draw = Dungeon.Random.Prob();
		const bool isCritical = prob >= draw;
		node.AddDetailLog("casterLevel:{0}, critRate:{1}", Level, CritRate());
		node.AddDetailLog("critFinalProb:{0}", prob);
		node.AddDetailLog("Crit:{0}, resultProb:{1}, calcProb:{2}", isCritical ? "true" : "false", prob, draw);
		if(!isCritical)
			return true;
	}
	const float heal = node.Heal * (UnitStatHelper::GetCritDmgPercent(Level, CritDmg()) + 1);
	node.AddDetailLog("CritDmg : {0}", CritDmg());
	node.AddDetailLog("Heal:{0}, FinalHeal:{1}", node.Heal, heal);
	node.Heal = heal;
	node.IsCritical = true;
	return true;
}

int64_t Unit::ApplyDefence(Unit *caster, DamageSkillCompLogNode &node)
{
	int64_t defence = Defence();
	// Without a caster there is nobody whose effects could lower the defence, and the step is
	// skipped.
	if(caster && !node.IgnoreEnhance)
		defence = TruncToInt64(caster->ApplyEnhance(EnhanceType::DefencePanetration, float(defence), &node));
	// The factor is the part that remains: 0.25 leaves 250 of 1000, and 0, the value set by
	// MakeCompNode, leaves nothing.
	if(node.IgnoreDefence)
		defence = TruncToInt64(node.IgnoreDefenceFactor * float(defence));
	return defence;
}

// Enhancements

void Unit::GetEnhanceValue(EnhanceType type, float &abs, float &plus, float &minus, CombatLogNode &node)
{
	// These start at neutral values and are then merged into the caller's totals, so a caller can
	// collect several types in a row. The log shows the running totals, not this unit's share.
	float ownAbs = 0, ownPlus = 0, ownMinus = 1;
	VisitEffects([bit = EnhanceBit(type)](const EffectDef &def) { return def.EnhanceKinds & bit; },
	             [&](SkillEffectInst &effect) { effect.GetEnhanceValue(type, ownAbs, ownPlus, ownMinus, node); });
	abs += ownAbs;
	plus += ownPlus;
	minus *= ownMinus;
	node.AddDetailLog("ApplyEnhance {0} : abs:{1}, plus:{2}, minus:{3}", type, abs, plus, minus);
}

float Unit::ApplyEnhance(std::span<const EnhanceType> types, float value, CombatLogNode *node)
{
	SkillCompLogNode *comp = node ? node->As<SkillCompLogNode>() : nullptr;
	if(!comp && !(node && node->As<SkillActionLogNode>()))
		return value;
	float nodeAbs = 0, nodePlus = 1, nodeMinus = 1, abs = 0, plus = 1, minus = 1;
	for(const EnhanceType type : types) {
		if(comp)
			comp->GetEnhanceValue(type, nodeAbs, nodePlus, nodeMinus);
		GetEnhanceValue(type, abs, plus, minus, *node);
	}
	// The node's own enhancement comes first, and the unit's percentages then scale its result,
	// including the node's flat amount. The unit's flat amount is added last, unscaled. For a
	// value of 100 with node amounts 5 and 1.2 and unit amounts 10, 1.5 and 0.8, that is 10 + (5 +
	// 120) * 1.5 * 0.8 = 160.
	return comp ? abs + (nodeAbs + nodePlus * value * nodeMinus) * plus * minus : abs + value * plus * minus;
}

void Unit::ApplyEnhance(std::span<const EnhanceType> types, ActiveSkillCompLogNode &node)
{
	// Node and unit share one set of totals here, so their increases add up instead of
	// multiplying: 20% and 50% give 1.7, where the version above gives 1.8.
	float abs = 0, plus = 1, minus = 1;
	for(const EnhanceType type : types) {
		node.GetEnhanceValue(type, abs, plus, minus);
		GetEnhanceValue(type, abs, plus, minus, node);
	}
	node.ApplyEnhance(abs, plus, minus);
}

// HP

int64_t Unit::ApplyDamage(int64_t damage)
{
	if(!damage)
		return damage;
	// The return value is the damage asked for, not the HP lost: 80 damage at 50 HP leaves 0 and
	// returns 80.
	if(IsLive())
		CurHP = std::max<int64_t>(CurHP - damage, 0);
	else
		TavroCombatLog::LogError(CombatLogCategory::Unit, "invalid cur hp for damage");
	return damage;
}

int64_t Unit::ApplyHeal(int64_t heal)
{
	if(heal <= 0) {
		TavroCombatLog::LogError(CombatLogCategory::Unit, "invalid cur hp for heal");
		return heal;
	}
	// A heal doesn't revive the dead.
	if(!IsLive())
		return CurHP;
	// Relies on the HP never exceeding the maximum, which OnUpdateStat restores whenever the
	// maximum falls.
	const int64_t added = std::min(heal, MaxHP() - CurHP);
	CurHP += added;
	return added;
}

int64_t Unit::ResetHP(int64_t hp)
{
	// Zero is accepted as it is and leaves the unit dead, without any event.
	return CurHP = hp < 0 || hp > MaxHP() ? MaxHP() : hp;
}

int64_t Unit::ConsumeHP(float hpRate, DamageSkillCompLogNode &node)
{
	if(hpRate <= 0 || !IsLive())
		return 0;
	const int64_t before = CurHP;
	// Never reduces HP below 1.
	CurHP = std::max<int64_t>(before - TruncToInt64(float(before) * hpRate), 1);
	// Records the price really paid: a rate of 1 at 100 HP leaves 1 and gives 99.
	node.Damage = float(before - CurHP);
	return before - CurHP;
}

bool Unit::IsNearDeath(float percent) const
{
	return CurHPRate() <= percent;
}

int32_t Unit::IsDamageHPPercent(float preHPRate, float percent) const
{
	// Counts whole steps of lost HP before and now. With a percent of 0.25, falling from 0.6 to
	// 0.4 goes from 1 step to 2 and returns 1. Healing would make the difference negative, so it
	// is held at 0. The percent must not be 0.
	const int32_t now = TruncTo<int32_t>((1 - CurHPRate()) / percent), before = TruncTo<int32_t>((1 - preHPRate) / percent);
	return std::max(now - before, 0);
}

bool Unit::ApplyBarrier()
{
	bool isThere = false;
	// Asks the effects directly, since CurBarrier only holds the sum from the last
	// OnUpdateBarrier.
	VisitPassives(PassiveSkillCompType::BarrierDamage, [&](PassiveSkillComp &, SkillEffectInst &) { isThere = true; });
	return isThere;
}

void Unit::OnUpdateBarrier(CombatLogNode &)
{
	if(!IsLive())
		return;
	// Rebuilt from the passives each time, so an absorbed amount must be taken from their Amount
	// too, or it returns here.
	CurBarrier = 0;
	VisitPassives(PassiveSkillCompType::BarrierDamage,
	              [&](PassiveSkillComp &passive, SkillEffectInst &) { CurBarrier += passive.Amount; });
}

bool Unit::InterruptCasting(Unit &caster, InterruptSkillCompLogNode &node)
{
	if(!IsCasting() && !IsChanneling())
		return false;
	// This copy keeps the skill alive for the log text below, even if cancelling clears CurAction.
	const std::shared_ptr<Skill> action = CurAction;
	if(action->IsImmune() || ApplyImmune(ImmuneType::Interrupt)) {
		node.IsImmune = true;
		return false;
	}
	// The order matters: an immune unit costs no hit draw, and the cast is cancelled only after
	// the hit has succeeded.
	if(!ApplyHit(caster, node) || !OnCancelCasting(node))
		return false;
	if(node.IsRecordingDetails())
		node.AddDetailLog("{0} Interrupted {1}to {2}", caster.Name(), action->Name(), Name());
	node.IsSuccess = true;
	FSM.Trigger(UnitTrigger::OnCancelCasting, node);
	return true;
}

bool Unit::OnDeadCompletely(const EventParam &, CombatLogNode &logNode)
{
	// The unit may have HP again by the time the event arrives, and then it doesn't die.
	if(IsLive())
		return false;
	for(size_t i = 0; i < ContinuousList.size(); ++i)
		ContinuousList[i]->DoOver(logNode);
	auto &die = logNode.Make<DieLogNode>();
	die.DeadUnitId = ObjectId;
	logNode.AddChild(die);
	// The dungeon learns of the death before the state machine does, and both log under the
	// death's node.
	Dungeon.OnDeadCompletely(*this, die);
	FSM.Trigger(UnitTrigger::OnDead, die);
	// An attack that has begun still lands, but a cast or a channel is cancelled.
	OnFinishCombat(logNode);
	return true;
}

} // namespace Tavro
