/*
 * Animates values over game time with one shared state per tween in a global list. Start adds the
 * state, the setters change it through the returned handle, and StepAll advances it from the next
 * frame on. Advance turns the passed time into a share from 0 to 1, Show eases it and passes it to
 * the step function, and End runs the completion callback. Cancelling only sets a flag; StepAll
 * erases such tweens, and those whose owner is gone, after its loop.
 */
#include "Engine/Time/Tween.h"

#include "Engine/Objects/World.h"
#include "Engine/Time/GameTime.h"

#include <algorithm>

namespace Tavro {

struct Tween::State {
	Ref<Entity> on;
	/// The object, whether the tween is for itself or for a component of it.
	const Object *object;
	float seconds;
	/// Asks for the step once the movement begins, so that it starts from where things are by then.
	std::function<Step()> begin;
	unsigned createdIn = GameTime::Frame;
	Step step = nullptr;
	Callback<> then = nullptr;
	Ease ease = Ease::Default;
	/// Below 0 during the delay.
	float passed = 0;
	int loops = 1;
	bool pingPong = false, isForward = true, isOver = false;

	void Show(float share)
	{
		bool isShown = false;
		World::Guard("tween", [&] {
			if(!step)
				step = begin();
			// On a backward loop the share is mirrored before easing: 0.25 is eased as 0.75.
			step(Eased(ease, isForward ? share : 1 - share));
			isShown = true;
		});
		// A step that threw would throw in every frame: end the tween, so that its completion still runs.
		if(!isShown)
			End();
	}
	void Advance(float by)
	{
		passed += by;
		if(passed < 0)
			return;
		// The margin lets a float sum that falls just short count as the end. With 0 seconds this
		// test fails, so nothing is divided by zero.
		if(passed < seconds - 1e-5f)
			return Show(passed / seconds);
		Show(1);
		// The step may have cancelled or completed this tween, and End then does nothing. A loop
		// count of 0 or less is never counted down, so it runs on.
		if(isOver || (loops > 0 && --loops == 0))
			return End();
		// The surplus goes into the next loop: 0.55 s of a 0.5 s loop continues at 0.05 s. One
		// call ends at most one loop.
		passed = std::max(0.f, passed - seconds);
		isForward ^= pingPong;
	}
	void End()
	{
		// The flag is set before the callback runs, so a callback that completes its own tween
		// does not run twice.
		if(!std::exchange(isOver, true))
			std::exchange(then, nullptr)();
	}
};

std::vector<std::shared_ptr<Tween::State>> &Tween::All()
{
	static auto &all = *new std::vector<std::shared_ptr<State>>;
	return all;
}

// Maps a component to its owner, so cancelling by a component also reaches the tweens of its
// object and of the components beside it.
static const Object *ObjectOf(Entity &on)
{
	auto *component = dynamic_cast<Component *>(&on);
	return component ? &component->Owner() : dynamic_cast<Object *>(&on);
}

Tween Tween::Start(Entity &on, float seconds, std::function<Step()> begin)
{
	All().push_back(std::make_shared<State>(State{on, ObjectOf(on), seconds, std::move(begin)}));
	return Tween(All().back());
}

void Tween::StepAll()
{
	// The count is taken before the loop, so tweens started by a step or callback wait for the
	// next call. They may reallocate the list, hence the copied pointer; erasing waits until the
	// indices are no longer needed.
	auto &all = All();
	for(size_t i = 0, count = all.size(); i < count; ++i)
		if(auto one = all[i]; !one->isOver && one->on && one->createdIn != GameTime::Frame)
			World::Guard("tween", [&] { one->Advance(GameTime::Step); });
	std::erase_if(all, [](const auto &one) { return one->isOver || !one->on; });
}

/// From one value to another; the first is asked for when the movement begins.
template <class T, class From, class Set> static auto Blend(From from, T to, Set set)
{
	// The outer function runs at the first show and fixes `start`; the inner one blends from
	// there: 2 to 10 at t = 0.25 gives 4. `t` is not clamped, so an ease may overshoot.
	return [=]() -> std::function<void(float)> { return [=, start = from()](float t) { set(start + (to - start) * t); }; };
}

Tween Tween::Value(Entity &on, float from, float to, float seconds, std::function<void(float)> step)
{
	return Start(on, seconds, Blend([=] { return from; }, to, std::move(step)));
}

Tween Tween::Value(Entity &on, Vec3 from, Vec3 to, float seconds, std::function<void(Vec3)> step)
{
	return Start(on, seconds, Blend([=] { return from; }, to, std::move(step)));
}

Tween Tween::Value(Entity &on, Color from, Color to, float seconds, std::function<void(Color)> step)
{
	// Animates the share of the mix instead of the color, clamped in case the ease leaves 0 to 1.
	return Value(on, 0, 1, seconds, [=](float t) { step(from.Mix(to, std::clamp(t, 0.f, 1.f))); });
}

Tween Tween::Move(Object &o, Vec3 to, float seconds)
{
	return Start(o, seconds, Blend([&o] { return o.Position(); }, to, [&o](Vec3 at) { o.SetPosition(at); }));
}

Tween Tween::MoveLocal(Object &o, Vec3 to, float seconds)
{
	return Start(o, seconds, Blend([&o] { return o.LocalPosition(); }, to, [&o](Vec3 at) { o.SetLocalPosition(at); }));
}

Tween Tween::Offset(Object &o, Vec2 to, float seconds)
{
	return Start(o, seconds, Blend([&o] { return o.Offset; }, to, [&o](Vec2 at) { o.Offset = at; }));
}

Tween Tween::Turn(Object &o, Vec3 to, float seconds)
{
	return Start(o, seconds, Blend([&o] { return o.LocalEuler(); }, to, [&o](Vec3 degrees) { o.SetLocalEuler(degrees); }));
}

Tween Tween::Scale(Object &o, Vec3 to, float seconds)
{
	return Start(o, seconds, Blend([&o] { return o.LocalScale(); }, to, [&o](Vec3 scale) { o.SetLocalScale(scale); }));
}

Tween Tween::Alpha(Object &o, float to, float seconds)
{
	return Start(o, seconds, Blend([&o] { return o.Alpha; }, to, [&o](float alpha) { o.Alpha = alpha; }));
}

Tween Tween::Call(Entity &on, float seconds, Callback<> then)
{
	return Start(on, seconds, [] { return [](float) {}; }).OnComplete(std::move(then));
}

Tween &Tween::SetEase(Ease ease)
{
	_state->ease = ease;
	return *this;
}

Tween &Tween::SetDelay(float seconds)
{
	// Advance shows nothing while the time is below 0: after a delay of 0.5 s, steps of 0.2 s
	// first show at 0.1 s.
	_state->passed = -seconds;
	return *this;
}

Tween &Tween::SetLoops(int times, bool pingPong)
{
	_state->loops = times;
	_state->pingPong = pingPong;
	return *this;
}

Tween &Tween::OnComplete(Callback<> then)
{
	_state->then = std::move(then);
	return *this;
}

bool Tween::IsRunning() const
{
	return _state && !_state->isOver && _state->on;
}

float Tween::Elapsed() const
{
	return !_state ? 0 : _state->seconds > 0 ? std::clamp(_state->passed / _state->seconds, 0.f, 1.f) : 1;
}

void Tween::Cancel() const
{
	if(_state)
		_state->isOver = true;
}

void Tween::Complete() const
{
	if(IsRunning()) {
		// On a backward loop this shows the start value. Loops that remain are dropped.
		_state->Show(1);
		_state->End();
	}
}

void Tween::Cancel(Entity &on)
{
	for(const auto &one : All())
		if(one->object == ObjectOf(on))
			one->isOver = true;
}

void Tween::CancelAll()
{
	for(const auto &one : All())
		one->isOver = true;
}

bool Tween::IsRunning(Entity &on)
{
	return std::any_of(All().begin(), All().end(),
	                   [&](const auto &one) { return one->object == ObjectOf(on) && !one->isOver && one->on; });
}

} // namespace Tavro
