#include "MapPainting.h"

#include "Engine/Rendering/Drawing.h"

#include <algorithm>
#include <array>
#include <random>

namespace Tavro {

DESCRIBE(MapLand, Component, Ground, Patches, Figures, Count, FigureSize, Tint, Shade)
DESCRIBE(MapWay, Component, Points, IsRiver)
DESCRIBE(MapFigure, Widget, Figure, Tint, Shade)
DESCRIBE(MapPainting, Widget, Clearings)

namespace {

constexpr float StripHeight = 160, PixelsPerUnit = .75f, CliffHeight = 26, Far = 400;
constexpr Color Deep{14, 30, 54}, Shallow{44, 104, 122}, Surf{176, 222, 220}, Ink{34, 24, 22}, Sand{214, 192, 136},
    Cliff{116, 82, 58}, River{70, 140, 160}, Dirt{204, 172, 116};

/// Deterministic noise from -1 to 1 for a grid point.
float Hash(int x, int y)
{
	uint32_t mixed = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
	mixed = (mixed ^ mixed >> 13) * 1274126177u;
	return float((mixed ^ mixed >> 16) & 0xffff) / 32767.5f - 1;
}

/// A smooth step from 0 at `from` to 1 at `to`.
float Ramp(float from, float to, float value)
{
	const float share = std::clamp((value - from) / (to - from), 0.f, 1.f);
	return share * share * (3 - 2 * share);
}

/// Fractal noise: features of this width, with `layers` octaves.
float Noise(Vec2 at, float width, int layers)
{
	float sum = 0, weight = 1;
	for(at = at / width; layers-- > 0; at = Vec2{at.x * 1.6f - at.y * 1.2f, at.x * 1.2f + at.y * 1.6f}, weight /= 2) {
		const int x = int(std::floor(at.x)), y = int(std::floor(at.y));
		const float across = Ramp(0, 1, at.x - float(x)), up = Ramp(0, 1, at.y - float(y));
		const auto row = [=](int line) { return Hash(x, line) + (Hash(x + 1, line) - Hash(x, line)) * across; };
		sum += weight * (row(y) + (row(y + 1) - row(y)) * up);
	}
	return sum;
}

/// 1 on a line of this half width, 0 beside it.
float Stroke(float distance, float halfWidth)
{
	return 1 - Ramp(halfWidth - .9f, halfWidth + .9f, std::abs(distance));
}

Color Lit(Color color, float light)
{
	return light > 0 ? color.Mix({255, 246, 214}, std::min(light, 1.f)) : color.Mix({12, 12, 30}, std::min(-light, 1.f));
}

/// A curve through the points of a way, in short pieces.
std::vector<Vec2> Bend(const std::vector<float> &numbers)
{
	constexpr int Pieces = 6;
	const int count = int(numbers.size() / 2);
	const auto point = [&](int i) {
		i = std::clamp(i, 0, count - 1);
		return Vec2{numbers[size_t(2 * i)], numbers[size_t(2 * i + 1)]};
	};
	std::vector<Vec2> curve;
	for(int step = 0; step <= (count - 1) * Pieces; ++step) {
		const int i = step / Pieces;
		const float t = float(step % Pieces) / Pieces;
		const Vec2 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
		curve.push_back(b + ((c - a) + ((a * 2 - b * 5 + c * 4 - d) + ((b - c) * 3 + d - a) * t) * t) * (t / 2));
	}
	return curve;
}

} // namespace

/// What there is at each point of the map.
class MapPainting::Terrain {
public:
	struct Land {
		Rect Area;
		Color Ground, Patches;
	};
	struct Piece {
		Vec2 From, To;
		float HalfWidth;
	};
	std::vector<Land> Lands;
	std::vector<Piece> Rivers, Roads;

