#pragma once

#include "Utils/MersenneTwister.h"

#include <algorithm>

namespace Tavro {

/// The dice of one fight. Each dungeon owns its own, so its course depends on the seed and on the order of draws,
/// and on nothing that happens beside it.
class CombatRandom {
public:
	void SetSeed(int seed)
	{
		_seed = seed;
		_randInst = MersenneTwister(static_cast<uint32_t>(seed));
	}

	/// `max` itself is never drawn, unless it is `min`.
	int Range(int min, int max) { return _randInst.Next(min, max); }
	float Range(float min, float max) { return min + (max - min) * static_cast<float>(_randInst.NextDouble()); }
	/// 0 to 0.9999.
	float Prob() { return static_cast<float>(_randInst.Next(0, 10000)) / 10000; }
	/// There are 99 faces, 0 to 98: the servers roll the same die.
	bool CalcPercent(int inProb) { return _randInst.Next(0, 99) < std::clamp(inProb, 0, 100); }

private:
	MersenneTwister _randInst{7891};
	/// -1 until somebody chooses one.
	int _seed = -1;
};

} // namespace Tavro
