/*
 * Drives coroutines by ticks. await_transform records what a routine waits for, IsWaiting tests
 * it, and Step resumes the routine when the wait is over, serving an inner routine first. Step
 * returns true as long as the routine is unfinished.
 */
#include "Engine/Time/Routine.h"

#include "Engine/Time/GameTime.h"

namespace Tavro {

Routine::promise_type::Waiter Routine::promise_type::await_transform(Wait next)
{
	wait = next;
	// Remembers the current count, so that even a wait of 0 seconds lasts until a later frame.
	since = next.kind == Wait::FixedStep ? GameTime::FixedSteps : GameTime::Frame;
	due = GameTime::Now + next.seconds;
	return {*this};
}

bool Routine::IsWaiting(Wait::Kind tick) const
{
	const promise_type &promise = _handle.promise();
	Wait::Kind kind = promise.wait.kind;
	// Fixed-step waits end only in fixed ticks, and other waits only in other ticks.
	if(kind == Wait::FixedStep || tick == Wait::FixedStep)
		return kind != tick || promise.since == GameTime::FixedSteps;
	if(promise.since == GameTime::Frame)
		return true;
	return kind == Wait::Time ? GameTime::IsBefore(promise.due) : kind == Wait::Condition && !promise.isOver();
}

/// Steps the routine that this one waits for. False once it is over.
bool Routine::StepInner(Wait::Kind tick)
{
	promise_type &promise = _handle.promise();
	try {
		if(promise.inner.Step(tick))
			return true;
	}
	catch(...) {
		// Kept in the promise instead of leaving here, so that the outer routine is still resumed.
		promise.error = std::current_exception();
	}
	promise.inner = {};
	return false;
}

bool Routine::Step(Wait::Kind tick)
{
	promise_type &promise = _handle.promise();
	if(promise.inner._handle ? StepInner(tick) : promise.hasBegun && IsWaiting(tick))
		return true;
	// Repeats when an inner routine ends in its first step, so the outer one loses no tick.
	do {
		promise.hasBegun = true;
		promise.isOver = nullptr;
		_handle.resume();
		if(_handle.done()) {
			if(promise.error)
				std::rethrow_exception(std::exchange(promise.error, {}));
			return false;
		}
		// The first step of an inner routine belongs to the same step.
	} while(promise.inner._handle && !StepInner(tick));
	return true;
}

} // namespace Tavro
