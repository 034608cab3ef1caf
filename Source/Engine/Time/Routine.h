#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace Tavro {

class RoutineHandle;

/// What a routine waits for before its next step. A plain value: `co_await Seconds(0.3f)`. It may be kept and waited
/// for any number of times, by any number of routines.
class Wait {
public:
	enum Kind { Frame, FixedStep, Time, Condition };
	constexpr Wait(Kind kind = Frame, float seconds = 0) : kind(kind), seconds(seconds) {}
	constexpr bool operator==(const Wait &other) const
	{
		return kind == other.kind && seconds == other.seconds && kind != Condition;
	}

	Kind kind;
	/// In game time.
	float seconds;
};
constexpr Wait NextFrame()
{
	return {};
}
constexpr Wait NextFixedStep()
{
	return Wait::FixedStep;
}
constexpr Wait Seconds(float seconds)
{
	return {Wait::Time, seconds};
}

/// A wait that polls a condition in every frame.
class ConditionWait {
public:
	std::function<bool()> isOver;
};
/// g++ 12 destroys a closure twice when it is made in the same expression as a `co_await`. The rule turns the crash
/// into a compile error. Capture `this`, numbers, or locals by reference.
template <class F> ConditionWait Until(F &&condition)
{
	static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<F>,
	              "this condition captures something that needs a destructor: name it on the line before");
	return {std::forward<F>(condition)};
}

/// A coroutine that runs in steps and waits in between. It starts suspended: pass it to `Component::StartRoutine`, or await it
/// inside another routine.
class Routine {
public:
	struct promise_type;
	using Handle = std::coroutine_handle<promise_type>;

	Routine() = default;
	explicit Routine(Handle handle) : _handle(handle) {}
	Routine(Routine &&other) noexcept : _handle(std::exchange(other._handle, {})) {}
	Routine &operator=(Routine &&other) noexcept
	{
		std::swap(_handle, other._handle);
		return *this;
	}
	~Routine()
	{
		if(_handle)
			_handle.destroy();
	}

	/// Resumes the routine if this kind of tick ends its current wait. False once it has finished; its exceptions propagate.
	bool Step(Wait::Kind tick);

private:
	bool IsWaiting(Wait::Kind tick) const;
	bool StepInner(Wait::Kind tick);

	Handle _handle;
};

/// A handle to a started routine. Copies refer to the same routine; an empty handle counts as finished.
class RoutineHandle {
public:
	bool IsRunning() const { return _running && *_running; }
	/// Stops the routine: it is never resumed.
	void Stop() const
	{
		if(_running)
			*_running = false;
	}
	explicit operator bool() const { return IsRunning(); }

private:
	std::shared_ptr<bool> _running;
	friend class Component;
	friend class Routines;
	friend struct Routine::promise_type;
};

struct Routine::promise_type {
	Wait wait;
	bool hasBegun = false;
	/// The frame or fixed step in which the wait began; a wait never ends in the same one.
	unsigned since = 0;
	/// The end of a wait for some seconds, in game time.
	double due = 0;
	std::function<bool()> isOver;
	Routine inner;
	std::exception_ptr error;

	Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
	std::suspend_always initial_suspend() noexcept { return {}; }
	std::suspend_always final_suspend() noexcept { return {}; }
	void return_void() {}
	void unhandled_exception() { error = std::current_exception(); }

	/// The awaited values are moved into the promise, so that the awaiter itself owns nothing: compilers still
	/// mishandle temporaries that live across a suspension.
	struct Waiter {
		promise_type &promise;
		bool await_ready() noexcept { return false; }
		void await_suspend(std::coroutine_handle<>) noexcept {}
		void await_resume()
		{
			if(promise.error)
				std::rethrow_exception(std::exchange(promise.error, {}));
		}
	};
	Waiter await_transform(Wait next);
	Waiter await_transform(ConditionWait next)
	{
		isOver = std::move(next.isOver);
		return await_transform(Wait::Condition);
	}
	/// The awaited routine's first step runs at once.
	Waiter await_transform(Routine next)
	{
		inner = std::move(next);
		return {*this};
	}
	/// Waits for a routine that is already under way.
	Waiter await_transform(RoutineHandle next)
	{
		isOver = [running = std::move(next._running)] { return !running || !*running; };
		return await_transform(Wait::Condition);
	}
};

/// What a routine may be given. References die before its first step, unless they are to a component; a lambda's
/// captures die with the lambda; of functions and plain structs see `Until`.
template <class P> constexpr bool MayEnterRoutine()
{
	using T = std::remove_cvref_t<P>;
	if constexpr(requires { &T::operator(); })
		return false;
	else if constexpr(std::is_reference_v<P>)
		return std::is_polymorphic_v<T>;
	else
		return !std::is_aggregate_v<T> || std::is_trivially_destructible_v<T>;
}

} // namespace Tavro

template <class... Parameters> struct std::coroutine_traits<Tavro::Routine, Parameters...> {
	static_assert((Tavro::MayEnterRoutine<Parameters>() && ...),
	              "a routine is no lambda, and takes values: no references, no functions, no plain structs with destructors");
	using promise_type = Tavro::Routine::promise_type;
};
