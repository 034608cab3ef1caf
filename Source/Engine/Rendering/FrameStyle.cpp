#include "Engine/Rendering/FrameStyle.h"

#include <algorithm>

namespace Tavro {

namespace {

/// The size of the stretched middle, in pixels. It is high because it has a vertical gradient.
const int MiddleWidth = 4, MiddleHeight = 48;

} // namespace

float FrameStyle::Overhang() const
{
	return std::ceil(std::max(Shadow, Stud) + 1);
}

float FrameStyle::Border() const
{
	return std::ceil(Overhang() + Corner + Width + (Width > 0 ? 12 : 2));
}

std::pair<int, int> FrameStyle::Size(float scale) const
{
	const int borders = 2 * int(std::lround(Border() * scale));
	return {borders + MiddleWidth, borders + MiddleHeight};
}

Pixels FrameStyle::Make(float scale) const
{
	const auto [width, height] = Size(scale);
	Pixels pixels(width, height, {0, 0, 0, 0});
	const float halfWidth = float(width) / 2 / scale - Overhang(), halfHeight = float(height) / 2 / scale - Overhang();
	// How far a point is from the edge, in units; negative inside.
	auto distance = [&](float x, float y) {
		x = std::abs(x) - halfWidth;
		y = std::abs(y) - halfHeight;
		if(IsCut)
			return std::max(std::max(x, y), (x + y + Corner) * .7071f);
		const float dx = std::max(x + Corner, 0.f), dy = std::max(y + Corner, 0.f);
		return std::sqrt(dx * dx + dy * dy) - Corner + std::min(std::max(x, y) + Corner, 0.f);
	};
	const float border = float(std::lround(Border() * scale)), one = 1 / scale;
	for(int py = 0; py < height; ++py)
		for(int px = 0; px < width; ++px) {
			const float x = (float(px) + .5f - float(width) / 2) / scale, y = (float(py) + .5f - float(height) / 2) / scale,
			            d = distance(x, y);
			float r = 0, g = 0, b = 0, a = 0;
			auto over = [&](Color c, float cover) {
				cover = Clamp(cover) * float(c.a) / 255;
				r += (float(c.r) - r) * cover;
				g += (float(c.g) - g) * cover;
				b += (float(c.b) - b) * cover;
				a += (1 - a) * cover;
			};
			/// Full inside, nothing outside, one pixel between them.
			auto edge = [&](float inside) { return inside * scale + .5f; };
			if(Shadow > 0)
				over({0, 0, 0, 200}, d < 0 ? 1 : Clamp(1 - d / Shadow) * Clamp(1 - d / Shadow));
			if(d < one) {
				const Color fill = Top.Mix(Bottom, Clamp((float(py) + .5f - border) / float(height - 2 * int(border))));
				// Where nothing lies below, colours must not mix with the dark outside.
				if(a == 0) {
					r = fill.r;
					g = fill.g;
					b = fill.b;
				}
				over(fill, edge(-d));
				if(d < 0) {
					// Darker towards the edge, or glowing.
					const float depth = Clamp(1 + (d + Width) / 22);
					over(Glow > 0 ? Color{Light.r, Light.g, Light.b, uint8_t(Glow * 255)} : Color{0, 0, 0, 110}, depth * depth);
				}
				if(Gloss > 0 && d < -Width)
					over({255, 255, 255, uint8_t(Gloss * 255)},
					     Clamp(-y / 2) * .6f + Clamp(1 - std::abs(d + Width + 1.5f)) * float(y < 0));
			}
			if(Width > 0 && d < 3 && d > -Width - 3) {
				// The rim is a rounded bar, lit from above.
				const float nx = distance(x + 1, y) - distance(x - 1, y), ny = distance(x, y + 1) - distance(x, y - 1);
				const float slope = (d + Width / 2) / (Width / 2) * .8f;
				const float light = Clamp(.55f - .5f * (ny * slope + nx * slope * .5f) - ny * .12f);
				over({8, 6, 10}, edge(Width / 2 + 1 - std::abs(d + Width / 2)));
				over(Dark.Mix(Light, light), edge(Width / 2 - std::abs(d + Width / 2)));
			}
			if(Stud > 0) {
				// A cut gem on each corner.
				const float inset = Corner * (IsCut ? .5f : .29f);
				const float gx = std::abs(x) - halfWidth + inset, gy = std::abs(y) - halfHeight + inset,
				            gem = Stud - std::abs(gx) - std::abs(gy);
				if(gem > -3) {
					const float sx = x < 0 ? -gx : gx, sy = y < 0 ? -gy : gy;
					over({8, 6, 10}, edge(gem + 2));
					over(Dark.Mix(Light, Clamp(.5f - .09f * (sy + sx * .5f))).Mix({255, 255, 255}, sx < 0 && sy < 0 ? .25f : 0),
					     edge(gem));
				}
			}
			pixels.At(px, py) = {uint8_t(r + .5f), uint8_t(g + .5f), uint8_t(b + .5f), uint8_t(a * 255 + .5f)};
		}
	return pixels;
}

} // namespace Tavro
