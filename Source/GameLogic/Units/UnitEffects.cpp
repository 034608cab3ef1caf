/*
 * Applies effects to a unit and derives its state from them: stats, barrier and crowd control. New
 * effects wait in _tempList until OnUpdateEffect moves them to ContinuousList, drops the ended
 * ones and recalculates the rest. That work runs only while _isUpdatedEffect is set, so a change
 * to the effects must set the flag. OnEvent carries a combat event to the effects that act on the
 * unit, and those may apply more effects and so set the flag again.
 */
#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/Trunc.h"

namespace Tavro {

EventParam EventParam::OfEffect(SkillEffectInst &effect)
{
	return {CombatEventCategory::Effect, effect.Caster, effect.Caster, effect.Target, &effect.Actor, nullptr, &effect};
}

void Unit::OnUpdateStat(CombatLogNode &)
{
	// The passives are gathered once because a visit walks through the other units' effects too,
	// while the loop below runs once per stat.
	SmallList<std::pair<PassiveSkillComp *, SkillEffectInst *>, 16> passives;
	VisitPassives(PassiveSkillCompType::Stat, [&](PassiveSkillComp &passive, SkillEffectInst &effect) {
		passives.push_back({&passive, &effect});
	});

	for(size_t type = GameData::ST_MaxHP; type < StatMap.size(); ++type) {
		UnitStat &stat = StatMap[type];
		const int64_t before = stat.Stat;
		int64_t abs = 0;
		float percent = 1;
		bool isFound = false;
		for(const auto &[passive, effect] : passives) {
			if(size_t(passive->Def->StatType) != type)
				continue;
			isFound = true;
			// Each stack counts in full. With a base of 1000, two stacks of 50 absolute and 0.1
			// percent give 100 + 1.2 * 1000 = 1300.
			for(uint32_t i = StackCount(*passive, *effect); i; --i) {
				abs += GetBaseAbsolute(*passive, *effect);
				if(passive->Def->StatFactorType == GameData::ST_None)
					percent += passive->BasePercent;
			}
		}
		// A stat that no passive touches skips the float arithmetic, which would round large
		// values.
		stat.Stat = isFound ? TruncToInt64(float(abs) + percent * float(stat.BaseStat())) : stat.BaseStat();
		stat.Stat = std::clamp<int64_t>(stat.Stat, 0, GameLogicMaxValue);

		const int64_t growth = stat.Stat - before;
		if(type == GameData::ST_AttackSpeed && growth && Attack)
			Attack->ResetSkillActionTime(growth);
		if(type == GameData::ST_MaxHP) {
			// A higher maximum also heals by the difference, while a lower one only cuts HP that
			// exceeds it. When the maximum goes from 1000 to 1200, 600 HP become 800, and they
			// stay 800 when it returns to 1000. The new maximum is stored already, so ApplyHeal
			// and ResetHP limit against it.
			if(growth > 0)
				ApplyHeal(growth);
			else if(growth < 0 && CurHP > MaxHP())
				ResetHP(MaxHP());
		}
	}
}

void Unit::ApplySkillEffect(SkillEffectInst &effect, CombatLogNode &)
{
	_tempList.push_back(&effect);
	_isUpdatedEffect = true;
}

void Unit::CancelSkillEffect(SkillEffectInst &effect, CombatLogNode &logNode)
{
	// The effect is only ended here. It stays in the list until OnUpdateEffect, which reports its
	// end and retires it.
	for(size_t i = 0; i < ContinuousList.size(); ++i)
		if(ContinuousList[i]->ObjectId == effect.ObjectId)
			ContinuousList[i]->DoOver(logNode);
	_isUpdatedEffect = true;
}

void Unit::ReleaseEffects(std::vector<SkillEffectInst *> &effects)
{
	// Unlike the removal in OnUpdateEffect, this sends no events and logs nothing.
	for(SkillEffectInst *effect : effects)
		Dungeon.Effects.Retire(*effect);
	effects.clear();
}

void Unit::OnUpdateEffect(CombatLogNode &logNode)
{
	using enum CombatEventType;
	const auto tell = [&logNode](SkillEffectInst &effect, CombatEventType eventType) {
		if(effect.Def->Handles(eventType))
			effect.OnEvent(eventType, EventParam::OfEffect(effect), logNode);
	};
	// Effects can add effects: whatever is pending after ten passes waits for the next call. Any of these events may
	// re-enter this function.
	for(int pass = 0; _isUpdatedEffect && pass < 10; ++pass) {
		// Cleared before the work, so that an effect applied during this pass sets it again and
		// gets another pass.
		_isUpdatedEffect = false;

		// The pending effects are moved out first, because the events below can call
		// ApplySkillEffect and grow _tempList.
		SmallList<SkillEffectInst *, 8> entering;
		for(SkillEffectInst *effect : _tempList)
			entering.push_back(effect);
		_tempList.clear();
		for(SkillEffectInst *effect : entering) {
			tell(*effect, OnSkillEffectEnter);
			if(effect->IsMaxStack())
				tell(*effect, OnSkillEffectMaxStack);
			if(effect->BenefitType() == ContinuousBenefitType::Buff)
				OnEvent(OnSkillEffectBuff, EventParam::OfEffect(*effect), logNode);
			else if(effect->BenefitType() == ContinuousBenefitType::Debuff)
				OnEvent(OnSkillEffectDebuff, EventParam::OfEffect(*effect), logNode);
			// Added only after its events, so the unit's other effects hear of the new buff or
			// debuff before it takes part itself.
			ContinuousList.push_back(effect);
		}

		for(size_t i = 0; i < ContinuousList.size(); ++i) {
			SkillEffectInst &effect = *ContinuousList[i];
			if(!effect.IsLive()) {
				tell(effect, effect.IsDurationOver() ? OnSkillEffectDurationOver : OnSkillEffectBreak);
				tell(effect, OnSkillEffectExit);
			}
			// Asked again because the end events above may have changed the answer.
			if(effect.IsLive())
				effect.OnUpdateStack(logNode);
		}

		// Runs backwards, so that erasing an entry shifts only those already handled.
		for(size_t i = ContinuousList.size(); i--;) {
			SkillEffectInst &effect = *ContinuousList[i];
			if(effect.IsLive())
				continue;
			// The node is filled from the effect, so it must be made before the effect is retired.
			const SkillComp comp = {.Owner = *effect.Caster, .Actor = effect.Actor, .Effect = effect.Def};
			logNode.AddChild(MakeCompNode<RemoveContinuousLogNode>(logNode, *effect.Caster, effect.Target, &comp));
			ContinuousList.erase(ContinuousList.begin() + ptrdiff_t(i));
			Dungeon.Effects.Retire(effect);
		}

		// Comes after the removal, so that ended effects no longer count.
		OnUpdateStat(logNode);
		OnUpdateBarrier(logNode);
		OnUpdateMez(logNode);
	}
}

void Unit::OnUpdateMez(CombatLogNode &logNode)
{
	if(!IsLive())
		return;
	// The highest value in the order of MezType wins. Only the change between none and some is
	// reported: going from one kind to another triggers nothing.
	const MezType before = std::exchange(MezState, MezType::None);
	VisitPassives(PassiveSkillCompType::Mez,
	              [&](PassiveSkillComp &passive, SkillEffectInst &) { MezState = std::max(MezState, passive.Def->MezType); });
	if(before == MezType::None && MezState != MezType::None) {
		OnEvent(CombatEventType::OnMez, EventParam::OfUnit(*this), logNode);
		FSM.Trigger(UnitTrigger::OnMez, logNode);
	}
	else if(before != MezType::None && MezState == MezType::None)
		FSM.Trigger(UnitTrigger::OnMezEnd, logNode);
}

bool Unit::ApplyMez(MezType type)
{
	bool isThere = false;
	VisitPassives(PassiveSkillCompType::Mez, [&](PassiveSkillComp &passive, SkillEffectInst &) {
		isThere |= type == MezType::All || passive.Def->MezType == type;
	});
	return isThere;
}

bool Unit::OnEvent(CombatEventType eventType, const EventParam &param, CombatLogNode &logNode)
try {
	if(eventType == CombatEventType::OnDeadCompletely)
		OnDeadCompletely(param, logNode);
	else if(eventType == CombatEventType::OnBeingHit)
		OnBeingHit(param, logNode);

	// Most events have no receiver and leave no node.
	SkillEventLogNode *node = nullptr;
	// Combined with |= below, so every effect receives the event even after one has reacted.
	bool isHandled = false;
	const auto handles = [eventType](const EffectDef &def) { return def.Handles(eventType); };
	VisitEffects(handles, [&](SkillEffectInst &effect) {
		if(!node) {
			node = &MakeActorNode<SkillEventLogNode>(logNode, *this, param.Caster, param.Target, param.Actor);
			node->EventType = eventType;
			if(node->IsRecordingDetails())
				node->OwnerName = Name();
			// The parent is set at once, so the effects can follow the tree upwards, but the node
			// joins its parent's children only if it gained some of its own.
			node->SetParent(&logNode);
		}
		isHandled |= effect.OnEvent(eventType, param, *node);
	});
	if(node && !node->Childs.empty())
		logNode.AddChild(*node);
	return isHandled;
}
catch(const std::exception &exception) {
	// When events are nested, each level logs the exception on its way out.
	TavroCombatLog::LogError(CombatLogCategory::Unit, "{0}", exception.what());
	throw;
}

} // namespace Tavro
