/*
 * Turns the inside of an SVG into a stack of square grey planes, and these into a PNG file and
 * into pixels. `Make` lets `Draw` split the drawing at its paint tags, rasterize each part and
 * blend it into one canvas, then derives heights, light and edges from that. `Encode` and `Decode`
 * carry the planes unchanged, and `ToPixels` tints them. All of them rely on one order of planes:
 * brightness, density, rim, soft shape, tint share, red, green, blue.
 */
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

/// What a drawing looks like: how much of each pixel it covers and raises, and its colour: that of its own, and how much
/// of the figure's tint comes to it.
struct Canvas {
	// The other planes copy `Cover`, so it has to stay the first member declared.
	explicit Canvas(int size) : Cover(size, size), Ink(Cover), Tint(Cover), Red(Cover), Green(Cover), Blue(Cover) {}
	Plane Cover, Ink, Tint, Red, Green, Blue;
};

Pixels Rasterize(std::string drawing, const char *currentColor, int size)
{
	// Each search starts from the front again, so this ends only because no colour passed in
	// contains the word itself.
	for(size_t at; (at = drawing.find("currentColor")) != drawing.npos;)
		drawing.replace(at, 12, currentColor);
	const std::string svg = std::string("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 512 512\"><g fill=\"") +
	                        currentColor + "\">" + drawing + "</g></svg>";
	SDL_RWops *from = SDL_RWFromConstMem(svg.data(), int(svg.size()));
	SDL_Surface *read = IMG_LoadSizedSVG_RW(from, size, size);
	// The loader leaves the stream open. The stream reads straight from `svg`, which must live
	// until here.
	SDL_RWclose(from);
	SDL_Surface *surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
	SDL_FreeSurface(read);
	if(!surface)
		throw std::runtime_error(std::string("a drawing can't be read: ") + SDL_GetError());
	Pixels pixels(size, size);
	// Copies row by row, because a surface's rows may be padded, and no more than both pictures
	// hold.
	for(int y = 0; y < std::min(size, surface->h); ++y)
		std::memcpy(&pixels.At(0, y), static_cast<uint8_t *>(surface->pixels) + size_t(y) * surface->pitch,
		            sizeof(Color) * size_t(std::min(size, surface->w)));
	SDL_FreeSurface(surface);
	return pixels;
}

/// Rasterizes a drawing without paint, with a margin.
Canvas DrawPlain(const std::string &drawing, int size, int room)
{
	Canvas canvas(size);
	// What changes with `currentColor` is tinted.
	const Pixels white = Rasterize(drawing, "#fff", size - 2 * room), black = Rasterize(drawing, "#000", size - 2 * room);
	for(int y = 0; y < white.Height; ++y)
		for(int x = 0; x < white.Width; ++x) {
			const Color light = white.At(x, y), dark = black.At(x, y);
			// Rows are as long as the full canvas, while the picture is smaller by the margin on
			// each side: 176 of 192 pixels for an icon, 294 of 320 for a figure.
			const size_t i = size_t(y + room) * size + x + room;
			canvas.Cover.Data[i] = float(light.a) / 255;
			// A pixel in `currentColor` is 255 in one picture and 0 in the other, which gives 1; a
			// fixed colour is the same in both, which gives 0. As white and black are grey, one
			// channel is enough.
			canvas.Tint.Data[i] = float(light.r - dark.r) / 255;
			canvas.Red.Data[i] = float(dark.r) / 255;
			canvas.Green.Data[i] = float(dark.g) / 255;
			canvas.Blue.Data[i] = float(dark.b) / 255;
			// Only black is a groove: the darkest colours still stand out.
			constexpr float darkest = .1f;
			// A brightest channel of 13 gives about half the ink, and from 26 on it is full. The
			// white picture is used, so that `currentColor` counts as bright.
			canvas.Ink.Data[i] = canvas.Cover.Data[i] * Clamp(float(std::max({light.r, light.g, light.b})) / 255 / darkest);
		}
	return canvas;
}

