/*
 * Yields a reproducible sequence of random numbers from 624 words of state. All draws come from
 * GenerateUInt, which refills the state when it is used up. One draw more or less shifts all that
 * follow, so the number of draws per call matters as much as the results.
 */
#include "Utils/MersenneTwister.h"

#include <stdexcept>

namespace Tavro {

namespace {

constexpr uint32_t MATRIX_A = 0x9908b0df, UPPER_MASK = 0x80000000, LOWER_MASK = 0x7fffffff;
constexpr uint32_t TEMPERING_MASK_B = 0x9d2c5680, TEMPERING_MASK_C = 0xefc60000;
constexpr int TEMPERING_SHIFT_U = 11, TEMPERING_SHIFT_S = 7, TEMPERING_SHIFT_T = 15, TEMPERING_SHIFT_L = 18;

} // namespace

MersenneTwister::MersenneTwister(uint32_t seed)
{
	for(auto &word : _mt) {
		word = seed;
		// Wraps modulo 2 to the 32nd. Seed 0 stays 0 in each word.
		seed *= 69069;
	}
}

uint32_t MersenneTwister::NextUInt(uint32_t maxValue)
{
	// A `maxValue` of 0 makes the divisor infinite and gives 0, but still takes a draw.
	return static_cast<uint32_t>(GenerateUInt() / (4294967295.0 / maxValue));
}

uint32_t MersenneTwister::NextUInt(uint32_t minValue, uint32_t maxValue)
{
	if(minValue >= maxValue)
		throw std::out_of_range("MersenneTwister: an empty range");
	return static_cast<uint32_t>(GenerateUInt() / (4294967295.0 / (maxValue - minValue)) + minValue);
}

int MersenneTwister::Next(int maxValue)
{
	if(maxValue < 0)
		throw std::out_of_range("MersenneTwister: an end below zero");
	return maxValue > 1 ? static_cast<int>(NextDouble() * maxValue) : 0;
}

int MersenneTwister::Next(int minValue, int maxValue)
{
	if(maxValue < minValue)
		throw std::out_of_range("MersenneTwister: an end before the beginning");
	// Subtracting as unsigned avoids signed overflow. A range wider than an int turns negative and
	// throws in Next.
	return minValue + Next(static_cast<int>(static_cast<uint32_t>(maxValue) - static_cast<uint32_t>(minValue)));
}

void MersenneTwister::NextBytes(std::span<uint8_t> buffer)
{
	// Each byte takes a whole draw.
	for(auto &byte : buffer)
		byte = static_cast<uint8_t>(Next(256));
}

uint32_t MersenneTwister::GenerateUInt()
{
	if(_mti >= N)
		Regenerate();
	uint32_t y = _mt[_mti++];
	y ^= y >> TEMPERING_SHIFT_U;
	// The shift binds tighter than the mask.
	y ^= y << TEMPERING_SHIFT_S & TEMPERING_MASK_B;
	y ^= y << TEMPERING_SHIFT_T & TEMPERING_MASK_C;
	return y ^ y >> TEMPERING_SHIFT_L;
}

void MersenneTwister::Regenerate()
{
	for(int i = 0; i < N; ++i) {
		const uint32_t y = (_mt[i] & UPPER_MASK) | (_mt[(i + 1) % N] & LOWER_MASK);
		// Works in place, so the order counts: from i = 227 on, the index wraps to words already
		// renewed in this pass.
		_mt[i] = _mt[(i + M) % N] ^ y >> 1 ^ (y & 1 ? MATRIX_A : 0);
	}
	_mti = 0;
}

} // namespace Tavro
