#include "Utils/MersenneTwister.h"

#include <stdexcept>

namespace Tavro {

MersenneTwister::MersenneTwister(uint32_t seed)
{
	for(auto &word : _mt) {
		word = seed;
		seed *= 69069;
	}
}

uint32_t MersenneTwister::NextUInt(uint32_t maxValue)
{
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
	return minValue + Next(static_cast<int>(static_cast<uint32_t>(maxValue) - static_cast<uint32_t>(minValue)));
}

void MersenneTwister::NextBytes(std::span<uint8_t> buffer)
{
	for(auto &byte : buffer)
		byte = static_cast<uint8_t>(Next(256));
}

uint32_t MersenneTwister::GenerateUInt()
{
	if(_mti >= N)
		Regenerate();
	uint32_t y = _mt[_mti++];
	y ^= y >> 11;
	y ^= y << 7 & 0x9d2c5680;
	y ^= y << 15 & 0xefc60000;
	return y ^ y >> 18;
}

void MersenneTwister::Regenerate()
{
	for(int i = 0; i < N; ++i) {
		const uint32_t y = (_mt[i] & 0x80000000) | (_mt[(i + 1) % N] & 0x7fffffff);
		_mt[i] = _mt[(i + M) % N] ^ y >> 1 ^ (y & 1 ? 0x9908b0df : 0);
	}
	_mti = 0;
}

} // namespace Tavro
