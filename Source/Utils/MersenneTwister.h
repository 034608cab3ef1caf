#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace Tavro {

/// The generator behind every draw that decides a fight: MT19937 as first published, with a seeding of its own.
/// The combat server runs the same one. Written out here because no library promises the same draws everywhere.
class MersenneTwister {
public:
	/// Seed 0 makes a generator that only ever yields 0.
	explicit MersenneTwister(uint32_t seed = 4357);

	uint32_t NextUInt() { return GenerateUInt(); }
	/// 0 to `maxValue`, inclusive.
	uint32_t NextUInt(uint32_t maxValue);
	uint32_t NextUInt(uint32_t minValue, uint32_t maxValue);
	/// The upper bound is exclusive. A range of one value consumes no random number.
	int Next(int maxValue = 2147483647);
	int Next(int minValue, int maxValue);
	/// 0 to less than 1.
	double NextDouble() { return GenerateUInt() * 0x1p-32; }
	void NextBytes(std::span<uint8_t> buffer);
	uint32_t GenerateUInt();

private:
	void Regenerate();

	static constexpr int N = 624, M = 397;
	std::array<uint32_t, N> _mt;
	int _mti = N;
};

} // namespace Tavro
