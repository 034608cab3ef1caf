#pragma once

namespace Tavro {

/// The engine's clock: the one place that hands out the time of play. `World::Frame` moves it on, and a stopped device
/// clock with it, so that a test plays minutes in a second and the same way twice.
class GameTime {
public:
	/// The length of every fixed step, in seconds of game time.
	static constexpr float FixedStep = 0.02f;

	/// How fast everything runs: waits, delayed calls, tweens, steps and clips. Unchanged within a frame.
	static float Scale;
	/// The length of this frame in game time; and as it really is.
	static float Step, RealStep;
	/// Since the start.
	static double Now, RealNow;
	static unsigned Frame, FixedSteps;

	/// Whether this moment is still to come. Sums of many steps end a hair beside it.
	static bool IsBefore(double moment) { return Now < moment - 1e-5; }

private:
	/// A long pause, such as a load, does not make everything jump.
	static constexpr float LongestStep = 1 / 3.f;

	static void Advance(float realSeconds);
	/// Whether another fixed step is due in this frame.
	static bool TakeFixedStep();

	static float untilFixedStep;
	friend class World;
};

} // namespace Tavro