/// Blends one canvas over another. Paint sticks only to what is there.
void Blend(Canvas &canvas, const Canvas &over, bool isPaint)
{
	for(size_t i = 0; i < canvas.Ink.Data.size(); ++i) {
		const float cover = over.Cover.Data[i];
		float &below = canvas.Cover.Data[i];
		// This also keeps the division below from meeting a zero: any cover above 0 makes `below`
		// positive.
		if(!(cover > 0))
			continue;
		if(!isPaint)
			below += cover * (1 - below);
		// Colours are stored without their cover, so the new one weighs by its part of the sum.
		// Half over half covers .75, of which the new colour gets two thirds.
		const float share = isPaint ? cover : cover / below;
		for(const auto plane : {&Canvas::Tint, &Canvas::Red, &Canvas::Green, &Canvas::Blue}) {
			float &color = (canvas.*plane).Data[i];
			color += ((over.*plane).Data[i] - color) * share;
		}
		float &ink = canvas.Ink.Data[i];
		// Ink already includes cover, so it is added without weighing it again. Paint multiplies
		// instead: it can cut a groove, but raises nothing where there was no ink.
		ink = isPaint ? ink * (1 - cover + over.Ink.Data[i]) : ink * (1 - cover) + over.Ink.Data[i];
	}
}

Canvas Draw(std::string_view drawing, int size, int room)
{
	constexpr std::string_view opening = "<Paint>", closing = "</Paint>";
	Canvas canvas(size);
	while(!drawing.empty()) {
		const bool isPaint = drawing.starts_with(opening);
		// Without a further tag the part runs to the end of the drawing. "A<Paint>B</Paint>C"
		// gives A, then B as paint, then C.
		const size_t end = std::min(drawing.find(isPaint ? closing : opening), drawing.size());
		const std::string_view part = drawing.substr(isPaint ? opening.size() : 0, end - (isPaint ? opening.size() : 0));
		Blend(canvas, DrawPlain(std::string(part), size, room), isPaint);
		drawing.remove_prefix(isPaint ? std::min(end + closing.size(), drawing.size()) : end);
	}
	return canvas;
}

/// Fills the holes: whatever a flood fill from outside does not reach belongs to the body.
Plane Filled(const Plane &ink)
{
	const int size = ink.Width, count = size * size;
	Plane body = ink;
	std::vector<char> isOutside(count);
	// One corner is enough as a start, because the margin keeps the whole border empty and
	// connected.
	std::vector<int> open{0};
	isOutside[0] = 1;
	while(!open.empty()) {
		const int at = open.back(), x = at % size;
		open.pop_back();
		// The checks of x keep a step sideways from wrapping into the next row; steps up and down
		// are caught by the range check.
		for(const int next : {x ? at - 1 : -1, x < size - 1 ? at + 1 : -1, at - size, at + size})
			if(next >= 0 && next < count && !isOutside[next] && ink.Data[next] < .5f) {
				isOutside[next] = 1;
				open.push_back(next);
			}
	}
	// Faint pixels that the fill reached keep their value, so the outline stays smooth.
	for(int i = 0; i < count; ++i)
		if(!isOutside[i])
			body.Data[i] = 1;
	return body;
}

} // namespace

