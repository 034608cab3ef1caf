#pragma once

#include "Engine/Rendering/Picture.h"

#include <chrono>
#include <optional>
#include <string>

namespace Tavro {

class PictureWorkers;

/// Draws on the virtual screen: 1080 x 1920 units, wider or longer as the device's shape asks, y up. Pictures, frames
/// and letters share a few pages, so that most of a screen is a few calls to the graphics.
class Painter {
public:
	explicit Painter(std::unique_ptr<Graphics> graphics);
	~Painter();

	/// The virtual screen, and how many pixels a unit takes.
	float Width() const { return _width; }
	float Height() const { return _height; }
	float Scale() const { return _scale; }
	Rect Screen() const { return {0, 0, _width, _height}; }

	/// In pixels; 0 for no limit. A larger screen is drawn at this size, and stretched.
	int LongestSide = 0;

	/// While on, slow pictures are made by other threads and drawn from the frame in which they are ready. While off,
	/// every frame is complete, as a test or a screenshot needs it.
	void MakeSlowPicturesAside(bool isOn);
	/// Has a slow picture made now, because it will soon be seen at this width.
	void Expect(const Sprite &sprite, float width) { Prepare(sprite, width * _scale); }

	/// One frame is everything between these two.
	void Begin(Color background = {0, 0, 0});
	void End();
	/// The frame as it is so far.
	Pixels Capture();
	/// A new window is about to be drawn: the former picture stays until all of its words are made, for two frames at most.
	void AwaitWords() { _patience = 2; }
	/// Frees all pages: what is drawn from now on is made anew.
	void Forget();

	/// How everything is placed and coloured.
	struct State {
		Affine Place;
		/// On the screen; nothing is drawn outside of it.
		Rect Clip;
		float Alpha = 1;
		/// Additive blending.
		bool IsLight = false;
		/// Desaturation from 0 to 1, and a brightness factor.
		float Grey = 0, Brightness = 1;
		/// One colour for everything, where its alpha is not 0.
		Color Flat{0, 0, 0, 0};
	};
	/// Changes of the state last as long as the scope:
	///   Painter::Scope scope(painter);
	///   scope->Alpha *= .5f;
	///   scope.Scale(center, {1.1f, 1.1f});
	class Scope {
	public:
		explicit Scope(Painter &painter) : _painter(painter) { painter._states.push_back(painter._states.back()); }
		~Scope() { _painter._states.pop_back(); }
		Scope(const Scope &) = delete;
		Scope &operator=(const Scope &) = delete;

		State *operator->() { return &_painter._states.back(); }
		/// Move, turn and scale compose with the current transform.
		void Move(Vec2 by);
		void Scale(Vec2 around, Vec2 factor);
		/// In degrees, counter-clockwise.
		void Turn(Vec2 around, float degrees);
		/// Intersects the current clip with the area. A rotated area is clipped by its bounding rectangle.
		void Clip(Rect area);

	private:
		Painter &_painter;
	};
	const State &Now() const { return _states.back(); }

	void Fill(Rect area, Color top, Color bottom);
	void Fill(Rect area, Color color) { Fill(area, color, color); }
	/// Fills the area. A picture with a border keeps that border's size.
	void Draw(const Sprite &sprite, Rect area, Color tint = {});
	/// From which side a picture is filled, and how far, from 0 to 1.
	enum class Filling { Right, Left, Up, Down, Clockwise };
	void DrawFilled(const Sprite &sprite, Rect area, Filling filling, float amount, Color tint = {});
	/// Corners in the order top left, top right, bottom left, bottom right; `part` in shares of the picture, from its top left.
	void Quad(const Sprite &sprite, const Vec2 (&corners)[4], const Color (&colors)[4], Rect part = {0, 0, 1, 1});
	/// Triangles from points; each point has its place in the picture, in shares from the top left.
	struct Point {
		Vec2 At;
		Color Tint{};
		Vec2 InPicture{};
	};
	void Mesh(const Sprite &sprite, std::span<const Point> points, std::span<const int> triangles);
	/// The same without a picture.
	void Mesh(std::span<const Point> points, std::span<const int> triangles) { Mesh(_white, points, triangles); }
	/// A line through all points; a picture is laid once along its whole length.
	void Line(std::span<const Vec2> points, float width, Color from, Color to, const Sprite &sprite = {});

	/// A plain white spot, and a band with soft sides.
	const Sprite &White() const { return _white; }
	const Sprite &SoftLine() const { return _edge; }

	/// Statistics of the last frame.
	struct Effort {
		int Calls = 0, Triangles = 0, Uploads = 0, UploadedPixels = 0;
		/// Spent on making pictures.
		std::chrono::nanoseconds Making{};
		/// A word was still being made; and whether the frame reached the screen.
		bool LacksWords = false, IsShown = true;
	};
	const Effort &LastEffort() const { return _lastEffort; }
	Graphics &Device() { return *_graphics; }

private:
	/// A vertex in pixels, with premultiplied colour.
	using Vertex = Graphics::Vertex;
	struct Spot {
		float U, V, Width, Height;
	};
	/// Where the picture lies on its page, which is the present one from now on. Puts it there first if it must.
	/// None while it is still being made.
	std::optional<Spot> Prepare(const Sprite &sprite, float pixelWidth);
	bool IsOnPage(const Picture::Place &place) const;
	/// False while it is still being made.
	bool Supply(Picture &picture, int level, int variant);
	void Upload(const Picture &picture, Picture::Place &place, const Pixels &block);
	std::shared_ptr<Picture::Page> Reserve(int width, int height, int &x, int &y);
	/// Makes a page ready to take pictures, whatever lay on it before.
	void Open(Picture::Page &page);
	void AddPage();
	void Use(const std::shared_ptr<Picture::Page> &page);
	Vertex At(Vec2 point, Color color, float u, float v) const;
	Color Shade(Color color) const;
	Graphics::Area PixelClip() const;
	void Emit(std::span<const Vertex> vertices, std::span<const int> triangles, const Graphics::Area &clip);
	void EmitQuad(Vertex (&corners)[4]);
	void Slices(const Sprite &sprite, Rect area, Color tint, Rect window);
	void Measure();
	void StretchSmallFrame();
	/// Hands the collected triangles to the graphics.
	void Submit();

	std::unique_ptr<Graphics> _graphics;
	std::unique_ptr<PictureWorkers> _workers;
	float _width = 1080, _height = 1920, _scale = 1;
	/// A frame's size in pixels, and what it is drawn on while that is smaller than the screen.
	int _frameWidth = 0, _frameHeight = 0;
	std::shared_ptr<Graphics::Texture> _smallFrame;
	std::vector<State> _states;
	std::vector<std::shared_ptr<Picture::Page>> _pages;
	/// The page of the next triangles.
	std::shared_ptr<Picture::Page> _page;
	Sprite _white, _edge;

	/// Neighbouring triangles of one page: one draw call.
	struct Call {
		std::shared_ptr<Picture::Page> Page;
		Graphics::Area Clip;
		size_t FirstVertex, FirstTriangle;
	};
	/// The frame so far. It is submitted as a whole, because a driver that is given pixels for a page must first finish
	/// all that was drawn from that page.
	std::vector<Call> _calls;
	std::vector<Vertex> _vertices;
	std::vector<int> _triangles;
	unsigned _frame = 1, _epoch = 0;
	/// How many more incomplete frames are not shown.
	int _patience = 0;
	Effort _effort, _lastEffort;
};

} // namespace Tavro
