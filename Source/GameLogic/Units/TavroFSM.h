#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/Log/FlowLogNodes.h"

namespace Tavro {

class Unit;

/// The state machine of a unit: walking to its place, approaching a target, acting, casting, under crowd control or dead.
class TavroFSM {
public:
	explicit TavroFSM(Unit &owner) : _owner(owner) {}

	UnitState CurState() const { return _curState; }
	/// Runs one step: the current state selects the next one, then the delays count down. When a trigger changed the state
	/// during the step, that change stays.
	void Tick(uint64_t deltaTime, TickLogNode &tick);
	/// Reports something that happened to the unit. States that don't accept the trigger ignore it.
	void Trigger(UnitTrigger trigger, CombatLogNode &logNode);

private:
	void ChangeState(UnitState state, CombatLogNode &logNode);
	UnitState TickState(UnitState state, uint64_t deltaTime, TickLogNode &tick);
	UnitState OnTrigger(UnitTrigger trigger, CombatLogNode &logNode);
	void OnEnter(UnitState previous, CombatLogNode &logNode);
	void OnExit(CombatLogNode &logNode);
	/// Reports the begin or end of a state to the dungeon, whose guided pauses may wait for it.
	void TellPause(UnitState state, UnitStateEvent event, CombatLogNode &logNode);

	Unit &_owner;
	UnitState _curState = UnitState::Idle;
	/// Counts the changes of state, to tell whether a trigger came in between.
	uint32_t _changes = 0;
	/// The wait between two actions. Silenced units have one of their own.
	struct Delay {
		bool IsDelay = false;
		uint64_t CurDelay = 0;
	};
	Delay _actionDelay, _silenceDelay;
};

} // namespace Tavro