Relief Relief::Make(std::string_view drawing, bool isFigure)
{
	const int size = isFigure ? FigureSize : IconSize;
	const int room = std::max(2, size / 24);
	const Canvas canvas = Draw(drawing, size, room);
	const Plane *const colors[] = {&canvas.Tint, &canvas.Red, &canvas.Green, &canvas.Blue};
	const auto isSeen = [](const Plane *color) { return std::ranges::max(color->Data) > 0; };
	// The tint plane is skipped: a figure drawn only in `currentColor` has no colours of its own
	// and needs four planes, not eight.
	const bool isColored = isFigure && std::any_of(colors + 1, std::end(colors), isSeen);
	// Between the parts of an icon there are gaps; a coloured figure has lines.
	const Plane &ink = canvas.Ink, body = isFigure && !isColored ? Filled(canvas.Cover) : canvas.Cover;
	// Height: a fine bevel on a broad curve.
	Plane height(size, size);
	// The radii are 1 and 8 for an icon, 3 and 13 for a figure. A wider blur has gentler slopes;
	// multiplying by the radius lets it count as much as the fine one.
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
	relief.Planes.resize(count * (isColored ? 8 : isFigure ? 4 : 2));
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x) {
			const size_t i = size_t(y) * size + x;
			// At the border the missing neighbour is replaced by the pixel itself, so no read
			// leaves the plane.
			const float dx = height.At(std::min(x + 1, size - 1), y) - height.At(std::max(x - 1, 0), y);
			const float dy = height.At(x, std::min(y + 1, size - 1)) - height.At(x, std::max(y - 1, 0));
			// Rows run downwards, so slopes that rise down or to the right face the upper left and
			// get brighter. Flat parts fade from .8 at the top to .6 at the bottom.
			const float light = Clamp((isColored ? .90f : .80f) - .20f * float(y) / float(size) + .55f * (dy * .8f + dx * .45f));
			relief.Planes[i] = Byte(ink.Data[i] * light + (1 - ink.Data[i]) * (isFigure ? .16f * body.Data[i] : 0));
			// The blurred body reaches past its outline, where brightness is 0, which makes the
			// dark edge. At 3.2 a blur of .3 is already almost opaque.
			relief.Planes[count + i] = Byte(std::max(body.Data[i], edge.Data[i] * (isColored ? 1.2f : 3.2f)));
			if(isFigure) {
				// Catches only steep slopes that face right or up, mostly opposite the main light.
				relief.Planes[2 * count + i] = Byte(Clamp((dy * .5f - dx) * .9f - .25f) * ink.Data[i] * body.Data[i]);
				relief.Planes[3 * count + i] = Byte(far.Data[i]);
			}
			for(size_t plane = 4; isColored && plane < 8; ++plane)
				relief.Planes[plane * count + i] = Byte(colors[plane - 4]->Data[i]);
		}
	return relief;
}

std::vector<uint8_t> Relief::Encode() const
{
	const int rows = int(Planes.size()) / Size;
	// The surface borrows the planes' memory without copying or owning it.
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
	// The position in the stream is the number of bytes written, so it must be read before
	// closing.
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
	// Accepts 192 x 384 for icons, and 320 x 1280 or 320 x 2560 for figures. `IsFigure` and
	// `ToPixels` count on these sizes.
	const bool isSound =
	    surface && surface->format->BytesPerPixel == 1 && (surface->w == IconSize || surface->w == FigureSize) &&
	    (surface->w == IconSize ? surface->h == 2 * IconSize : surface->h == 4 * FigureSize || surface->h == 8 * FigureSize);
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

Pixels Relief::ToPixels(Color tint) const
{
	const size_t count = size_t(Size) * Size;
	const bool isColored = Planes.size() == 8 * count;
	Pixels pixels(Size, IsFigure() ? 3 * Size : Size);
	for(size_t i = 0; i < count; ++i) {
		const auto channel = [&](int own, uint8_t tinted) {
			// The own colour planes exist only in a coloured figure, so they are not read
			// otherwise.
			const int color = isColored ? std::min(255, Planes[own * count + i] + tinted * Planes[4 * count + i] / 255) : tinted;
			return uint8_t(color * Planes[i] / 255);
		};
		pixels.Data[i] = {channel(5, tint.r), channel(6, tint.g), channel(7, tint.b), Planes[count + i]};
	}
	// Brightness and density share the first layer, so planes 2 and 3 become layers 1 and 2, as
	// alpha alone.
	if(IsFigure())
		for(size_t i = 2 * count; i < 4 * count; ++i)
			pixels.Data[i - count].a = Planes[i];
	return pixels;
}

} // namespace Tavro
