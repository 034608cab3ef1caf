/*
 * Drives a unit through its fight in two ways: Tick lets the current state choose the next one,
 * and Trigger changes the state from outside if the current state accepts it. Both end in
 * ChangeState, which runs the exit and enter steps and counts the change. Since an action in a
 * tick can set off triggers on the same unit, both compare that count before they apply their own
 * result. The states read the owner's CurAction and MezState, so the owner must update these
 * before it ticks or triggers the machine.
 */
#include "GameLogic/Units/TavroFSM.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/TavroCombatLog.h"

namespace Tavro {

namespace {

// Packs states into a bit mask, one bit for each enum value, so that Trigger can test the current
// state with a shift.
constexpr auto States = [](auto... states) { return ((1u << int(states)) | ...); };

/// The states in which a trigger is accepted.
constexpr uint32_t AcceptedIn(UnitTrigger trigger)
{
	using enum UnitState;
	constexpr uint32_t mez = States(MezStun, MezFortify, MezExausted, MezSilence, MezSleep);
	switch(trigger) {
	case UnitTrigger::OnExploration:
		return mez | States(Idle, Moving, Action, Casting, Channeling, Dead);
	case UnitTrigger::OnEnterCombat:
		return States(Idle, Exploration);
	case UnitTrigger::OnFinishCombat:
		return mez | States(Idle, Moving, Action, Actioning, Casting, Channeling, Dead);
	case UnitTrigger::OnDead:
		return mez | States(Moving, Action, Actioning, Casting, Channeling);
	case UnitTrigger::OnCancelCasting:
		return mez | States(Actioning, Casting, Channeling);
	case UnitTrigger::ClosedToTarget:
		return States(Moving);
	case UnitTrigger::OnMez:
		return States(Moving, Action, Actioning, Casting, Channeling);
	case UnitTrigger::OnMezEnd:
		return mez;
	// An empty mask marks a trigger that has no handling, which Trigger reports apart from one
	// that comes in the wrong state.
	default:
		return 0;
	}
}

UnitState StateOf(MezType mez, UnitState otherwise)
{
	switch(mez) {
	case MezType::Silence:
		return UnitState::MezSilence;
	case MezType::Sleep:
		return UnitState::MezSleep;
	case MezType::Stun:
		return UnitState::MezStun;
	case MezType::Fortify:
		return UnitState::MezFortify;
	case MezType::Exausted:
		return UnitState::MezExausted;
	default:
		return otherwise;
	}
}

/// The position from which the unit fights: just within its range, and beside any friend that stands there or arrives first.
TavroPosition CheckCollision(const Unit &actor, const Unit &target)
{
	// The extra 0.1 takes the unit just inside its range, so that rounding doesn't leave it short:
	// at distance 5 with range 1.5 it walks 3.6 and stops at 1.4.
	const float way = TavroPosition::Distance(actor.Position, target.Position) - actor.GetRange(target) + 0.1f;
	TavroPosition arrival = actor.Position.GetArrivalPosition(target.Position, way);
	const auto friends = actor.Dungeon.GetFriends(actor);
	if(!friends)
		return arrival;
	for(const UnitPtr &other : *friends) {
		const float room = other->UnitSize + actor.UnitSize;
		// Skips the unit itself, friends whose goal leaves room for both, and friends with a
		// longer way to go than this unit, which gets there first.
		if(other.get() == &actor || TavroPosition::Distance(other->ArrivalPosition, arrival) > room ||
		   TavroPosition::Distance(other->Position, other->ArrivalPosition) > way)
			continue;
		// Keeps the direction from the friend's goal to this one but sets its length to the sum of
		// both sizes: two units of size 0.5 end up 1 apart. The first friend in the way decides.
		TavroPosition aside = arrival - other->ArrivalPosition;
		aside.SetDistance(room);
		return aside + other->ArrivalPosition;
	}
	return arrival;
}

void AddMoving(const Unit &actor, const Unit *target, TickLogNode &tick)
{
	auto &node = tick.Make<UnitMovingLogNode>();
	node.ActorId = actor.ObjectId;
	if(target)
		node.TargetId = target->ObjectId;
	node.Position = actor.Position;
	tick.AddChild(node);
}

} // namespace

void TavroFSM::Tick(uint64_t deltaTime, TickLogNode &tick)
{
	const uint32_t changes = _changes;
	const UnitState next = TickState(_curState, deltaTime, tick);
	// A trigger during the tick (the unit's own action killed or stunned it) overrides the tick's result.
	if(changes == _changes)
		ChangeState(next, tick);
	for(Delay *delay : {&_actionDelay, &_silenceDelay}) {
		if(!delay->IsDelay)
			continue;
		// Compares before subtracting because the delay is unsigned. A wait of 1000 with ticks of
		// 300 falls to 700, 400 and 100 and ends in the fourth tick.
		if(delay->CurDelay < deltaTime)
			delay->IsDelay = false;
		else
			delay->CurDelay -= deltaTime;
	}
}

void TavroFSM::Trigger(UnitTrigger trigger, CombatLogNode &logNode)
{
	if(!AcceptedIn(trigger)) {
		TavroCombatLog::LogError(CombatLogCategory::None, "invalid trigger({0}) FSM", trigger);
		return;
	}
	if(!(AcceptedIn(trigger) >> int(_curState) & 1)) {
		TavroCombatLog::LogError(CombatLogCategory::None, "invalid trigger FSM({0}) in trigger({1})\n", _curState, trigger);
		return;
	}
	const uint32_t changes = _changes;
	const UnitState next = OnTrigger(trigger, logNode);
	if(changes == _changes)
		ChangeState(next, logNode);
}

void TavroFSM::ChangeState(UnitState state, CombatLogNode &logNode)
{
	if(state == _curState)
		return;
	// The exit step still sees the old state, the enter step the new one. The count goes up before
	// OnEnter, so a tick or trigger that is still under way notices the change.
	OnExit(logNode);
	const UnitState previous = _curState;
	_curState = state;
	++_changes;
	OnEnter(previous, logNode);
}

UnitState TavroFSM::OnTrigger(UnitTrigger trigger, CombatLogNode &logNode)
{
	const bool isCasting = _curState == UnitState::Casting || _curState == UnitState::Channeling;
	switch(trigger) {
	case UnitTrigger::OnExploration:
		return UnitState::Exploration;
	case UnitTrigger::OnEnterCombat:
		return UnitState::Moving;
	case UnitTrigger::OnFinishCombat:
		return _owner.CombatSideType == CombatSideType::Player ? UnitState::Idle : UnitState::Destroyed;
	case UnitTrigger::OnDead:
		return UnitState::Dead;
	case UnitTrigger::OnCancelCasting:
		return isCasting ? UnitState::Action : _curState;
	case UnitTrigger::OnMez:
		// The cast is cancelled while the state is still Casting or Channeling; the crowd control
		// state follows after it.
		if(isCasting)
			_owner.OnCancelCasting(logNode);
		return StateOf(_owner.MezState, _curState);
	case UnitTrigger::OnMezEnd:
		// The unit stays under control while MezState still names an effect, so the owner must
		// clear it before sending this trigger.
		return _owner.MezState == MezType::None ? UnitState::Action : _curState;
	default:
		return _curState;
	}
}

UnitState TavroFSM::TickState(UnitState state, uint64_t deltaTime, TickLogNode &tick)
{
	Dungeon &dungeon = _owner.Dungeon;
	switch(state) {
	case UnitState::Exploration: {
		TavroPosition target = _owner.InitialPosition;
		if(dungeon.DungeonType == DungeonType::Arena)
			target.SetPos(target.X, 0);
		// A fixed step for each tick, whatever its length: a speed of 2.5 gives 0.75.
		_owner.Position.MoveToPos(target, _owner.MoveSpeed() * 0.3f);
		_owner.Position.SetDir(0, _owner.CombatSideType == CombatSideType::Player ? 1.0f : -1.0f);
		_owner.ArrivalPosition = target;
		AddMoving(_owner, nullptr, tick);
		return state;
	}
	case UnitState::Moving: {
		Unit *target = dungeon.GetNearestEnemy(_owner, 1, true);
		if(!target)
			return UnitState::Idle;
		// Measured before the step, so a unit that walks into range in this tick changes to Action
		// in the next one at the earliest.
		const bool isInRange = TavroPosition::Distance(_owner.Position, target->Position) <= _owner.GetRange(*target);
		if(!isInRange) {
			const TavroPosition arrival = CheckCollision(_owner, *target);
			_owner.Position.MoveToPos(arrival, float(double(deltaTime)) / 1000 * _owner.MoveSpeed());
			_owner.ArrivalPosition = arrival;
		}
		AddMoving(_owner, target, tick);
		return isInRange ? UnitState::Action : state;
	}
	case UnitState::Action:
	// Silence blocks skills, not basic attacks.
	case UnitState::MezSilence: {
		if(!dungeon.IsInCombat())
			return UnitState::Idle;
		Unit *target = dungeon.GetNearestEnemy(_owner, 1, true);
		if(!target || dungeon.GetDistance(&_owner, target) > _owner.GetRange(*target))
			return UnitState::Moving;
		Delay &delay = state == UnitState::Action ? _actionDelay : _silenceDelay;
		if(delay.IsDelay)
			return state;
		SkillActionLogNode *node = _owner.DoAction(*target, tick);
		// No action started, so the unit keeps its state and tries again in the next tick.
		if(!node)
			return state;
		tick.AddChild(*node);
		if(_owner.IsCasting())
			return UnitState::Casting;
		if(_owner.IsChanneling())
			return UnitState::Channeling;
		// The wait runs from the start of the action, alongside the action itself. Casts and
		// channels have returned above; OnEnter sets a wait for them where one is due.
		delay = {true, uint64_t(_owner.AttackSpeed())};
		return UnitState::Actioning;
	}
	case UnitState::Actioning:
		// Relies on Unit::Tick clearing a finished CurAction after this step; cleared earlier, the
		// unit would run into the error below.
		if(_owner.CurAction)
			return _owner.CurAction->IsActioned() ? UnitState::Action : state;
		TavroCombatLog::LogError(CombatLogCategory::Unit, "invalid unit state : no skill {0}", _owner.Name());
		return UnitState::Action;
	case UnitState::Casting:
		return !dungeon.IsInCombat() ? UnitState::Idle : _owner.IsCasting() ? state : UnitState::Actioning;
	case UnitState::Channeling:
		return !dungeon.IsInCombat() ? UnitState::Idle : _owner.IsChanneling() ? state : UnitState::Action;
	default:
		return state;
	}
}

void TavroFSM::TellPause(UnitState state, UnitStateEvent event, CombatLogNode &logNode)
{
	const auto action =
	    state == UnitState::Actioning && _owner.CurAction ? _owner.CurAction->GetSkillActionType() : SkillActionType::None;
	_owner.Dungeon.OnPauseEvent(&_owner, PauseCommandType::PauseCommand_UnitFSM, *logNode.DungeonLogNode,
	                            {int(state), int(event), int(action)});
}

void TavroFSM::OnEnter(UnitState previous, CombatLogNode &logNode)
{
	const auto isEnemyLeft = [this] { return _owner.Dungeon.GetNearestEnemy(_owner, 1, true); };
	switch(_curState) {
	case UnitState::Idle:
		_owner.ResetUnitStatus();
		break;
	case UnitState::Actioning:
		TellPause(UnitState::Actioning, UnitStateEvent::OnEnter, logNode);
		break;
	case UnitState::Channeling:
		// For guided pauses a channel is an action like any other.
		if(isEnemyLeft())
			TellPause(UnitState::Actioning, UnitStateEvent::OnEnter, logNode);
		break;
	case UnitState::MezStun:
	case UnitState::MezFortify:
	case UnitState::MezExausted:
	case UnitState::MezSleep:
		TellPause(UnitState::Action, UnitStateEvent::OnEnter, logNode);
		break;
	case UnitState::Action:
	case UnitState::MezSilence: {
		TellPause(UnitState::Action, UnitStateEvent::OnEnter, logNode);
		// After a cancelled cast or a finished channel the unit waits as after an attack.
		const bool wasCasting = previous == UnitState::Casting || previous == UnitState::Channeling;
		// Coming from Action means that the unit was just silenced, since ChangeState ignores a
		// change to the same state. A completed cast arrives from Actioning and sets no wait here.
		if(previous == UnitState::Action || (wasCasting && isEnemyLeft()))
			(_curState == UnitState::Action ? _actionDelay : _silenceDelay) = {true, uint64_t(_owner.AttackSpeed())};
		break;
	}
	default:
		break;
	}
}

void TavroFSM::OnExit(CombatLogNode &logNode)
{
	if(_curState == UnitState::Actioning || _curState == UnitState::Channeling)
		TellPause(UnitState::Actioning, UnitStateEvent::OnExit, logNode);
}

} // namespace Tavro
