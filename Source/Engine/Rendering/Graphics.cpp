#include "Engine/Rendering/Graphics.h"

#include <SDL.h>

#include <algorithm>
#include <cstddef>
#include <stdexcept>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace Tavro {

namespace {

static_assert(sizeof(Graphics::Vertex) == sizeof(SDL_Vertex) && offsetof(Graphics::Vertex, U) == offsetof(SDL_Vertex, tex_coord));

void FitToDisplay(int &width, int &height)
{
	constexpr int TitleBar = 40;
	SDL_Rect room;
	if(SDL_GetDisplayUsableBounds(0, &room) != 0 || room.h <= TitleBar)
		return;
	const float factor = std::min({1.f, float(room.w) / float(width), float(room.h - TitleBar) / float(height)});
	width = int(float(width) * factor);
	height = int(float(height) * factor);
}

/// SDL's renderer on OpenGL ES 2, on a desktop as on a phone.
class SdlGraphics : public Graphics {
public:
	SdlGraphics(int width, int height, bool headless)
	{
		if(headless)
			SDL_SetHint("SDL_VIDEODRIVER", "offscreen");
		SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
		SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
#ifdef __SANITIZE_ADDRESS__
		// The driver leaks some kilobytes.
		__lsan_disable();
#endif
		if(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
			// Without a display SDL falls back to this driver, and the game would run invisibly.
			if(!headless && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
				throw std::runtime_error("No screen: there is no display");
			if(!headless)
				FitToDisplay(width, height);
			// Else the renderer replaces the window by one for OpenGL ES, which flickers.
			SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
			SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
			SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
			const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
			_window = SDL_CreateWindow("Tavro", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
			_renderer = _window ? SDL_CreateRenderer(_window, -1, SDL_RENDERER_TARGETTEXTURE) : nullptr;
		}
#ifdef __SANITIZE_ADDRESS__
		// Part of that leak happens only on the first textured draw.
		if(SDL_Texture *any = _renderer ? SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, 0, 1, 1) : nullptr) {
			const SDL_Vertex corners[3]{};
			SDL_RenderGeometry(_renderer, any, corners, 3, nullptr, 0);
			Finish();
			SDL_DestroyTexture(any);
		}
		__lsan_enable();
#endif
		if(!_renderer)
			throw std::runtime_error(std::string("No screen: ") + SDL_GetError());
		_blend = SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
		                                    SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
	}
	~SdlGraphics() override
	{
		*_isOpen = false;
		SDL_DestroyRenderer(_renderer);
		SDL_DestroyWindow(_window);
		SDL_QuitSubSystem(SDL_INIT_VIDEO);
	}

	int Width() const override
	{
		return Size().first;
	}
	int Height() const override
	{
		return Size().second;
	}
	int HeightInPoints() const override
	{
		int height = 0;
		SDL_GetWindowSize(_window, nullptr, &height);
		return std::max(1, height);
	}
	bool IsShown() const override
	{
		return !(SDL_GetWindowFlags(_window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
	}

	std::shared_ptr<Texture> Make(int width, int height, bool drawable) override
	{
		const int access = drawable ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC;
		SDL_Texture *texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, access, width, height);
		if(!texture)
			throw std::runtime_error(std::string("No room for a picture: ") + SDL_GetError());
		SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
		SDL_SetTextureBlendMode(texture, _blend);
		return std::make_shared<SdlTexture>(texture, _isOpen);
	}
	void Upload(Texture &texture, int x, int y, const Pixels &pixels) override
	{
		const SDL_Rect at{x, y, pixels.Width, pixels.Height};
		SDL_UpdateTexture(Of(texture), &at, pixels.Data.data(), pixels.Width * 4);
	}
	void DrawOn(Texture *texture) override
	{
		SDL_SetRenderTarget(_renderer, texture ? Of(*texture) : nullptr);
	}
	void Clear(Color c) override
	{
		SDL_RenderSetClipRect(_renderer, nullptr);
		SDL_SetRenderDrawColor(_renderer, c.r, c.g, c.b, c.a);
		SDL_RenderClear(_renderer);
	}
	void Draw(Texture &texture, std::span<const Vertex> vertices, std::span<const int> triangles, const Area &clip) override
	{
		const SDL_Rect area{clip.X, clip.Y, clip.Width, clip.Height};
		SDL_RenderSetClipRect(_renderer, &area);
		SDL_RenderGeometry(_renderer, Of(texture), reinterpret_cast<const SDL_Vertex *>(vertices.data()), int(vertices.size()),
		                   triangles.data(), int(triangles.size()));
	}
	void Present() override
	{
		SDL_RenderPresent(_renderer);
	}
	Pixels Read() override
	{
		int width = 0, height = 0;
		if(SDL_Texture *target = SDL_GetRenderTarget(_renderer))
			SDL_QueryTexture(target, nullptr, nullptr, &width, &height);
		else
			SDL_GetRendererOutputSize(_renderer, &width, &height);
		Pixels pixels(width, height);
		SDL_RenderReadPixels(_renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.Data.data(), width * 4);
		return pixels;
	}
	void Finish() override
	{
		const SDL_Rect one{0, 0, 1, 1};
		Uint32 pixel;
		SDL_RenderReadPixels(_renderer, &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
	}

private:
	struct SdlTexture : Texture {
		SdlTexture(SDL_Texture *texture, std::shared_ptr<bool> open) : Sdl(texture), _isOpen(std::move(open)) {}
		~SdlTexture() override
		{
			// Destroying the renderer has freed its textures already.
			if(*_isOpen)
				SDL_DestroyTexture(Sdl);
		}
		SDL_Texture *Sdl;

	private:
		std::shared_ptr<bool> _isOpen;
	};
	static SDL_Texture *Of(Texture &texture)
	{
		return static_cast<SdlTexture &>(texture).Sdl;
	}
	std::pair<int, int> Size() const
	{
		int width = 0, height = 0;
		SDL_GL_GetDrawableSize(_window, &width, &height);
		return {width, height};
	}

	SDL_Window *_window = nullptr;
	SDL_Renderer *_renderer = nullptr;
	SDL_BlendMode _blend;
	std::shared_ptr<bool> _isOpen = std::make_shared<bool>(true);
};

class SilentGraphics : public Graphics {
public:
	SilentGraphics(int width, int height, int pixelsPerPoint) : _width(width), _height(height), _pixelsPerPoint(pixelsPerPoint) {}
	int Width() const override { return _width; }
	int Height() const override { return _height; }
	int HeightInPoints() const override { return _height / _pixelsPerPoint; }
	bool IsShown() const override { return true; }
	std::shared_ptr<Texture> Make(int, int, bool) override { return std::make_shared<Texture>(); }
	void Upload(Texture &, int, int, const Pixels &) override {}
	void DrawOn(Texture *) override {}
	void Clear(Color) override {}
	void Draw(Texture &, std::span<const Vertex>, std::span<const int>, const Area &) override {}
	void Present() override {}
	Pixels Read() override { return {_width, _height, {0, 0, 0}}; }
	void Finish() override {}

private:
	int _width, _height, _pixelsPerPoint;
};

} // namespace

std::unique_ptr<Graphics> Graphics::Open(int width, int height, bool headless)
{
	return std::make_unique<SdlGraphics>(width, height, headless);
}

std::unique_ptr<Graphics> Graphics::OpenSilent(int width, int height, int pixelsPerPoint)
{
	return std::make_unique<SilentGraphics>(width, height, pixelsPerPoint);
}

} // namespace Tavro
