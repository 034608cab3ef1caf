#pragma once

#include "Engine/Rendering/Shapes.h"

#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace Tavro {

/// An image in memory.
class Pixels {
public:
	Pixels() = default;
	Pixels(int width, int height, Color color = {255, 255, 255, 0})
	    : Width(width), Height(height), Data(size_t(width) * height, color)
	{
	}

	/// A PNG or JPEG file's content; empty when it is neither, broken or larger than 4096 in one direction.
	static Pixels Decode(std::span<const uint8_t> file);
	std::vector<uint8_t> Encode() const;
	void Save(const std::string &path) const;

	Color &At(int x, int y) { return Data[size_t(y) * Width + x]; }
	const Color &At(int x, int y) const { return Data[size_t(y) * Width + x]; }
	explicit operator bool() const { return !Data.empty(); }
	/// Blends another image over this one, tinted by a vertical gradient.
	void Blend(const Pixels &over, int x, int y, Color top = {}, Color bottom = {});
	Pixels Stretched(int width, int height) const;
	/// Half as wide and high; every new pixel is the mean of four.
	Pixels Half() const;

	int Width = 0, Height = 0;
	std::vector<Color> Data;
};

/// Dilates the ink by `radius`, for outlines.
std::vector<uint8_t> Spread(std::span<const uint8_t> ink, int width, int height, float radius);

/// A single-channel image with values from 0 to 1: coverage, height or distance.
class Plane {
public:
	Plane() = default;
	Plane(int width, int height, float value = 0) : Width(width), Height(height), Data(size_t(width) * height, value) {}

	float &At(int x, int y) { return Data[size_t(y) * Width + x]; }
	float At(int x, int y) const { return Data[size_t(y) * Width + x]; }
	/// A box blur, applied twice.
	void Blur(int radius);

	int Width = 0, Height = 0;
	std::vector<float> Data;
};

} // namespace Tavro
