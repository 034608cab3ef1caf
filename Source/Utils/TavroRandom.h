#pragma once

#include <span>

namespace Tavro {

/// Chance where nothing hangs on it: idle talk, voices, loading pictures, camera moves. It starts by the clock and
/// differs from run to run, unless a test chooses a seed. Fights never draw from it.
class TavroRandom {
public:
	static void SetSeed(int seed);

	/// `max` itself is never drawn, unless it is `min`.
	static int Range(int min, int max);
	static float Range(float min, float max);
	/// 0 to 0.9999.
	static float Prob();
	static bool CalcPercent(int inProb);
	/// A place in the list, the likelier the greater its weight; -1 in an empty one.
	static int GetWeightedRandomIdx(std::span<const float> weights);
	/// Whether `val` reaches a number drawn between the two.
	static bool IsRandomBetween(float start, float end, float val) { return val >= Range(start, end); }
	static bool IsRandomBetweenZeroAndOne(float val) { return IsRandomBetween(0, 1, val); }
};

/// Yes or no by a given chance.
class TavroProb {
public:
	static bool CalcPercent(int inProb) { return TavroRandom::CalcPercent(inProb); }
	/// `value` out of `max` times.
	static bool Calc(int value, int max) { return value > max || TavroRandom::Range(0, max) < value; }
};

} // namespace Tavro
