#pragma once

#include "Engine/Rendering/Pixels.h"

#include <string>

namespace Tavro {

/// Embosses a flat one-colour icon: lit from above, with a dark edge. This takes some milliseconds an icon, so the build does it
/// once and the game reads the result.
class Relief {
public:
	/// In pixels. Icons of the interface are rarely wider on a screen of 1080 pixels; figures are.
	static constexpr int IconSize = 192, FigureSize = 320;

	/// `drawing`: the inside of an SVG picture of 512 x 512, with `currentColor` where it is inked.
	/// A figure comes with its closed holes filled, its rim of light, and the soft shape that it casts.
	static Relief Make(std::string drawing, bool isFigure);

	/// Stores and reads it as a PNG file's content: planes of grey, one below the other.
	std::vector<uint8_t> Encode() const;
	static Relief Decode(std::span<const uint8_t> file);

	bool IsFigure() const { return Planes.size() == size_t(4) * Size * Size; }
	/// White pixels to draw with; for a figure three layers: itself, its rim, its soft shape.
	Pixels ToPixels() const;

	int Size = 0;
	/// How bright and how dense each pixel is; for a figure also its rim and its soft shape.
	std::vector<uint8_t> Planes;
};

} // namespace Tavro
