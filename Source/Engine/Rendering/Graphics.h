#pragma once

#include "Engine/Rendering/Pixels.h"
#include "Engine/Rendering/Shapes.h"

#include <memory>
#include <span>

namespace Tavro {

/// What draws: textured triangles on the screen or on a texture, and nothing else. Measured in pixels, y down.
/// Colours are multiplied by their alpha beforehand, so that covering and shining pictures go in one call: light
/// is a colour without alpha.
class Graphics {
public:
	/// A picture on the drawing side. Freed with its last owner.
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
	/// As the mouse measures it. On a high-DPI screen a point is several pixels.
	virtual int HeightInPoints() const = 0;
	/// False while the window is hidden or minimised.
	virtual bool IsShown() const = 0;

	/// `drawable`: others can be drawn on it.
	virtual std::shared_ptr<Texture> Make(int width, int height, bool drawable = false) = 0;
	virtual void Upload(Texture &texture, int x, int y, const Pixels &pixels) = 0;
	/// Everything from now on is drawn on this texture; none: on the screen.
	virtual void DrawOn(Texture *texture) = 0;
	virtual void Clear(Color color) = 0;
	virtual void Draw(Texture &texture, std::span<const Vertex> vertices, std::span<const int> triangles, const Area &clip) = 0;
	virtual void Present() = 0;
	/// What has been drawn since the last `Clear`. Waits until all of it is done.
	virtual Pixels Read() = 0;
	/// Waits until everything is drawn: only then a time means something.
	virtual void Finish() = 0;

	/// A window, or, without a display, a screen of the same size that nobody sees. A window that is too large for the
	/// display gets smaller, in the same shape.
	static std::unique_ptr<Graphics> Open(int width, int height, bool headless);
	/// Takes everything and draws nothing: for tests that only look at what is there.
	static std::unique_ptr<Graphics> OpenSilent(int width, int height, int pixelsPerPoint = 1);
};

} // namespace Tavro