	/// How far inland a point is; below 0 at sea.
	float Inland(Vec2 at, Color *ground = nullptr) const;
	/// The distance from the edge of the nearest way; negative on it.
	static float Beside(const std::vector<Piece> &way, Vec2 at);
	Pixels Paint(Rect strip) const;

private:
	/// All of these change slowly, so a few of them serve many pixels.
	enum Measure { Coast, CliffTop, ToRiver, ToRoad, Light, Red, Green, Blue, MeasureCount };
	using Sample = std::array<float, MeasureCount>;
	Sample Take(Vec2 at) const;
	static Color Shade(const Sample &here);
	/// Without what is too far from an area to matter.
	Terrain Around(Rect area) const;
};

float MapPainting::Terrain::Inland(Vec2 at, Color *ground) const
{
	constexpr float Softness = 34;
	const Vec2 warped = at + Vec2{Noise(at, 190, 3), Noise(at + Vec2{913, 377}, 190, 3)} * 40;
	const float patch = ground ? Ramp(-.08f, .08f, Noise({at.x * .6f, at.y}, 70, 3)) * .5f + Noise(at, 210, 1) * .25f + .25f : 0;
	float sum = std::exp(-Far / Softness);
	Vec3 color;
	for(const Land &land : Lands) {
		const Vec2 away = (warped - land.Area.Center()) * Vec2{2 / land.Area.w, 2 / land.Area.h};
		const float inside = (1 - std::sqrt(away.x * away.x + away.y * away.y)) * std::min(land.Area.w, land.Area.h) / 2;
		const float weight = std::exp(inside / Softness);
		const Color own = land.Ground.Mix(land.Patches, patch);
		sum += weight;
		color += Vec3(own.r, own.g, own.b) * weight;
	}
	if(ground)
		*ground = {uint8_t(color.x / sum), uint8_t(color.y / sum), uint8_t(color.z / sum)};
	return std::log(sum) * Softness + Noise(at, 44, 2) * 9;
}

float MapPainting::Terrain::Beside(const std::vector<Piece> &way, Vec2 at)
{
	float nearest = 60;
	for(const Piece &piece : way) {
		const Vec2 along = piece.To - piece.From, to = at - piece.From;
		const float share = (to.x * along.x + to.y * along.y) / std::max(along.x * along.x + along.y * along.y, 1.f);
		const Vec2 off = to - along * std::clamp(share, 0.f, 1.f);
		nearest = std::min(nearest, std::sqrt(off.x * off.x + off.y * off.y) - piece.HalfWidth);
	}
	return nearest;
}

MapPainting::Terrain::Sample MapPainting::Terrain::Take(Vec2 at) const
{
	Color ground;
	const float coast = Inland(at, &ground);
	// The sun stands in the north-west.
	const float slope = Noise(at + Vec2{9, -9}, 130, 3) - Noise(at, 130, 3);
	const Vec2 unsteady = at + Vec2{Noise(at, 50, 1), Noise(at + Vec2{71, 39}, 50, 1)} * 7;
	return {coast,
	        std::abs(coast) < 70 ? Inland(at + Vec2{0, CliffHeight}) : coast,
	        Beside(Rivers, unsteady),
	        Beside(Roads, unsteady),
	        slope * (coast > 0 ? .42f : .06f),
	        float(ground.r),
	        float(ground.g),
	        float(ground.b)};
}

Color MapPainting::Terrain::Shade(const Sample &here)
{
	const float coast = here[Coast], shore = std::max(coast, here[CliffTop]);
	Color color;
	if(coast < 2) {
		color = Deep.Mix(Shallow, Ramp(-190, 10, shore));
		color = color.Mix(Surf, Stroke(shore + 6, 3) * .6f + Stroke(shore + 26, 1.2f) * .3f + Stroke(shore + 54, 1) * .14f);
		const Color rock = Lit(Cliff, -.55f * Ramp(0, -CliffHeight, coast));
		color = color.Mix(rock, Ramp(-1, 1, here[CliffTop])).Mix(Ink, Stroke(shore, 1.4f) * .8f);
	}
	if(coast > -2) {
		Color land{uint8_t(here[Red]), uint8_t(here[Green]), uint8_t(here[Blue])};
		land = land.Mix(Sand, Ramp(26, 6, coast) * .6f).Mix(Dirt, Ramp(2, -3, here[ToRoad]) * .75f);
		land = land.Mix(Ink, Stroke(here[ToRiver], 1.6f) * .6f).Mix(River, Ramp(0, -2, here[ToRiver]));
		color = color.Mix(land, Ramp(-1, 1, coast));
	}
	return Lit(color.Mix(Ink, Stroke(coast, 1.6f) * .8f), here[Light]);
}

MapPainting::Terrain MapPainting::Terrain::Around(Rect area) const
{
	const auto reaches = [&](Rect other, float by) { return other.y - by < area.Top() && other.Top() + by > area.y; };
	Terrain near = *this;
	std::erase_if(near.Lands, [&](const Land &land) { return !reaches(land.Area, 2 * Far); });
	for(auto *way : {&near.Rivers, &near.Roads})
		std::erase_if(*way, [&](const Piece &piece) { return !reaches({0, piece.From.y, 0, 0}, 150); });
	return near;
}

Pixels MapPainting::Terrain::Paint(Rect strip) const
{
	constexpr int Step = 5;
	const Terrain near = Around(strip);
	Pixels pixels(int(strip.w * PixelsPerUnit), int(strip.h * PixelsPerUnit));
	const size_t columns = size_t(pixels.Width / Step + 2);
	const auto takeRow = [&](int y) {
		std::vector<Sample> row(columns);
		for(size_t x = 0; x < columns; ++x)
			row[x] = near.Take({float(x * Step) / PixelsPerUnit, strip.Top() - float(y) / PixelsPerUnit});
		return row;
	};
	const auto between = [](const Sample &from, const Sample &to, int steps) {
		Sample mixed;
		for(size_t i = 0; i < mixed.size(); ++i)
			mixed[i] = from[i] + (to[i] - from[i]) * (float(steps) / Step);
		return mixed;
	};
	std::vector<Sample> above, below = takeRow(0), line(columns);
	for(int y = 0; y < pixels.Height; ++y) {
		if(y % Step == 0)
			above = std::exchange(below, takeRow(y + Step));
		for(size_t x = 0; x < columns; ++x)
			line[x] = between(above[x], below[x], y % Step);
		for(int x = 0; x < pixels.Width; ++x) {
			Sample here = between(line[size_t(x / Step)], line[size_t(x / Step + 1)], x % Step);
			// The grain of the paper.
			here[Light] += Hash(x, y + int(strip.y)) * .022f;
			// A wide window shows the open sea beside the painting. The land keeps its light but for the very edge.
			const float toEdge = float(std::min(x, pixels.Width - 1 - x)) / PixelsPerUnit;
			const float toSea = -std::max(here[Coast], here[CliffTop]);
			pixels.At(x, y) = Deep.Mix(Shade(here), std::max(Ramp(0, 90, toEdge), Ramp(0, 16, toEdge) * Ramp(20, 0, toSea)));
		}
	}
	return pixels;
}

// ---- The widgets

void MapFigure::Draw(Painter &painter)
{
	Sprite sprite = Drawing::Get().Pictures.Icon(Figure, PictureStore::Figure);
	sprite.Top = Tint;
	sprite.Bottom = Shade.a ? Shade : Tint;
	painter.Draw(sprite, Owner().Area);
}

Rect MapPainting::PlaceOf(const Object &object) const
{
	return {object.Area.x - Owner().Area.x, object.Area.y - Owner().Area.y, object.Area.w, object.Area.h};
}

void MapPainting::Survey()
{
	constexpr float DashDistance = 30;
	const auto terrain = std::make_shared<Terrain>();
	const auto lands = Owner().AllBelow<MapLand>();
	for(const auto &land : lands)
		if(const Rect place = PlaceOf(land->Owner()); land->Ground.a && place.w > 0 && place.h > 0)
			terrain->Lands.push_back({place, land->Ground, land->Patches.a ? land->Patches : land->Ground});
	for(const auto &way : Owner().AllBelow<MapWay>()) {
		const std::vector<Vec2> curve = Bend(way->Points);
		float ahead = 0;
		for(size_t i = 1; i < curve.size(); ++i) {
			// A river grows on its way.
			const float halfWidth = way->IsRiver ? 3 + 13 * float(i) / float(curve.size()) : 15;
			(way->IsRiver ? terrain->Rivers : terrain->Roads).push_back({curve[i - 1], curve[i], halfWidth});
			const Vec2 along = curve[i] - curve[i - 1];
			const float length = along.Length();
			for(; !way->IsRiver && ahead < length; ahead += DashDistance)
				_dashes.push_back({curve[i - 1] + along * (ahead / length), curve[i - 1] + along * ((ahead + 15) / length)});
			ahead -= length;
		}
	}
	for(const auto &land : lands)
		Plant(*terrain, *land);
	std::ranges::sort(_growth, std::greater(), [](const Growth &growth) { return growth.Foot.y; });

	for(float y = 0; y < Owner().Area.h; y += StripHeight) {
		const Rect strip{0, y, Owner().Area.w, StripHeight};
		const auto paint = [=](int) { return terrain->Paint(strip); };
		_strips.push_back(
		    {.Picture = std::make_shared<Picture>(int(strip.w * PixelsPerUnit), int(strip.h * PixelsPerUnit), paint)});
		_strips.back().Picture->IsSlow = true;
	}
}

void MapPainting::Plant(const Terrain &terrain, const MapLand &land)
{
	const Rect area = PlaceOf(land.Owner());
	std::minstd_rand random(uint32_t(std::abs(area.x * 7 + area.y * 13)) + 1);
	const auto chance = [&] { return float(random() % 10'000) / 10'000; };
	const auto isFree = [&](Vec2 foot, float size) {
		const Rect taken{foot.x - size / 4, foot.y, size / 2, size * .6f};
		const auto isInWay = [&](const auto &clearing) { return PlaceOf(*clearing).Meets(taken); };
		const auto isTooNear = [&](const Growth &other) { return (other.Foot - foot).Length() < (size + other.Size) * .21f; };
		return terrain.Inland(foot) > size * .4f && Terrain::Beside(terrain.Rivers, foot) > size * .2f &&
		       Terrain::Beside(terrain.Roads, taken.Center()) > std::min(size * .45f, 55.f) &&
		       std::ranges::none_of(_growth, isTooNear) &&
		       !(Clearings && std::ranges::any_of(Clearings->ChildrenInPlace(), isInWay));
	};
	PictureStore &pictures = Drawing::Get().Pictures;
	for(int planted = 0, tries = land.Figures.empty() ? 0 : land.Count * 12; planted < land.Count && tries > 0; --tries) {
		const float turn = chance() * 6.283f, away = std::sqrt(chance()) / 2, size = land.FigureSize * (.8f + .4f * chance());
		const Vec2 foot = area.Center() + Vec2{std::cos(turn), std::sin(turn)} * area.Size() * away;
		if(!isFree(foot, size))
			continue;
		const std::string &name = land.Figures[random() % land.Figures.size()];
		Sprite figure = pictures.Icon(name, PictureStore::Figure);
		figure.Top = Lit(land.Tint, chance() * .2f - .14f);
		figure.Bottom = land.Shade;
		_growth.push_back({foot, size, figure, pictures.Icon(name, PictureStore::Distant)});
		++planted;
	}
}

void MapPainting::Draw(Painter &painter)
{
	if(_strips.empty())
		Survey();
	const Rect whole = Owner().Area;
	const Rect seen{-whole.x, -whole.y, painter.Width(), painter.Height()};
	Painter::Scope scope(painter);
	scope.Move({whole.x, whole.y});
	for(size_t i = 0; i < _strips.size(); ++i)
		if(const Rect strip{0, float(i) * StripHeight, whole.w, StripHeight}; strip.Meets(seen))
			painter.Draw(_strips[i], strip);
	// The rest of the map is one drag away.
	for(const Sprite &strip : _strips)
		painter.Expect(strip, whole.w);
	constexpr Color DashColor{255, 240, 200, 190};
	for(const auto &dash : _dashes)
		if(seen.Contains(dash[0]))
			painter.Line(dash, 6, DashColor, DashColor);
	for(const auto &[foot, size, figure, shadow] : _growth)
		if(const Rect place{foot.x - size / 2, foot.y - size * .08f, size, size}; place.Meets(seen)) {
			painter.Draw(shadow, {place.x + size * .14f, place.y - size * .03f, size, size * .4f}, {10, 10, 24, 110});
			painter.Draw(figure, place);
		}
}

} // namespace Tavro
