/*
 * Runs the life of a buff, debuff or aura, from a pooled object to its end. Create fills the
 * object from the definition and a snapshot of the caster's stats; SetDuration has to follow,
 * since a new effect has no time left and counts as over. Tick and OnUpdateStack raise events, and
 * OnEvent passes them to the passives and to the definition's event entries, which lead back into
 * InvokeSkillComp. Ending an effect only marks it dead or leaves it without stacks;
 * EffectPool::EndStep resets retired objects, so references to them hold until then.
 */
#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/Trunc.h"

namespace Tavro {

// The pool

SkillEffectInst &EffectPool::Make()
{
	// Each effect is allocated on its own, so its address stays the same when `_all` grows.
	if(_free.empty())
		return *_all.emplace_back(std::make_unique<SkillEffectInst>());
	SkillEffectInst &effect = *_free.back();
	_free.pop_back();
	return effect;
}

void EffectPool::EndStep()
{
	// Only here do retired effects reach the free list, so Make can't hand one out again while the
	// step that removed it is still running.
	for(SkillEffectInst *effect : _retired) {
		// Reset the effect, but keep the capacity of its list of passives.
		std::vector<PassiveSkillComp> passives = std::move(effect->PassiveList);
		passives.clear();
		*effect = SkillEffectInst();
		effect->PassiveList = std::move(passives);
		_free.push_back(effect);
	}
	_retired.clear();
}

// Start

SkillEffectInst &SkillEffectInst::Create(const EffectDef &def, SkillEffectInstType type, Unit &caster, Unit &target,
                                         const SkillActor &actor)
{
	SkillEffectInst &effect = caster.Dungeon.Effects.Make();
	effect.Def = &def;
	effect.ObjectId = ObjectManager::GetId(type == SkillEffectInstType::Standard ? ObjectClass::SkillEffectStandard
	                                       : type == SkillEffectInstType::Aura   ? ObjectClass::SkillEffectAuraInst
	                                                                             : ObjectClass::SkillEffectInstRelic);
	effect.EffectInstType = type;
	effect.Caster = &caster;
	effect.Target = &target;
	effect.Actor = actor;
	effect.Actor.ActorType = SkillActorType::SkillContinuous;
	// The copied actor may belong to another effect, as it does in Clone, and then points to that
	// one. It has to point to this object, or the components would read the wrong stack count.
	effect.Actor.Effect = &effect;
	// Has to be set before the damage pools, because BaseAmount multiplies a stackable active by
	// the effect's stacks.
	effect._stackCount = def.InitStack;
	// A snapshot: later changes to the caster's stats don't reach GetStat. The entry for attack
	// speed keeps its 0.
	for(size_t stat = 0; stat < effect._stats.size(); ++stat)
		if(stat != GameData::ST_AttackSpeed)
			effect._stats[stat] = caster.StatMap[stat].Stat;

	for(const ActiveDef *active : def.PooledActives) {
		const int64_t power = Defended(caster.AttackPower(), caster.Defence(), caster.Level);
		const SkillComp comp = {.Owner = caster, .Actor = effect.Actor, .Active = active};
		effect.DamagePools.push_back({active, TruncToInt64(float(comp.BaseAmount()) + active->ApFactor * float(power))});
	}
	for(const PassiveDef *passive : def.Passives) {
		PassiveSkillComp &comp = effect.PassiveList.emplace_back();
		comp.Def = passive;
		LoadPassive(comp, effect);
	}
	return effect;
}

SkillEffectInst &SkillEffectInst::Clone(Unit &target, uint32_t stackCount)
{
	// The copy is a Standard effect even when the original is an aura. Its pools and passives are
	// built anew from the definition, so what is left in the original's pools isn't carried over.
	SkillEffectInst &clone = Create(*Def, SkillEffectInstType::Standard, *Caster, target, Actor);
	clone._stackCount = stackCount;
	ResetDuration();
	return clone;
}

void SkillEffectInst::OnDoApply(CombatLogNode &logNode)
{
	if(!logNode.IsRecordingDetails())
		return;
	for(const OnEventSkillCompInfo &entry : Def->OnEventList)
		logNode.AddDetailLog("SkillInst({0}) OnEvent {1}:{2}", Name(), entry.EventType, entry.Info.SkillCompType);
	for(const PassiveSkillComp &passive : PassiveList)
		logNode.AddDetailLog("SkillInst({0}) Passive {1} abs {2} per {3}", Name(), passive.Def->PassiveType, passive.BaseAbsolute,
		                     passive.BasePercent);
}

// Duration and ticks

void SkillEffectInst::SetDuration(uint64_t duration)
{
	// A duration of 0 means no time limit: IsDurationOver then stays false although no time
	// remains. With a limit, the first tick comes after TickDuration, or after 1000 when the
	// definition has none.
	_durationMax = duration;
	if(duration) {
		_durationRemain = duration;
		_tickRemain = Def->TickDuration ? Def->TickDuration : 1000;
	}
	else
		_isDurationExist = false;
}

void SkillEffectInst::SetDurationBigger(uint64_t duration)
{
	// With 3000 left, 5000 replaces it and also restarts the tick timer, while 2000 changes
	// nothing.
	if(_durationRemain < duration)
		SetDuration(duration);
}

void SkillEffectInst::ChangeDuration(int64_t diff)
{
	// The sum is signed so that it can fall below 0 before it is cut off: 2000 left and a change
	// of -3000 give 0, not a huge unsigned number. The maximum and the tick timer stay as they
	// are.
	if(_isDurationExist)
		_durationRemain = uint64_t(std::max<int64_t>(int64_t(_durationRemain) + diff, 0));
}

void SkillEffectInst::Tick(uint64_t deltaTime, TickLogNode &tick)
{
	// Raises at most one tick for each call and carries the overshoot into the next: with 60 left,
	// a step of 100 and a tick length of 1000, the timer becomes 960.
	if(deltaTime < _tickRemain)
		_tickRemain -= deltaTime;
	else {
		// With a tick length of 0 the unsigned timer wraps around, so the effect ticks only once.
		_tickRemain = _tickRemain - deltaTime + Def->TickDuration;
		OnEvent(CombatEventType::OnSkillEffectTick, EventParam::OfEffect(*this), tick);
	}
	// Comes after the tick, so an effect whose last tick and end fall into the same step still
	// ticks. Taking the smaller value keeps the remaining time from wrapping below 0.
	_durationRemain -= std::min(deltaTime, _durationRemain);
	if(IsDurationOver())
		_state = SkillContinuousState::Dead;
}

// Stacks and removal

void SkillEffectInst::OnUpdateStack(CombatLogNode &logNode)
{
	if(!_diffStackCount)
		return;
	const uint32_t before = _stackCount;
	// With 3 stacks and a maximum of 5, a change of +4 gives 5 and raises the event, since the
	// count rose to the maximum. A change of -4 gives 0, which makes IsLive false. An effect that
	// is already full raises nothing.
	_stackCount = uint32_t(std::clamp<int64_t>(int64_t(before) + _diffStackCount, 0, Def->MaxStack));
	if(_stackCount > before && IsMaxStack())
		OnEvent(CombatEventType::OnSkillEffectMaxStack, EventParam::OfEffect(*this), logNode);
	_diffStackCount = 0;
}

void SkillEffectInst::DoOver(CombatLogNode &logNode)
{
	_state = SkillContinuousState::Dead;
	const SkillComp comp = {.Owner = *Caster, .Actor = Actor, .Effect = Def};
	logNode.AddChild(MakeCompNode<RemoveContinuousLogNode>(logNode, *Caster, Target, &comp));
	if(IsAura() && !HasMemberList)
		TavroCombatLog::LogError(CombatLogCategory::Skill, "Get target aura error in OnDoOver.");
}

uint32_t SkillEffectInst::DoOver(uint32_t stackCount)
{
	// Asked for 5 stacks when it has 3, it takes 3, returns 3 and dies.
	const uint32_t taken = std::min(stackCount, _stackCount);
	_stackCount -= taken;
	if(!_stackCount)
		_state = SkillContinuousState::Dead;
	return taken;
}

// Applying the effect

bool SkillEffectInst::CheckActive(const Unit &unit) const
{
	return IsAura() ? std::find(Members.begin(), Members.end(), unit.ObjectId) != Members.end() : Target == &unit;
}

int64_t *SkillEffectInst::FindDamagePool(const ActiveDef &active)
{
	// Matches by address, so `active` has to be the very object that the definition lists, not an
	// equal copy.
	for(auto &[def, pool] : DamagePools)
		if(def == &active)
			return &pool;
	return nullptr;
}

bool SkillEffectInst::OnEvent(CombatEventType eventType, const EventParam &param, CombatLogNode &logNode)
{
	// Other events stop here, before OnUpdated too, so an effect that is to receive transferred
	// damage has to handle OnSkillEffectApply.
	if(!Def->Handles(eventType))
		return false;
	const TavroStackTrace trace(Caster->Dungeon);
	if(!trace.IsValid()) {
		TavroCombatLog::LogFatal(CombatLogCategory::DungeonStackOverFlow, "StackOverflow skilleffect {0}", Uid());
		return false;
	}
	// An event raised while another is being logged writes into the same node; only the call that
	// made the node attaches it, and only if it has children.
	auto *node = logNode.As<SkillEventLogNode>();
	const bool isNew = !node;
	if(isNew) {
		node = &MakeActorNode<SkillEventLogNode>(logNode, *Target, param.Caster, param.Target, param.Actor);
		node->EventType = eventType;
		node->SetParent(&logNode);
		if(node->IsRecordingDetails()) {
			node->OwnerName = Target->Name();
			node->AddDetailLog("OnEvent : {0}", eventType);
		}
	}

	bool isHandled = false;
	for(PassiveSkillComp &passive : PassiveList)
		isHandled |= OnPassiveEvent(passive, *this, eventType, param, *node);
	for(const OnEventSkillCompInfo &entry : Def->OnEventList)
		if(entry.EventType == eventType)
			isHandled |= InvokeSkillComp(entry.Info, *Caster, Actor, *node, eventType);
	// Gets the caller's node rather than the event node, because it looks for the transfer in that
	// node's parent.
	isHandled |= OnUpdated(eventType, logNode);

	if(isNew && !node->Childs.empty())
		logNode.AddChild(*node);
	// Spent once for each handled event, however many components reacted. With 2 stacks and a
	// StackSpend of 3 the count stops at 0, and the effect is no longer live.
	if(isHandled)
		_stackCount -= std::min(Def->StackSpend, _stackCount);
	return isHandled;
}

bool SkillEffectInst::OnUpdated(CombatEventType eventType, CombatLogNode &logNode)
{
	if(eventType != CombatEventType::OnSkillEffectApply)
		return false;
	const auto *transfer = logNode.Parent ? logNode.Parent->As<TransferDamagePassiveSkillCompLogNode>() : nullptr;
	if(!transfer)
		return false;
	for(auto &[active, pool] : DamagePools)
		transfer->AddShareTo(pool);
	bool isTaken = !DamagePools.empty();
	for(PassiveSkillComp &passive : PassiveList)
		if(passive.Def->Type == PassiveSkillCompType::BarrierDamageByTransferDamage) {
			transfer->AddShareTo(passive.Amount);
			// The barrier's size has just grown by the transferred share, so its original size has
			// to follow.
			passive.OrigAmount = passive.Amount;
			isTaken = true;
		}
	return isTaken;
}

void SkillEffectInst::GetEnhanceValue(EnhanceType type, float &abs, float &plus, float &minus, CombatLogNode &node)
{
	for(const PassiveSkillComp &passive : PassiveList) {
		// Collected apart from the totals, so a passive that returns false leaves them untouched.
		// Absolute and plus values add up, but minus values multiply: 0.8 and 0.5 give 0.4. The
		// neutral start for minus is therefore 1, for the caller's total as well.
		float ownAbs = 0, ownPlus = 0, ownMinus = 1;
		if(!Tavro::GetEnhanceValue(passive, *this, type, ownAbs, ownPlus, ownMinus, node))
			continue;
		node.AddDetailLog("Enhance Type:{0}name:{1}, abs:{2}, plus:{3}, minus:{4}", type, Name(), abs, ownPlus, ownMinus);
		abs += ownAbs;
		plus += ownPlus;
		minus *= ownMinus;
	}
}

} // namespace Tavro
