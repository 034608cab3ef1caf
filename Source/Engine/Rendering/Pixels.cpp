/*
 * Loads, saves and transforms images in memory. Files pass through SDL surfaces, and `Decode`
 * checks the promised size before SDL_image sees the data. Colours are not multiplied by their
 * alpha, so `Blend` and `Half` weight them by it. `Spread` and `Plane::Blur` work on a single
 * channel instead, for outlines and soft shapes.
 */
#include "Engine/Rendering/Pixels.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

namespace Tavro {

namespace {

// At four bytes a pixel, the largest image takes 64 MiB.
const int Largest = 4096;

/// Multiplies two fractions of 255.
int Multiply(int a, int b)
{
	// Divides by 255 with rounding, using only shifts: 255 times 255 gives exactly 255, and 128
	// times 128 gives 64.
	const int product = a * b + 128;
	return (product + (product >> 8)) >> 8;
}

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

/// The size in the file's header, read before any memory is allocated. {0, 0} for other formats.
std::pair<int, int> PromisedSize(std::span<const uint8_t> file)
{
	auto number = [&](size_t at, int bytes) {
		unsigned value = 0;
		for(int i = 0; i < bytes; ++i)
			value = value << 8 | file[at + i];
		// Four bytes can exceed an int. The limit keeps such a size positive, so that `Decode`
		// finds it too large.
		return int(std::min(value, 0x7FFFFFFFu));
	};
	// PNG puts its header chunk first, with the width and height at fixed places. The length check
	// covers both reads.
	if(file.size() > 24 && !std::memcmp(file.data(), "\x89PNG\r\n\x1a\n", 8))
		return {number(16, 4), number(20, 4)};
	if(file.size() < 4 || file[0] != 0xFF || file[1] != 0xD8)
		return {0, 0};
	// A JPEG file is a chain of segments; one of them begins the frame.
	for(size_t at = 2; at + 9 < file.size() && file[at] == 0xFF; at += 2 + number(at + 2, 2)) {
		// The kinds C0 to CF begin a frame, except C4, C8 and CC. The height is stored before the
		// width. A segment's length excludes its two marker bytes, hence the 2 in the loop's step.
		const int kind = file[at + 1];
		if(kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC)
			return {number(at + 7, 2), number(at + 5, 2)};
	}
	return {0, 0};
}

} // namespace

Pixels Pixels::Decode(std::span<const uint8_t> file)
{
	const auto [width, height] = PromisedSize(file);
	if(width <= 0 || height <= 0 || width > Largest || height > Largest)
		return {};
	// The 1 hands the stream to SDL_image, which closes it on failure too.
	Surface read(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
	Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
	if(!surface)
		return {};
	Pixels pixels(surface->w, surface->h);
	// Copied by rows, since a surface's pitch may be larger than its width in bytes.
	for(int y = 0; y < surface->h; ++y)
		std::memcpy(&pixels.At(0, y), static_cast<uint8_t *>(surface->pixels) + size_t(y) * surface->pitch,
		            size_t(surface->w) * 4);
	return pixels;
}

std::vector<uint8_t> Pixels::Encode() const
{
	// The surface borrows `Data` and doesn't free it. SDL wants a pointer to mutable memory,
	// though saving only reads.
	Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color *>(Data.data()), Width, Height, 32, Width * 4,
	                                                   SDL_PIXELFORMAT_RGBA32),
	                SDL_FreeSurface);
	std::vector<uint8_t> file(Data.size() * 5 + 4096);
	SDL_RWops *to = SDL_RWFromMem(file.data(), int(file.size()));
	const bool isWritten = surface && to && IMG_SavePNG_RW(surface.get(), to, 0) == 0;
	// The position in the stream is the file's length. The 0 passed above keeps the stream open
	// until it is read here. A failure gives an empty result.
	file.resize(isWritten ? size_t(SDL_RWtell(to)) : 0);
	if(to)
		SDL_RWclose(to);
	return file;
}

void Pixels::Save(const std::string &path) const
{
	const std::vector<uint8_t> file = Encode();
	std::ofstream out(path, std::ios::binary);
	out.write(reinterpret_cast<const char *>(file.data()), std::streamsize(file.size()));
	// Without the flush, an error in writing the last bytes would go unnoticed in the destructor.
	if(file.empty() || !out.flush())
		throw std::runtime_error("can't write the picture " + path);
}

void Pixels::Blend(const Pixels &over, int left, int top, Color from, Color to)
{
	// Both loops visit only the overlap, so the position may be negative or beyond the edge. The
	// gradient still spans the full height of `over`.
	for(int y = std::max(0, -top); y < std::min(over.Height, Height - top); ++y) {
		const Color tint = from.Mix(to, float(y) / float(over.Height));
		for(int x = std::max(0, -left); x < std::min(over.Width, Width - left); ++x) {
			const Color c = over.At(x, y);
			if(!c.a)
				continue;
			Color &below = At(x + left, y + top);
			// Half cover of 128 over an opaque pixel leaves a rest of 127, a sum of 255 and a
			// share of 128. Over an empty pixel the share is 255, so the hidden colour below has
			// no influence. Skipping zero cover also prevents a division by zero.
			const int cover = Multiply(c.a, tint.a), rest = Multiply(below.a, 255 - cover), sum = cover + rest;
			if(!cover)
				continue;
			const int share = sum == 255 ? cover : 255 * cover / sum;
			auto mix = [share](int above, int multiplied, int under) {
				return uint8_t(Multiply(Multiply(above, multiplied), share) + Multiply(under, 255 - share));
			};
			below = {mix(c.r, tint.r, below.r), mix(c.g, tint.g, below.g), mix(c.b, tint.b, below.b), uint8_t(sum)};
		}
	}
}

