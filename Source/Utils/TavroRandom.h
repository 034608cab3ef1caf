#pragma once

#include <span>

namespace Tavro {

/// Random numbers for cosmetic choices: idle talk, voices, loading pictures, camera moves. Seeded by the clock, unless a test
/// sets a seed. Fights never use it.
class TavroRandom {
public:
	static void SetSeed(int seed);

	/// `max` is exclusive, unless it equals `min`.
	static int Range(int min, int max);
	static float Range(float min, float max);
	/// 0 to 0.9999.
	static float Prob();
	static bool CalcPercent(int inProb);
	/// A random index, weighted; -1 for an empty list.
	static int GetWeightedRandomIdx(std::span<const float> weights);
	/// Whether `val` reaches a number drawn between the two.
	static bool IsRandomBetween(float start, float end, float val) { return val >= Range(start, end); }
	static bool IsRandomBetweenZeroAndOne(float val) { return IsRandomBetween(0, 1, val); }
};

/// Rolls against a probability.
class TavroProb {
public:
	static bool CalcPercent(int inProb) { return TavroRandom::CalcPercent(inProb); }
	/// True with a probability of `value` in `max`.
	static bool Calc(int value, int max) { return value > max || TavroRandom::Range(0, max) < value; }
};

} // namespace Tavro
