/*
 * Runs a skill from its creation out of game data or player records to the end of each use.
 * DoSkill opens a use, triggers the linked relic and sets the timers; Tick then finishes a cast,
 * applies the components at the invoke time and marks the use as over at the action time. Channels
 * take their own path in TickChannel, where several ticks can overlap. The components are applied
 * through InvokeSkill, and the target is kept as an id that is looked up again when needed.
 */
#include "GameLogic/Skills/Skill.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Log/Members.h"
#include "Utils/TavroEnum.h"
#include "Utils/Trunc.h"

namespace Tavro {

namespace {

constexpr CombatErrorLog<CombatLogCategory::Skill> LogError{};

// SetLevel logs a level above this and keeps the old one.
constexpr uint32_t HighestLevel = 100'000;

ObjectClass ClassOf(SkillType type)
{
	switch(type) {
	case SkillType::Attack:
		return ObjectClass::SkillAttack;
	case SkillType::Casting:
		return ObjectClass::SkillCasting;
	case SkillType::Channeling:
		return ObjectClass::SkillChanneling;
	case SkillType::Relic:
		return ObjectClass::SkillRelic;
	case SkillType::Passive:
		return ObjectClass::SkillPassive;
	case SkillType::External:
		return ObjectClass::SkillExternal;
	default:
		return ObjectClass::SkillActive;
	}
}

/// A node about a use of the skill. The target may have left since the use began, so only its id is known.
template <class T> T &MakeActionNode(CombatLogNode &at, const Skill &skill, const ObjectId &target)
{
	T &node = MakeActorNode<T>(at, skill.Owner, &skill.Owner, nullptr, &skill.Actor);
	node.TargetId = target;
	node.SkillId = skill.ObjectId;
	node.SkillAreaType = skill.Def.IsAreaEffect ? SkillAreaType::Area : SkillAreaType::Single;
	return node;
}

/// True when the skill has a record that names a known type, whether or not the rest of the record is sound.
bool HasSkillType(uint64_t skillUid)
{
	const auto *spec = GameDataManager::GetData<GameData::SkillInfoSpec>(skillUid);
	return spec && TavroEnum::ParseEnum<SkillType>(spec->SkillType()) != SkillType::None;
}

std::shared_ptr<Skill> CreateFromItem(const GameData::SkillItemSpec &item, uint32_t level, Unit &owner,
                                      const GameLogic::SkillSlot *slot)
{
	if(const SkillDef *def = owner.Dungeon.Defs().GetSkill(item.SkillUid()))
		return std::make_shared<Skill>(*def, owner, level, slot ? slot->Mastery : 0);
	// Only an unknown type is reported here. A known type without a definition is left to the
	// caller, and the database version of Create logs it, so one failure there gives one message.
	if(!HasSkillType(item.SkillUid()))
		LogError("invalid skill info : {0}\n", item.SkillUid());
	return nullptr;
}

} // namespace

GameLogic::SkillSlot GameLogic::SkillSlot::Create(const DBSchema::DBSkillSlot &record)
{
	return {record.dbid(), record.mastery()};
}

GameLogic::SkillSlot GameLogic::SkillSlot::Create(const SharedSkillSlot &record)
{
	return {record.slotDbId, record.mastery};
}

// Def and Owner are held by reference and must outlive the skill. A level of 0 becomes 1.
Skill::Skill(const SkillDef &def, Unit &owner, uint32_t level, uint32_t mastery)
    : Def(def), Owner(owner), ObjectId(ObjectManager::GetId(ClassOf(def.Type))), Actor{def.BaseUid,   def.Uid,
                                                                                       def.Type,      SkillActorType::Skill,
                                                                                       def.Attribute, std::max(level, 1u),
                                                                                       mastery},
      _manaCost(def.ManaCost), _invokeTime(def.InvokeTime), _actionTime(def.ActionTime)
{
	// A channel of 3200 with ticks of 500 gets 6 slots, since the rest of the division is dropped.
	// The tick must not be 0, and at least one must fit, because TickChannel reads the last slot.
	if(def.Type == SkillType::Channeling)
		_ticks.resize(def.CastingTime / def.ChannelingTick);
}

std::shared_ptr<Skill> Skill::Create(uint64_t uid, Unit &owner)
{
	if(const SkillDef *def = owner.Dungeon.Defs().GetSkill(uid))
		return std::make_shared<Skill>(*def, owner);
	LogError("invalid skill info : {0} for {1}", GameDataManager::GetStrByUid(uid), owner.Name());
	return nullptr;
}

std::shared_ptr<Skill> Skill::Create(const DBSchema::DBSkill &record, Unit &owner, const GameLogic::SkillSlot *slot)
{
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(record.uid());
	if(!item) {
		LogError("invalid skill item : {0}", record.uid());
		return nullptr;
	}
	std::shared_ptr<Skill> skill = CreateFromItem(*item, record.level(), owner, slot);
	if(skill)
		skill->DbId = record.dbid();
	else if(HasSkillType(item->SkillUid()))
		LogError("failed to load skill : {0}\n", item->SkillUid());
	return skill;
}

// Unlike the database version, this one logs nothing when the item is missing.
std::shared_ptr<Skill> Skill::Create(const SharedSkillInfo &record, Unit &owner, const GameLogic::SkillSlot *slot)
{
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(record.uid);
	return item ? CreateFromItem(*item, record.level, owner, slot) : nullptr;
}

SkillActionType Skill::GetSkillActionType() const
{
	return IsPassive() ? SkillActionType::None : Def.Type == SkillType::Attack ? SkillActionType::Attack : SkillActionType::Skill;
}

void Skill::SetLevel(uint32_t level)
{
	if(level > HighestLevel)
		LogError("[Skill] ({0}) invalid skill level {1}", Def.Uid, level);
	else
		Actor.Level = level;
}

void Skill::ResetSkillActionTime(int64_t diff)
{
	// The difference is added to the current time, so successive changes accumulate.
	const int64_t time = int64_t(_actionTime) + diff;
	if(diff < 0 && time <= 0)
		LogError("zero actionTime in attack[{0}]", GameDataManager::GetStrByUid(Def.Uid));
	// Clamped before the conversion, since a negative value would turn into a huge unsigned time.
	_actionTime = uint64_t(std::max<int64_t>(time, 0));
	// Taken from Def and not from the current value, so that it can recover. With an action time
	// of 1000 and an invoke time of 600, a change of -500 gives 500 and 500, and +500 then brings
	// back 1000 and 600.
	_invokeTime = std::min(_actionTime, Def.InvokeTime);
}

// A use

SkillActionLogNode *Skill::DoSkill(Unit *target, CombatLogNode &at)
{
	if(!target || IsPassive())
		return nullptr;
	// A relic has no timing: its components and then its passive list are applied within this
	// call, and it needs no ticks.
	if(Def.Type == SkillType::Relic) {
		auto &node = MakeActionNode<RelicActionLogNode>(at, *this, target->ObjectId);
		node.RelicSkillUid = Def.Uid;
		InvokeSkill(node);
		OnActive(node);
		return &node;
	}

	auto &node = MakeActionNode<SkillActionLogNode>(at, *this, target->ObjectId);
	node.ManaCost = GetManaCost();
	_target = target->ObjectId;
	_curTime = 0;
	_isInvoked = _isActioned = false;
	// The relic acts before the cast and channel times are worked out below, so a change that it
	// makes to the owner's CastingSpeed can already count.
	if(Relic) {
		node.RelicLogNode = Relic->DoSkill(target, at);
		Owner.OnUpdateEffect(node);
		// The relic's hit may be reflected and kill the owner, who then starts no cast or channel.
		if(!Owner.IsLive() && (Def.Type == SkillType::Casting || Def.Type == SkillType::Channeling)) {
			// With both flags set the use counts as over and the components are not applied.
			_isInvoked = _isActioned = true;
			return &node;
		}
	}

	const auto enhanced = [&](uint64_t time) {
		return TruncTo<uint64_t>(Owner.ApplyEnhance(EnhanceType::CastingSpeed, float(time), &node));
	};
	switch(Def.Type) {
	case SkillType::Attack:
		node.ManaCost = 0;
		node.AddDetailLog("AttackSpeed : {0}", Owner.AttackSpeed());
		return &node;
	case SkillType::Casting:
		_timeLeft = enhanced(Def.CastingTime);
		// A time that comes out as 0 starts nothing, and the caller gets none.
		_isCasting = _timeLeft;
		node.AddDetailLog("Start Casting Skill : {0} / CastingTime : {1}", Def.Key, _timeLeft);
		return _isCasting ? &node : nullptr;
	case SkillType::Channeling:
		_timeLeft = _enhancedChannelingTime = enhanced(Def.CastingTime);
		// The first tick comes after one full tick length, not at the start of the channel.
		_nextTick = _enhancedChannelingTick = enhanced(Def.ChannelingTick);
		_tickCount = 0;
		std::fill(_ticks.begin(), _ticks.end(), ChannelTick());
		_isChanneling = _timeLeft;
		node.AddDetailLog("Start Channeling Skill : {0} / Channeling: {1}", Def.Key, _timeLeft);
		return _isChanneling ? &node : nullptr;
	default:
		return &node;
	}
}

void Skill::Tick(uint64_t deltaTime, TickLogNode &tick)
{
	if(Def.Type == SkillType::Channeling)
		return TickChannel(deltaTime, tick);
	if(_isCasting) {
		_timeLeft -= std::min(_timeLeft, deltaTime);
		if(_timeLeft)
			return;
		// The step that ends the cast does no more. The clock toward the invoke time starts with
		// the next step, and what is left of this one is dropped: with 30 remaining, a step of 50
		// loses 20.
		_isCasting = false;
		auto &node = MakeActionNode<CompleteCastingLogNode>(tick, *this, _target);
		node.AddDetailLog("Completed Casting Skill : {0} / CastingTime : {1}", Def.Key, _timeLeft);
		tick.AddChild(node);
		return;
	}
	_curTime += deltaTime;
	// This comes before the test of the action time, so a step long enough to pass both still
	// applies the skill.
	if(!_isInvoked && _curTime >= _invokeTime) {
		auto &node = MakeActionNode<SkillInvokeActionLogNode>(tick, *this, _target);
		// Set before InvokeSkill, which may replace it with the immune result.
		node.ResultType = Def.ResultType;
		node.CastingTime = Def.CastingTime;
		node.ManaCost = GetManaCost();
		InvokeSkill(node);
		if(Def.Type == SkillType::Attack) {
			Owner.AddMana(1, node);
			Owner.OnAttack(*this, node);
		}
		else {
			// The event is raised after the components were applied, not when the casting time ran
			// out.
			if(Def.Type == SkillType::Casting)
				Tell(CombatEventType::OnCastingComplete, node);
			Owner.OnSkill(*this, node);
		}
		_isInvoked = true;
		tick.AddChild(node);
	}
	if(_curTime >= _actionTime)
		_isActioned = true;
}

void Skill::TickChannel(uint64_t deltaTime, TickLogNode &tick)
{
	const auto isTargetLive = [this] {
		const Unit *target = Owner.Dungeon.GetUnit(_target);
		return target && target->IsLive();
	};
	if(!isTargetLive()) {
		Owner.OnCancelCasting(tick);
		return;
	}
	const bool isDue = _nextTick < deltaTime;
	// Unsigned arithmetic that comes out right while a step is no longer than the time left plus
	// one tick. With 20 left, ticks of 500 and a step of 50 it gives 20 + 500 - 50 = 470; with 200
	// left no tick is due and it gives 150.
	_nextTick += (isDue ? _enhancedChannelingTick : 0) - deltaTime;
	_timeLeft -= std::min(_timeLeft, deltaTime);

	// Each tick that began runs its own course, as if it were a skill of its own.
	for(uint32_t i = 0; i < _tickCount; ++i) {
		ChannelTick &one = _ticks[i];
		if(one.CurTime >= _actionTime)
			continue;
		one.CurTime += deltaTime;
		if(one.IsInvoked || one.CurTime < _invokeTime)
			continue;
		auto &node = MakeActionNode<SkillInvokeActionLogNode>(tick, *this, _target);
		node.ResultType = Def.ResultType;
		// If this cancels the channel, OnCancelCasting sets _tickCount to 0, and the loop ends
		// after this pass.
		InvokeSkill(node);
		tick.AddChild(node);
		one.IsInvoked = true;
	}
	// Ticks begin in slot order, so when the last slot reaches the action time, the others have
	// too. _isChanneling is tested because an invoke above may have led to a cancel.
	if(_isChanneling && _ticks.back().CurTime >= _actionTime) {
		auto &node = MakeActionNode<CompleteCastingLogNode>(tick, *this, _target);
		node.IsChanneling = true;
		node.AddDetailLog("Completed Channeling Skill : {0} / ChannelingTime : {1}", Def.Key, _timeLeft);
		Tell(CombatEventType::OnChannelingComplete, node);
		_tickCount = 0;
		_isChanneling = false;
		_isActioned = true;
		Owner.OnSkill(*this, node);
		tick.AddChild(node);
	}
	// When the time is used up, the ticks that are still missing follow one by one.
	if(!_isChanneling || _tickCount == _ticks.size() || (!isDue && _timeLeft))
		return;
	// At most one tick begins in a step. The loop above has already run, so the new tick's clock
	// starts with the next step.
	++_tickCount;
	auto &node = MakeActionNode<ChannelingTickLogNode>(tick, *this, _target);
	node.IsChanneling = true;
	node.AddDetailLog("Channeling Tick: {0} / CastingTime : {1}", Def.Key, _timeLeft);
	Tell(CombatEventType::OnChannelingTick, node);
	// Passes the channel time reached and the whole: the third tick of 500 in a channel of 3000
	// gives 1500 and 3000.
	node.ApplyChannelingTick(_tickCount * _enhancedChannelingTick, _enhancedChannelingTime);
	tick.AddChild(node);
	// The tick event may have led to the target's death, so it is checked again at once.
	if(!isTargetLive())
		Owner.OnCancelCasting(tick);
}

void Skill::Tell(CombatEventType eventType, SkillActionLogNode &node)
{
	// The target is looked up by its id at this moment, so handlers may get none if it has left.
	Owner.OnEvent(eventType, {CombatEventCategory::Action, &Owner, &Owner, Owner.Dungeon.GetUnit(node.TargetId), &Actor}, node);
}

void Skill::InvokeSkillComp(const std::vector<SkillCompInfo> &list, SkillActionLogNode &node)
{
	for(const SkillCompInfo &info : list) {
		node.AddDetailLog("Invoke {0}SkillComp : {1}", info.SkillCompType, info.Key);
		// The qualifier is needed because the member of the same name hides the free function.
		Tavro::InvokeSkillComp(info, Owner, Actor, node);
	}
}

void Skill::InvokeSkill(SkillActionLogNode &node)
{
	node.AddDetailLog("Invoke Skill : {0}, Level : {1}", Name(), Actor.Level);
	InvokeSkillComp(Def.ArrayList, node);
	InvokeSkillComp(Def.ActiveList, node);
	// This runs between the lists, so the results of arrays and actives decide and those of
	// effects do not. One immune result among several is enough.
	for(CombatLogNode *child : node.Childs)
		if(const auto *result = child->As<SkillCompLogNode>(); result && result->IsImmune)
			node.ResultType = GameData::SkillResult_Immune;
	InvokeSkillComp(Def.EffectList, node);
	if(Def.Type != SkillType::Relic)
		Tell(Def.Type == SkillType::Attack ? CombatEventType::OnAttack : CombatEventType::OnSkill, node);
}

bool Skill::OnCancelCasting(CombatLogNode &logNode)
{
	// Refuses a casting or channeling skill that is not in that phase, which includes a finished
	// cast that waits for its invoke time. Other types pass and lose an invoke that is still
	// pending.
	if((Def.Type == SkillType::Casting && !_isCasting) || (Def.Type == SkillType::Channeling && !_isChanneling))
		return false;
	_timeLeft = _nextTick = _tickCount = 0;
	_isCasting = _isChanneling = false;
	// Keeps Tick from applying the components; for a cast, the clock still runs on to the action
	// time.
	_isInvoked = true;
	auto &node = MakeActionNode<CancelCastingLogNode>(logNode, *this, _target);
	node.ResultType = GameData::SkillResult_Interrupted;
	logNode.AddChild(node);
	return true;
}

// Passive skills

bool Skill::OnEvent(CombatEventType eventType, const EventParam &, CombatLogNode &logNode)
{
	return IsPassive() && eventType == CombatEventType::OnEnterCombat && OnActive(logNode);
}

// DoSkill also calls this for a relic, so the type is not tested here. A dead owner gets nothing.
bool Skill::OnActive(CombatLogNode &logNode)
{
	if(!Owner.IsLive())
		return false;
	auto &node = MakeActorNode<SkillPassiveLogNode>(logNode, Owner, &Owner, nullptr, &Actor);
	node.SkillId = ObjectId;
	node.PassiveSkillUid = Def.Uid;
	node.PassiveSkillType = Def.Type;
	node.AddDetailLog("Passive Skill On : {0}", Def.Key);
	for(const SkillCompInfo &info : Def.PassiveList) {
		logNode.AddDetailLog("Invoke ContinuousSkillComp : {0}", info.Key);
		DoApplyAura(info, Owner, Actor, node);
	}
	logNode.AddChild(node);
	return true;
}

} // namespace Tavro
