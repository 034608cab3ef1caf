#pragma once

#include "Engine/Rendering/Graphics.h"

#include <functional>
#include <future>
#include <vector>

namespace Tavro {

/// A drawable image. Its pixels are generated on first use, and again after its atlas page was recycled; so a picture may be kept
/// forever and costs nothing until it is drawn.
class Picture {
public:
	/// Generates the pixels of a mip level; layers are stacked vertically.
	using Recipe = std::function<Pixels(int level)>;
	Picture(int width, int height, Recipe recipe, int layers = 1, int levels = 1)
	    : Width(width), Height(height), Layers(layers), Levels(levels), _recipe(std::move(recipe)), _places(levels)
	{
	}
	explicit Picture(Pixels pixels) : Picture(pixels.Width, pixels.Height, [pixels = std::move(pixels)](int) { return pixels; })
	{
	}

	/// Generates the pixels, for composing several pictures into one.
	Pixels Make(int level = 0) const { return _recipe(level); }

	/// In pixels.
	const int Width, Height;
	/// Pictures of the same size that belong together and are made at once: ink and outline, a figure and its rim.
	const int Layers;
	/// The number of mip levels.
	const int Levels;
	/// It has colours of its own, so that greyed and flat variants must be made of it. White pictures take those from
	/// their tint.
	bool IsColored = false;
	/// Its recipe takes a while and may run on any thread. The first frames that show it may go without it.
	bool IsSlow = false;
	/// The scale at which it was made: a border is cut off at its width in these pixels.
	float PixelsPerUnit = 1;

private:
	friend class Painter;
	/// An atlas texture that pictures share. They are packed in rows, each as high as its first picture.
	struct Page {
		struct Row {
			int Y, Height, End;
		};
		std::shared_ptr<Graphics::Texture> Texture;
		int Width, Height;
		bool IsShared = false;
		/// Incremented when the page is recycled, which invalidates the places of earlier generations.
		unsigned Generation = 1, LastFrame = 0;
		std::vector<Row> Rows = {};
		int Bottom = 0;
	};
	struct Place {
		std::shared_ptr<Picture::Page> On;
		unsigned Generation = 0, Epoch = 0;
		int X = 0, Y = 0, Width = 0, Height = 0;
		/// Valid while a worker makes it.
		std::future<Pixels> Coming;
	};
	Recipe _recipe;
	/// For each level; then the same for the greyed and for the flat variant.
	std::vector<Place> _places;
};

/// A picture together with how it is shown.
struct Sprite {
	std::shared_ptr<Tavro::Picture> Picture;
	/// The tint: a gradient from top to bottom.
	Color Top{}, Bottom{};
	int Layer = 0;
	/// The nine-slice border, and how far the picture extends beyond its area, as shadows do.
	float Border = 0, Overhang = 0;

	explicit operator bool() const { return bool(Picture); }
	bool operator==(const Sprite &) const = default;
};

} // namespace Tavro
