/*
 * Holds a colour in four bytes; each operation works channel by channel and returns a new colour.
 */
#pragma once

#include <cstdint>

namespace Tavro {

/// An RGBA colour.
struct Color {
	uint8_t r = 255, g = 255, b = 255, a = 255;

	bool operator==(const Color &) const = default;
	/// Multiplies per channel: white changes nothing.
	Color operator*(Color by) const
	{
		// Adding 127 rounds to the nearest: 255 times 128 stays 128.
		auto times = [](int a, int b) { return uint8_t((a * b + 127) / 255); };
		return {times(r, by.r), times(g, by.g), times(b, by.b), times(a, by.a)};
	}
	// Expects an alpha from 0 to 1 and rounds down: half of 255 is 127.
	Color Fade(float alpha) const { return {r, g, b, uint8_t(a * alpha)}; }
	Color Mix(Color to, float t) const
	{
		auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(from + (to - from) * t + .5f); };
		return {mix(r, to.r), mix(g, to.g), mix(b, to.b), mix(a, to.a)};
	}
};

} // namespace Tavro
