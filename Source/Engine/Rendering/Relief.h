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

	/// `drawing`: the inside of an SVG picture of 512 x 512. `currentColor`, which is also the default, takes the tint; black is
	/// a groove; any other colour stays as it is on a figure. What stands in `<Paint>` colours only what is drawn before it. A
	/// figure comes with its closed holes filled, its rim of light, and the soft shape that it casts.
	static Relief Make(std::string_view drawing, bool isFigure);

	/// Stores and reads it as a PNG file's content: planes of grey, one below the other.
	std::vector<uint8_t> Encode() const;
	static Relief Decode(std::span<const uint8_t> file);

	bool IsFigure() const { return Planes.size() >= size_t(4) * Size * Size; }
	/// Pixels to draw with; for a figure three layers: itself, its rim, its soft shape.
	Pixels ToPixels(Color tint = {255, 255, 255}) const;

	int Size = 0;
	/// How bright and how dense each pixel is; for a figure also its rim and its soft shape. A figure with colours of its own has
	/// four more: how much of the tint shows, and red, green and blue of the rest.
	std::vector<uint8_t> Planes;
};

} // namespace Tavro
