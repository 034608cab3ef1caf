#pragma once

#include "Engine/Rendering/Graphics.h"

#include <functional>
#include <vector>

namespace Tavro {

/// Something that can be drawn. Its pixels are made when they are first needed, and again whenever the shared page
/// that held them was given to others; so a picture may be kept for ever and costs nothing until it is seen.
class Picture {
public:
	/// The pixels at half the size for each `level`; layers lie one below the other.
	using Recipe = std::function<Pixels(int level)>;
	Picture(int width, int height, Recipe recipe, int layers = 1, int levels = 1)
	    : Width(width), Height(height), Layers(layers), _recipe(std::move(recipe)), _places(levels)
	{
	}
	explicit Picture(Pixels pixels) : Picture(pixels.Width, pixels.Height, [pixels = std::move(pixels)](int) { return pixels; })
	{
	}

	/// In pixels.
	const int Width, Height;
	/// Pictures of the same size that belong together and are made at once: ink and outline, a figure and its rim.
	const int Layers;
	/// It has colours of its own: greyed and flat variants are kept beside it. White pictures take those from their tint.
	bool IsColored = false;

private:
	friend class Painter;
	struct Page {
		std::shared_ptr<Graphics::Texture> Texture;
		int Size[2];
		unsigned Generation = 1, LastFrame = 0;
		int ShelfX = 0, ShelfY = 0, ShelfHeight = 0;
	};
	struct Place {
		std::shared_ptr<Picture::Page> On;
		unsigned Generation = 0;
		int X = 0, Y = 0;
	};
	Recipe _recipe;
	std::vector<Place> _places;
};

/// A picture together with how it is shown.
struct Sprite {
	std::shared_ptr<Tavro::Picture> Picture;
	/// What each of its pixels is multiplied by, from the top to the bottom.
	Color Top{}, Bottom{};
	int Layer = 0;
	/// The part at each side that keeps its size when the middle is stretched, and how far the picture reaches out of
	/// the place that it is given, as shadows do.
	float Border = 0, Overhang = 0;

	explicit operator bool() const { return bool(Picture); }
	bool operator==(const Sprite &) const = default;
};

} // namespace Tavro