Pixels Pixels::Half() const
{
	Pixels half(std::max(1, Width / 2), std::max(1, Height / 2));
	for(int y = 0; y < half.Height; ++y)
		for(int x = 0; x < half.Width; ++x) {
			int r = 0, g = 0, b = 0, a = 0;
			for(int i = 0; i < 4; ++i) {
				// The limits matter for an image one pixel wide or high, whose only line is read
				// twice. With other odd sizes the last line is dropped.
				const Color c = At(std::min(2 * x + (i & 1), Width - 1), std::min(2 * y + (i >> 1), Height - 1));
				// Weighting by alpha keeps the colour of transparent pixels out: one opaque red
				// pixel among three clear white ones stays pure red, with an alpha of 64.
				r += c.r * c.a;
				g += c.g * c.a;
				b += c.b * c.a;
				a += c.a;
			}
			if(a)
				half.At(x, y) = {uint8_t(r / a), uint8_t(g / a), uint8_t(b / a), uint8_t((a + 2) / 4)};
		}
	return half;
}

Pixels Pixels::Stretched(int width, int height) const
{
	// Where each column comes from, in 256th of a pixel.
	auto place = [](int at, int to, int from) {
		// Maps the centres of pixels: from 4 to 2 pixels, the first lands at 128, halfway between
		// pixels 0 and 1. The limits repeat the border, and need a source that isn't empty.
		return std::clamp((256 * (2 * at + 1) * from / to - 256) / 2, 0, 256 * (from - 1));
	};
	std::vector<int> columns(width);
	for(int x = 0; x < width; ++x)
		columns[x] = place(x, width, Width);
	Pixels out(width, height);
	for(int y = 0; y < height; ++y) {
		const int row = place(y, height, Height), down = row & 255;
		const Color *above = &At(0, row >> 8), *below = &At(0, std::min((row >> 8) + 1, Height - 1));
		for(int x = 0; x < width; ++x) {
			const int left = columns[x] >> 8, right = std::min(left + 1, Width - 1), across = columns[x] & 255;
			auto mix = [&](uint8_t Color::*channel) {
				// The weights of each direction add up to 256, so the final sum is shifted by 16
				// bits. Only four neighbours count, so strong shrinking skips pixels unless `Half`
				// comes first.
				const int top = above[left].*channel * (256 - across) + above[right].*channel * across;
				const int bottom = below[left].*channel * (256 - across) + below[right].*channel * across;
				return uint8_t((top * (256 - down) + bottom * down) >> 16);
			};
			out.At(x, y) = {mix(&Color::r), mix(&Color::g), mix(&Color::b), mix(&Color::a)};
		}
	}
	return out;
}

std::vector<uint8_t> Spread(std::span<const uint8_t> ink, int width, int height, float radius)
{
	const int reach = int(std::ceil(radius));
	std::vector<uint8_t> out(ink.size());
	for(int dy = -reach; dy <= reach; ++dy)
		for(int dx = -reach; dx <= reach; ++dx) {
			// Stamps a disc by shifting the whole image once for each offset. With a radius of
			// 3.2, a distance of 3 weighs 179 of 256 and a distance of 4 nothing. Taking the
			// maximum keeps overlapping stamps from adding up.
			const int weight = int(256 * Clamp(radius + .5f - std::hypot(float(dx), float(dy))));
			const int left = std::max(0, -dx), right = std::min(width, width - dx);
			for(int y = std::max(0, -dy); weight > 0 && y < std::min(height, height - dy); ++y) {
				const uint8_t *from = ink.data() + size_t(y) * width;
				uint8_t *to = out.data() + size_t(y + dy) * width + dx;
				for(int x = left; x < right; ++x)
					to[x] = std::max(to[x], uint8_t(from[x] * weight >> 8));
			}
		}
	return out;
}

void Plane::Blur(int radius)
{
	if(radius < 1)
		return;
	const float share = 1.f / float(2 * radius + 1);
	std::vector<float> sums(Width);
	Plane out(Width, Height);
	// Rows go from this plane into `out` and columns come back, so neither step reads values that
	// it has already overwritten.
	for(int pass = 0; pass < 2; ++pass) {
		for(int y = 0; y < Height; ++y) {
			const float *from = &At(0, y);
			float sum = 0;
			for(int x = -radius; x <= radius; ++x)
				sum += from[std::clamp(x, 0, Width - 1)];
			for(int x = 0; x < Width; ++x) {
				out.At(x, y) = sum * share;
				// The window slides by adding the value that enters and removing the one that
				// leaves, so the cost doesn't grow with the radius. The border value stands in for
				// those outside.
				sum += from[std::min(x + radius + 1, Width - 1)] - from[std::max(x - radius, 0)];
			}
		}
		// Down the columns, a whole row at a time.
		std::fill(sums.begin(), sums.end(), 0.f);
		for(int y = -radius; y <= radius; ++y)
			for(int x = 0; x < Width; ++x)
				sums[x] += out.At(x, std::clamp(y, 0, Height - 1));
		for(int y = 0; y < Height; ++y) {
			const float *next = &out.At(0, std::min(y + radius + 1, Height - 1)), *last = &out.At(0, std::max(y - radius, 0));
			float *to = &At(0, y);
			for(int x = 0; x < Width; ++x) {
				to[x] = sums[x] * share;
				sums[x] += next[x] - last[x];
			}
		}
	}
}

} // namespace Tavro
