#pragma once

namespace Tavro {

/// The engine's clock, the only source of game time. `World::Frame` advances it, along with a frozen device clock, so that a test
/// plays minutes in a second, deterministically.
class GameTime {
public:
	/// The length of every fixed step, in seconds of game time.
	static constexpr float FixedStep = 0.02f;

	/// The time scale of waits, delayed calls, tweens, steps and clips. Constant within a frame.
	static float Scale;
	/// The duration of this frame: scaled and unscaled.
	static float Step, RealStep;
	/// The real duration of a fixed step, for what a faster game must not shorten.
	static float RealFixedStep() { return FixedStep / Scale; }
	/// Seconds since the start: scaled and unscaled.
	static double Now, RealNow;
	static unsigned Frame, FixedSteps;

	/// Whether this time is still in the future, with a tolerance for rounding errors.
	static bool IsBefore(double moment) { return Now < moment - 1e-5; }

private:
	/// The cap on a frame's duration, so that a long pause such as a load causes no jump.
	static constexpr float LongestStep = 1 / 3.f;

	static void Advance(float realSeconds);
	/// Whether another fixed step is due in this frame.
	static bool TakeFixedStep();

	static float untilFixedStep;
	friend class World;
};

} // namespace Tavro
