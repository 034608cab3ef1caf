/*
 * Passes every draw to one generator, made and seeded by the clock on first use; SetSeed restarts
 * its sequence.
 */
#include "Utils/TavroRandom.h"

#include "Utils/CombatRandom.h"
#include "Utils/DeviceClock.h"

namespace Tavro {

namespace {

CombatRandom &Dice()
{
	static CombatRandom dice = [] {
		CombatRandom made;
		// Odd, for an even seed leaves the generator's low bits poor.
		made.SetSeed(static_cast<int>(DeviceClock::UtcNow().Ticks() | 1));
		return made;
	}();
	return dice;
}

} // namespace

void TavroRandom::SetSeed(int seed)
{
	// Maps each seed to an odd one, 5 to 11; unsigned arithmetic lets large seeds wrap.
	Dice().SetSeed(static_cast<int>(static_cast<unsigned>(seed) * 2 + 1));
}

int TavroRandom::Range(int min, int max)
{
	return Dice().Range(min, max);
}

float TavroRandom::Range(float min, float max)
{
	return Dice().Range(min, max);
}

float TavroRandom::Prob()
{
	return Dice().Prob();
}

bool TavroRandom::CalcPercent(int inProb)
{
	return Dice().CalcPercent(inProb);
}

int TavroRandom::GetWeightedRandomIdx(std::span<const float> weights)
{
	float total = 0;
	for(const float weight : weights)
		total += weight;
	float drawn = Range(0.f, total);
	// With weights 1 and 3, a draw of 2.5 exceeds 1, becomes 1.5 and picks index 1.
	for(size_t i = 0; i < weights.size(); drawn -= weights[i++]) {
		if(drawn <= weights[i])
			return static_cast<int>(i);
	}
	// Reached when rounding leaves a remainder, or with an empty list.
	return static_cast<int>(weights.size()) - 1;
}

} // namespace Tavro
