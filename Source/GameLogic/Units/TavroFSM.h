#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/Log/FlowLogNodes.h"

namespace Tavro {

class Unit;

/// What a unit does from step to step: walk back, close in, act, wait for a cast, stand under a control effect, lie
/// dead. Its states are fixed, so they are cases of one machine, not objects.
class TavroFSM {
public:
	explicit TavroFSM(Unit &owner) : _owner(owner) {}

	UnitState CurState() const { return _curState; }
	/// One step: the state decides what comes next, then all delays run down. A trigger that moved the machine during
	/// the step has the last word.
	void Tick(uint64_t deltaTime, TickLogNode &tick);
	/// Something happened to the unit. States that don't accept the trigger ignore it.
	void Trigger(UnitTrigger trigger, CombatLogNode &logNode);

private:
	void ChangeState(UnitState state, CombatLogNode &logNode);
	UnitState TickState(UnitState state, uint64_t deltaTime, TickLogNode &tick);
	UnitState OnTrigger(UnitTrigger trigger, CombatLogNode &logNode);
	void OnEnter(UnitState previous, CombatLogNode &logNode);
	void OnExit(CombatLogNode &logNode);
	/// Guided pauses wait for states to begin and to end.
	void TellPause(UnitState state, UnitStateEvent event, CombatLogNode &logNode);

	Unit &_owner;
	UnitState _curState = UnitState::Idle;
	/// Counts the changes of state, to tell whether a trigger came in between.
	uint32_t _changes = 0;
	/// A unit that acted waits; silenced units have a wait of their own.
	struct Delay {
		bool IsDelay = false;
		uint64_t CurDelay = 0;
	};
	Delay _actionDelay, _silenceDelay;
};

} // namespace Tavro
