#include "Engine/Rendering/Floor.h"

#include <algorithm>
#include <random>

namespace Tavro {

namespace {

struct Kind {
	std::string_view Name;
	/// Stones along a side, how deep the gaps between them are, how much their tones differ.
	int Stones;
	float Depth, Tones;
	/// Clouds, and fine lines (across from left to right, or straight up).
	float Clouds, Ripples, Blades;
	float Light;
};
const Kind Kinds[] = {
    {"stones", 7, .65f, .3f, .06f, 0, 0, .34f},   {"earth", 13, .16f, .12f, .26f, 0, .05f, .42f},
    {"grass", 9, .05f, .05f, .2f, 0, .26f, .42f}, {"sand", 5, 0, 0, .16f, .12f, 0, .55f},
    {"ice", 4, .26f, .14f, .2f, 0, 0, .56f},      {"planks", 6, .7f, .24f, .12f, .1f, 0, .38f},
};

/// Tileable value noise.
class Clouds {
public:
	Clouds(int cells, std::minstd_rand &random) : _cells(cells), _values(size_t(cells) * cells)
	{
		for(float &value : _values)
			value = std::uniform_real_distribution<float>(-1, 1)(random);
	}
	float At(float u, float v) const
	{
		const float x = u * float(_cells), y = v * float(_cells);
		const int x0 = int(x), y0 = int(y), x1 = x0 + 1 < _cells ? x0 + 1 : 0, y1 = y0 + 1 < _cells ? y0 + 1 : 0;
		const float fx = Smooth(x - float(x0)), fy = Smooth(y - float(y0));
		const float *above = &_values[size_t(y0) * _cells], *below = &_values[size_t(y1) * _cells];
		return (above[x0] * (1 - fx) + above[x1] * fx) * (1 - fy) + (below[x0] * (1 - fx) + below[x1] * fx) * fy;
	}

private:
	static float Smooth(float t) { return t * t * (3 - 2 * t); }
	int _cells;
	std::vector<float> _values;
};

} // namespace

Pixels MakeFloor(std::string_view name, int size)
{
	const Kind *kind = std::find_if(std::begin(Kinds), std::end(Kinds), [name](const Kind &one) { return one.Name == name; });
	if(kind == std::end(Kinds))
		kind = Kinds;
	const bool isPlanks = name == "planks";
	std::minstd_rand random(7);
	auto chance = [&random] { return std::uniform_real_distribution<float>(0, 1)(random); };
	struct Stone {
		float X, Y, Tone;
	};
	const int cells = kind->Stones;
	std::vector<Stone> stones(size_t(cells) * cells);
	for(Stone &stone : stones)
		stone = {.15f + .7f * chance(), .15f + .7f * chance(), chance()};
	const Clouds broad(5, random), middle(13, random), fine(41, random), blades(101, random);

	Plane height(size, size), tone(size, size);
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x) {
			const float su = float(x) / float(size), sv = float(y) / float(size), u = su * float(cells), v = sv * float(cells);
			float gap = 1, shade = .5f;
			if(isPlanks) {
				const int row = int(v);
				const float along = su * 2 + stones[row].X, end = along - std::floor(along);
				gap = Clamp(std::min({v - float(row), float(row + 1) - v, std::min(end, 1 - end) * 8}) * 14);
				shade = stones[size_t(row) * cells + int(along) % 2].Tone;
			}
			else if(kind->Depth > 0) {
				// Voronoi cells; the gap lies where two points are equally near.
				float first = 9, second = 9;
				for(int j = -1; j <= 1; ++j)
					for(int i = -1; i <= 1; ++i) {
						const int cx = int(u) + i, cy = int(v) + j;
						auto wrap = [cells](int at) { return at < 0 ? at + cells : at < cells ? at : at - cells; };
						const Stone &stone = stones[size_t(wrap(cy)) * cells + wrap(cx)];
						const float dx = float(cx) + stone.X - u, dy = float(cy) + stone.Y - v, distance = dx * dx + dy * dy;
						if(distance < first) {
							second = first;
							first = distance;
							shade = stone.Tone;
						}
						else
							second = std::min(second, distance);
					}
				gap = Clamp((std::sqrt(second) - std::sqrt(first)) * 5.5f);
			}
			const float clouds = broad.At(su, sv) * .5f + middle.At(su, sv) * .3f + fine.At(su, sv) * .2f;
			const float ripples = std::sin((sv * 22 + broad.At(su, sv) * .7f) * 6.2832f),
			            grain = blades.At(su, sv * (isPlanks ? 1 : .25f));
			height.At(x, y) = gap * kind->Depth + kind->Clouds * clouds + kind->Ripples * ripples * .5f + kind->Blades * grain +
			                  .05f * chance();
			tone.At(x, y) = (kind->Light + kind->Tones * shade + kind->Clouds * clouds + kind->Ripples * .3f * ripples +
			                 kind->Blades * .6f * grain) *
			                (1 - kind->Depth * (1 - gap));
		}
	Pixels pixels(size, size);
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x) {
			const float slope = height.At(x, y) - height.At((x + 2) % size, (y + 2) % size);
			const auto grey = uint8_t(255 * Clamp((tone.At(x, y) + .4f * slope) * 1.35f));
			pixels.At(x, y) = {grey, grey, grey};
		}
	return pixels;
}

} // namespace Tavro
