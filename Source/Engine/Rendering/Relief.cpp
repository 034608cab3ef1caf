#include "Engine/Rendering/Relief.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace Tavro {

namespace {

uint8_t Byte(float x)
{
	return uint8_t(255 * Clamp(x) + .5f);
}

/// Rasterizes the drawing to its coverage, with a margin.
Plane Ink(std::string drawing, int size, int room)
{
	for(size_t at; (at = drawing.find("currentColor")) != drawing.npos;)
		drawing.replace(at, 12, "#fff");
	const std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 512 512\">" + drawing + "</svg>";
	const int inner = size - 2 * room;
	SDL_RWops *from = SDL_RWFromConstMem(svg.data(), int(svg.size()));
	SDL_Surface *read = IMG_LoadSizedSVG_RW(from, inner, inner);
	SDL_RWclose(from);
	SDL_Surface *surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
	SDL_FreeSurface(read);
	if(!surface)
		throw std::runtime_error(std::string("a drawing can't be read: ") + SDL_GetError());
	Plane ink(size, size);
	for(int y = 0; y < std::min(inner, surface->h); ++y)
		for(int x = 0; x < std::min(inner, surface->w); ++x)
			ink.At(x + room, y + room) = float(static_cast<uint8_t *>(surface->pixels)[y * surface->pitch + x * 4 + 3]) / 255;
	SDL_FreeSurface(surface);
	return ink;
}

/// Fills the holes: whatever a flood fill from outside does not reach belongs to the body.
Plane Filled(const Plane &ink)
{
	const int size = ink.Width, count = size * size;
	Plane body = ink;
	std::vector<char> isOutside(count);
	std::vector<int> open{0};
	isOutside[0] = 1;
	while(!open.empty()) {
		const int at = open.back(), x = at % size;
		open.pop_back();
		for(const int next : {x ? at - 1 : -1, x < size - 1 ? at + 1 : -1, at - size, at + size})
			if(next >= 0 && next < count && !isOutside[next] && ink.Data[next] < .5f) {
				isOutside[next] = 1;
				open.push_back(next);
			}
	}
	for(int i = 0; i < count; ++i)
		if(!isOutside[i])
			body.Data[i] = 1;
	return body;
}

} // namespace

Relief Relief::Make(std::string drawing, bool isFigure)
{
	const int size = isFigure ? FigureSize : IconSize;
	const int room = std::max(2, size / 24);
	const Plane ink = Ink(std::move(drawing), size, room), body = isFigure ? Filled(ink) : ink;
	// Height: a fine bevel on a broad curve.
	Plane height(size, size);
	for(const int radius : {std::max(1, size / 100), std::max(2, size / 24)}) {
		Plane soft = ink;
		soft.Blur(radius);
		for(size_t i = 0; i < height.Data.size(); ++i)
			height.Data[i] += soft.Data[i] * float(radius);
	}
	Plane edge = body, far = body;
	edge.Blur(std::max(1, room / 2));
	if(isFigure)
		far.Blur(std::max(1, size / 110));

	Relief relief;
	relief.Size = size;
	const size_t count = size_t(size) * size;
	relief.Planes.resize(count * (isFigure ? 4 : 2));
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x) {
			const size_t i = size_t(y) * size + x;
			const float dx = height.At(std::min(x + 1, size - 1), y) - height.At(std::max(x - 1, 0), y);
			const float dy = height.At(x, std::min(y + 1, size - 1)) - height.At(x, std::max(y - 1, 0));
			const float light = Clamp(.80f - .20f * float(y) / float(size) + .55f * (dy * .8f + dx * .45f));
			relief.Planes[i] = Byte(ink.Data[i] * light + (1 - ink.Data[i]) * (isFigure ? .16f * body.Data[i] : 0));
			relief.Planes[count + i] = Byte(std::max(body.Data[i], edge.Data[i] * 3.2f));
			if(isFigure) {
				relief.Planes[2 * count + i] = Byte(Clamp((dy * .5f - dx) * .9f - .25f) * ink.Data[i] * body.Data[i]);
				relief.Planes[3 * count + i] = Byte(far.Data[i]);
			}
		}
	return relief;
}

std::vector<uint8_t> Relief::Encode() const
{
	const int rows = int(Planes.size()) / Size;
	SDL_Surface *surface =
	    SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t *>(Planes.data()), Size, rows, 8, Size, SDL_PIXELFORMAT_INDEX8);
	if(!surface)
		throw std::runtime_error(SDL_GetError());
	SDL_Color greys[256];
	for(int i = 0; i < 256; ++i)
		greys[i] = {uint8_t(i), uint8_t(i), uint8_t(i), 255};
	SDL_SetPaletteColors(surface->format->palette, greys, 0, 256);
	std::vector<uint8_t> file(Planes.size() * 2 + 4096);
	SDL_RWops *to = SDL_RWFromMem(file.data(), int(file.size()));
	const bool isWritten = IMG_SavePNG_RW(surface, to, 0) == 0;
	file.resize(size_t(SDL_RWtell(to)));
	SDL_RWclose(to);
	SDL_FreeSurface(surface);
	if(!isWritten)
		throw std::runtime_error(SDL_GetError());
	return file;
}

Relief Relief::Decode(std::span<const uint8_t> file)
{
	SDL_Surface *surface = IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1);
	Relief relief;
	const bool isSound = surface && surface->format->BytesPerPixel == 1 && (surface->w == IconSize || surface->w == FigureSize) &&
	                     surface->h == surface->w * (surface->w == FigureSize ? 4 : 2);
	if(isSound) {
		const int size = relief.Size = surface->w;
		relief.Planes.resize(size_t(size) * surface->h);
		for(int y = 0; y < surface->h; ++y)
			std::memcpy(&relief.Planes[size_t(y) * size], static_cast<uint8_t *>(surface->pixels) + size_t(y) * surface->pitch,
			            size);
	}
	SDL_FreeSurface(surface);
	if(!isSound)
		throw std::runtime_error("the file of pictures is broken");
	return relief;
}

Pixels Relief::ToPixels() const
{
	const size_t count = size_t(Size) * Size;
	Pixels pixels(Size, IsFigure() ? 3 * Size : Size);
	for(size_t i = 0; i < count; ++i)
		pixels.Data[i] = {Planes[i], Planes[i], Planes[i], Planes[count + i]};
	for(size_t i = 2 * count; i < Planes.size(); ++i)
		pixels.Data[i - count].a = Planes[i];
	return pixels;
}

} // namespace Tavro
