#pragma once

#include "Engine/Rendering/Graphics.h"

#include <functional>
#include <future>
#include <vector>

namespace Tavro {

/// Something that can be drawn. Its pixels are made when they are first needed, and again whenever the shared page
/// that held them was given to others; so a picture may be kept for ever and costs nothing until it is seen.
class Picture {
public:
	/// The pixels at half the size for each `level`; layers lie one below the other.
	using Recipe = std::function<Pixels(int level)>;
	Picture(int width, int height, Recipe recipe, int layers = 1, int levels = 1)
	    : Width(width), Height(height), Layers(layers), Levels(levels), _recipe(std::move(recipe)), _places(levels)
	{
	}
	explicit Picture(Pixels pixels) : Picture(pixels.Width, pixels.Height, [pixels = std::move(pixels)](int) { return pixels; })
	{
	}

	/// The pixels themselves, for who puts several pictures into one.
	Pixels Make(int level = 0) const { return _recipe(level); }

	/// In pixels.
	const int Width, Height;
	/// Pictures of the same size that belong together and are made at once: ink and outline, a figure and its rim.
	const int Layers;
	/// How often it can be halved.
	const int Levels;
	/// It has colours of its own, so that greyed and flat variants must be made of it. White pictures take those from
	/// their tint.
	bool IsColored = false;
	/// Its recipe takes milliseconds and may run on any thread. The first frames that show it may go without it.
	bool IsSlow = false;
	/// The scale at which it was made: a border is cut off at its width in these pixels.
	float PixelsPerUnit = 1;

private:
	friend class Painter;
	/// A texture that pictures share. They stand in rows, each row as high as the pictures that it was begun for.
	struct Page {
		struct Row {
			int Y, Height, End;
		};
		std::shared_ptr<Graphics::Texture> Texture;
		int Width, Height;
		bool IsShared = false, IsDrawable = false;
		/// Counts how often it was given to others: a place of an earlier generation is lost.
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
