#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Time/Ease.h"

namespace Tavro {

/// An animation of one value over game time, owned by an object or component. It starts in the next frame, goes on while its
/// owner is inactive, and is dropped without its completion callback when the owner is destroyed.
///   Tween::Scale(Owner(), 0, 0.1f).SetEase(Ease::InQuad).OnComplete({this, [this] { Close(); }});
/// The returned value is a handle: copies mean the same tween.
class Tween {
public:
	Tween() = default;

	/// Calls `step` with each value, and with the last one at the end.
	static Tween Value(Entity &on, float from, float to, float seconds, std::function<void(float)> step);
	static Tween Value(Entity &on, Vec3 from, Vec3 to, float seconds, std::function<void(Vec3)> step);
	static Tween Value(Entity &on, Color from, Color to, float seconds, std::function<void(Color)> step);
	/// Starts from the value that the object has when the tween starts.
	static Tween Move(Object &object, Vec3 to, float seconds);
	static Tween MoveLocal(Object &object, Vec3 to, float seconds);
	/// Animates the offset from the layout position.
	static Tween Offset(Object &object, Vec2 to, float seconds);
	static Tween Turn(Object &object, Vec3 toLocalEuler, float seconds);
	static Tween Scale(Object &object, Vec3 to, float seconds);
	static Tween Scale(Object &object, float to, float seconds) { return Scale(object, {to, to, to}, seconds); }
	static Tween Alpha(Object &object, float to, float seconds);
	/// A delay: only calls `then` at the end.
	static Tween Call(Entity &on, float seconds, Callback<> then);

	Tween &SetEase(Ease ease);
	Tween &SetDelay(float seconds);
	/// The number of loops; -1 is endless. `pingPong`: every second loop runs backwards.
	Tween &SetLoops(int times, bool pingPong = false);
	Tween &OnComplete(Callback<> then);

	bool IsRunning() const;
	/// The normalized time, before easing.
	float Elapsed() const;
	/// Stops at the current value, without the completion callback.
	void Cancel() const;
	/// Jumps to the end.
	void Complete() const;

	/// Cancels all tweens of this object or component.
	static void Cancel(Entity &on);
	static void CancelAll();
	static bool IsRunning(Entity &on);

private:
	struct State;
	explicit Tween(std::shared_ptr<State> state) : _state(std::move(state)) {}
	static std::vector<std::shared_ptr<State>> &All();
	using Step = std::function<void(float)>;
	static Tween Start(Entity &on, float seconds, std::function<Step()> begin);
	static void StepAll();

	std::shared_ptr<State> _state;
	friend class World;
};

} // namespace Tavro
