#pragma once

#include "Utils/MersenneTwister.h"

#include <algorithm>

namespace Tavro {

/// The random generator of one fight. Each dungeon owns one, so a fight depends only on its seed and the order of draws.
class CombatRandom {
public:
	void SetSeed(int seed) { _randInst = MersenneTwister(static_cast<uint32_t>(seed)); }

	/// `max` is exclusive, unless it equals `min`.
	int Range(int min, int max) { return _randInst.Next(min, max); }
	float Range(float min, float max) { return min + (max - min) * static_cast<float>(_randInst.NextDouble()); }
	/// 0 to 0.9999.
	float Prob() { return static_cast<float>(_randInst.Next(0, 10000)) / 10000; }
	/// Draws from 0 to 98, not to 99, to match the servers.
	bool CalcPercent(int inProb) { return _randInst.Next(0, 99) < std::clamp(inProb, 0, 100); }

private:
	MersenneTwister _randInst{7891};
};

} // namespace Tavro
