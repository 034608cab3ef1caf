#pragma once

#include "Engine/Rendering/Pixels.h"
#include "Engine/Rendering/Shapes.h"

#include <memory>
#include <span>

namespace Tavro {

/// The graphics back end: draws textured triangles on the screen or on a texture. Coordinates are pixels, y down. Colours have
/// premultiplied alpha, so that normal and additive pictures share a draw call: a colour with alpha 0 is additive.
class Graphics {
public:
	/// A texture of the back end. Freed with its last owner.
	class Texture {
	public:
		virtual ~Texture() = default;
	};
	struct Vertex {
		float X, Y;
		Color Tint;
		float U, V;
	};
	struct Area {
		int X, Y, Width, Height;
		bool operator==(const Area &) const = default;
	};

	virtual ~Graphics() = default;

	/// The size of the screen now.
	virtual int Width() const = 0;
	virtual int Height() const = 0;
	/// The height in window points, the unit of mouse events. On a high-DPI screen a point is several pixels.
	virtual int HeightInPoints() const = 0;
	/// False while the window is hidden or minimised.
	virtual bool IsShown() const = 0;

	/// `drawable`: the texture can be a render target.
	virtual std::shared_ptr<Texture> Make(int width, int height, bool drawable = false) = 0;
	virtual void Upload(Texture &texture, int x, int y, const Pixels &pixels) = 0;
	/// Sets the render target; null for the screen.
	virtual void DrawOn(Texture *texture) = 0;
	virtual void Clear(Color color) = 0;
	virtual void Draw(Texture &texture, std::span<const Vertex> vertices, std::span<const int> triangles, const Area &clip) = 0;
	virtual void Present() = 0;
	/// Reads the pixels back. Blocks until drawing has finished.
	virtual Pixels Read() = 0;
	/// Blocks until drawing has finished; needed before measuring a time.
	virtual void Finish() = 0;

	/// Opens a window or, when headless, an offscreen surface of the same size. A window too large for the display is scaled
	/// down, keeping its aspect ratio.
	static std::unique_ptr<Graphics> Open(int width, int height, bool headless);
	/// A back end that draws nothing, for tests that need no pixels.
	static std::unique_ptr<Graphics> OpenSilent(int width, int height, int pixelsPerPoint = 1);
};

} // namespace Tavro
