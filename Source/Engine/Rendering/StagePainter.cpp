#include "Engine/Rendering/StagePainter.h"

#include "Engine/Device/Device.h"
#include "Engine/Rendering/Floor.h"

#include <algorithm>
#include <numbers>

namespace Tavro {

namespace {

const int FloorSize = 512;
/// The columns and rows of the grid that warps a figure's picture.
const int Across = 6, Up = 8;
/// The empty margin below the feet in every icon, as a fraction of its height.
const float Room = .045f;
/// The camera distance for which light and fog were tuned; for other cameras they are scaled.
const float UsualDistance = 18;
/// The depth of the ground behind the screen's middle for which the scenery was placed.
const float UsualDepth = 25.7f;
/// The limit of what all lamps together add to one colour channel, of 255.
const float MostLampLight = 150;

/// The depth of the ground behind the screen's middle. It leaves at least a fifth of the screen for the sky.
float DepthOf(const Camera &camera, Vec3 focus, Vec3 ahead, float distance)
{
	Vec3 edge;
	const float most = distance * 1.2f;
	return camera.GroundUnder(camera.Screen.At({.5f, .8f}), edge) ? std::min((edge - focus).Dot(ahead), most) : most;
}

/// How much earlier or later a point of a figure's grid burns than its row, as a fraction of the figure's height.
float DissolveNoise(Vec2 inPicture)
{
	return .14f * std::sin(inPicture.x * 91.7f + inPicture.y * 47.3f) * std::sin(inPicture.x * 23.1f - inPicture.y * 71.9f);
}

/// The ground under a figure.
Vec3 FeetOf(const Figure &figure)
{
	return {figure.At.x + figure.Posture.Push * figure.Height * figure.Facing, 0, figure.At.z};
}

Pixels MakeGlow(int size)
{
	Pixels pixels(size, size);
	const float half = float(size) / 2;
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x)
			pixels.At(x, y).a =
			    uint8_t(255 * std::pow(Clamp(1 - std::hypot(float(x) + .5f - half, float(y) + .5f - half) / half), 1.8f));
	return pixels;
}

Pixels MakeRing(int size)
{
	Pixels pixels(size, size);
	const float half = float(size) / 2, radius = half * .875f, unit = half / 128;
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x) {
			const float r = std::hypot(float(x) + .5f - half, float(y) + .5f - half), off = std::abs(r - radius) / unit;
			pixels.At(x, y).a =
			    uint8_t(255 * Clamp(.9f * Clamp(1 - off / 5) + .35f * Clamp(1 - off / 16) + (r < radius ? .3f : 0)));
		}
	return pixels;
}

/// Sums the light that effects draw over each fighter, and dims those effects where the sum would hide the fighter.
class Glare {
public:
	Glare(const Camera &camera, const std::vector<Figure> &figures) : _camera(camera)
	{
		// Only fighters have a ring. Effects over other figures keep their full strength.
		for(const Figure &figure : figures)
			if(figure.Ring.a)
				_fighters.push_back({Seen(figure.At + Vec3(0, figure.Height / 2, 0), figure.Height)});
	}

	void Add(Vec3 at, float size, Color color)
	{
		const Disc light = Seen(at, size);
		const float strength = float(color.a) * float(color.r + color.g + color.b) / (255 * 3 * 255);
		for(Fighter &fighter : _fighters) {
			const float breadth = std::min(1.f, light.Radius / fighter.Body.Radius);
			fighter.Light += strength * breadth * breadth * Nearness(light, fighter.Body);
		}
	}

	/// The fraction of its strength that a light may keep.
	float Allowed(Vec3 at, float size) const
	{
		const Disc light = Seen(at, size);
		float share = 1;
		for(const Fighter &fighter : _fighters)
			if(fighter.Light > MostLight)
				share = std::min(share, 1 - (1 - MostLight / fighter.Light) * Clamp(2 * Nearness(light, fighter.Body)));
		return share;
	}

private:
	/// The limit of the sum; 1 is a white light as large as the fighter.
	static constexpr float MostLight = .4f;
	struct Disc {
		Vec2 Center;
		float Radius;
	};
	struct Fighter {
		Disc Body;
		float Light = 0;
	};

	Disc Seen(Vec3 at, float size) const
	{
		const Vec3 seen = _camera.ToScreen(at);
		return {seen.Flat(), std::max(1.f, size / 2 * _camera.ZoomAt(seen.z))};
	}
	/// 1 where their centres meet, 0 where they only touch.
	static float Nearness(Disc a, Disc b) { return Clamp(1 - (a.Center - b.Center).Length() / (a.Radius + b.Radius)); }

	const Camera &_camera;
	std::vector<Fighter> _fighters;
};

} // namespace

StagePainter::StagePainter(Painter &painter, Theme &theme, PictureStore &pictures)
    : _painter(painter), _theme(theme), _pictures(pictures)
{
	_glow.Picture = std::make_shared<Picture>(
	    128, 128, [](int level) { return MakeGlow(128 >> level); }, 1, 3);
	_ring.Picture = std::make_shared<Picture>(
	    256, 256, [](int level) { return MakeRing(256 >> level); }, 1, 3);
	Camera.LookAt({0, 7.4f, -14.5f}, {0, 1.1f, 2.6f});
	Camera.Screen = painter.Screen();
}

void StagePainter::AddGlowingBillboard(const Sprite &sprite, Vec3 center, Vec2 size, Color color, float degrees)
{
	_billboards.push_back({sprite, center, size, degrees, color, true});
}

void StagePainter::AddBillboard(const Sprite &sprite, Vec3 center, Vec2 size, Color color, float degrees)
{
	_billboards.push_back({sprite, center, size, degrees, color, false});
}

void StagePainter::AddScenery(const std::string &icon, Vec3 foot, float height, Color color)
{
	AddDecal(_glow, foot, {height * 1.1f, height * .5f}, Color{4, 3, 10, 170}.Fade(float(color.a) / 255), false);
	_billboards.push_back(
	    {_pictures.Icon(icon), foot + Vec3(0, height * (.5f - Room), 0), {height, height}, 0, color, false, true});
}

void StagePainter::AddDecal(const Sprite &sprite, Vec3 center, Vec2 size, Color color, bool isLight, float degrees)
{
	_decals.push_back({sprite, center, size, color, degrees, isLight});
}

void StagePainter::Add(const Particles &particles)
{
	_particles.push_back(&particles);
}

void StagePainter::AddMesh(const Sprite &sprite, std::vector<Point> points, std::vector<int> triangles, bool isLight)
{
	if(!points.empty())
		_meshes.push_back({sprite, std::move(points), std::move(triangles), isLight});
}

void StagePainter::AddLine(std::vector<Vec3> points, float width, Color from, Color to, const Sprite &sprite, bool isLight,
                           Rect part)
{
	if(points.size() < 2)
		return;
	// A ribbon that always faces the camera.
	std::vector<Point> band;
	std::vector<int> triangles;
	for(size_t i = 0; i < points.size(); ++i) {
		const Vec3 along = points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0];
		const Vec3 side = along.Cross(points[i] - Camera.Eye()).Normalized() * (width / 2);
		const float share = float(i) / float(points.size() - 1);
		band.push_back({points[i] + side, from.Mix(to, share), part.At({share, 0})});
		band.push_back({points[i] - side, from.Mix(to, share), part.At({share, 1})});
		if(const int last = int(band.size()); i)
			triangles.insert(triangles.end(), {last - 4, last - 2, last - 3, last - 3, last - 2, last - 1});
	}
	AddMesh(sprite ? sprite : _painter.SoftLine(), std::move(band), std::move(triangles), isLight);
}

Vec3 StagePainter::Head(const Figure &figure) const
{
	const Vec3 at = Camera.ToScreen(figure.At + Vec3(figure.Posture.Push * figure.Height * figure.Facing, 0, 0));
	const float zoom = Camera.ZoomAt(at.z);
	return {at.x, at.y + figure.Height * 1.06f * zoom, zoom};
}

/// A colour of the ground as it is lit at this point, with the shadows of clouds and the fog.
Color StagePainter::Lit(Color c, Vec3 at) const
{
	const float unit = UsualDistance / _distance, x = (at.x - _focus.x) * unit, z = (at.z - _focus.z) * unit;
	const float light = .42f + .75f * std::exp(-(x * x * .11f + z * z * .07f));
	auto channel = [light](uint8_t value, uint8_t lamp) {
		return uint8_t(std::min(255.f, float(value) * light * (.55f + .45f * float(lamp) / 255)));
	};
	Color out{channel(c.r, Place->Lamp.r), channel(c.g, Place->Lamp.g), channel(c.b, Place->Lamp.b), c.a};
	if(const Color cloud = Clouds.Tint; cloud.a)
		out = out.Mix({cloud.r, cloud.g, cloud.b, c.a}, Clouds.CoverAt(at) * float(cloud.a) / 255);
	if(!_lights.empty()) {
		// Scale an overbright colour down, keeping its hue.
		const Color more = LightAt(at);
		const int r = out.r + c.r * more.r / 200, g = out.g + c.g * more.g / 200, b = out.b + c.b * more.b / 200,
		          most = std::max({255, r, g, b});
		out = {uint8_t(r * 255 / most), uint8_t(g * 255 / most), uint8_t(b * 255 / most), c.a};
	}
	const float behind = (at - _focus).Dot(_ahead) * unit;
	return out.Mix({Place->Fog.r, Place->Fog.g, Place->Fog.b, c.a}, Clamp((behind - 3) / 16));
}

Color StagePainter::LightAt(Vec3 at) const
{
	float sum[3] = {};
	for(const Lamp &lamp : _lights) {
		const Vec3 way = at - lamp.At;
		const float near = Clamp(1 - way.Dot(way) / (lamp.Reach * lamp.Reach)), power = near * near * float(lamp.Color.a) / 255;
		sum[0] += power * float(lamp.Color.r);
		sum[1] += power * float(lamp.Color.g);
		sum[2] += power * float(lamp.Color.b);
	}
	// Many lamps together keep their hue and do not add up to white.
	const float share = MostLampLight / std::max({MostLampLight, sum[0], sum[1], sum[2]});
	auto channel = [share](float value) { return uint8_t(value * share); };
	return {channel(sum[0]), channel(sum[1]), channel(sum[2])};
}

/// A vignette. Applied to the vertex colours it costs nothing, unlike a full-screen layer.
Color StagePainter::Shaded(Color c, Vec2 at) const
{
	const Rect &screen = Camera.Screen;
	const float x = std::abs((at.x - screen.x) / screen.w - .5f) * 2, y = (at.y - screen.y) / screen.h;
	const float side = Clamp((x - .45f) / .6f), foot = Clamp(1 - y / .3f), top = Clamp((y - .84f) / .16f);
	c = c.Mix({Haze.r, Haze.g, Haze.b, c.a}, float(Haze.a) / 255);
	return c.Mix({4, 3, 10, c.a}, 1 - (1 - .55f * side * side) * (1 - .75f * foot) * (1 - .7f * top));
}

void StagePainter::Draw()
{
	Painter::Scope scope(_painter);
	scope.Clip(Camera.Screen);
	scope->Brightness *= Brightness;
	_ahead = Vec3(Camera.Ahead().x, 0, Camera.Ahead().z).Normalized();
	if(_ahead == Vec3())
		_ahead = {0, 0, 1};
	if(!Camera.GroundUnder(Camera.Screen.Center(), _focus) || (_focus - Camera.Eye()).Length() > 500)
		_focus = Vec3(Camera.Eye().x, 0, Camera.Eye().z) + _ahead * UsualDistance;
	// The distance at which a camera with the default field of view would show as much.
	_distance = std::max(1.f, (_focus - Camera.Eye()).Length() * std::tan(Camera.FieldOfView / 2 * .0174533f) / .32492f);
	if(Place) {
		const float horizon = Camera.ToScreen(_focus + _ahead * DepthOf(Camera, _focus, _ahead, _distance)).y;
		// The sky covers the ragged end of the ground.
		DrawGround();
		DrawSky(horizon);
		DrawFar(horizon);
	}

	Glare glare(Camera, _figures);
	const auto sizeOf = [](const auto &picture) { return std::sqrt(std::abs(picture.Size.x * picture.Size.y)); };
	for(const Billboard &billboard : _billboards)
		if(billboard.IsLight)
			glare.Add(billboard.At, sizeOf(billboard), billboard.Color);
	for(const Decal &decal : _decals)
		if(decal.IsLight)
			glare.Add(decal.At, sizeOf(decal), decal.Color.Fade(.4f));
	for(Billboard &billboard : _billboards)
		if(billboard.IsLight)
			billboard.Color = billboard.Color.Fade(glare.Allowed(billboard.At, sizeOf(billboard)));

	for(const Figure &figure : _figures)
		DrawShadow(figure);
	for(Decal &decal : _decals) {
		if(decal.IsLight)
			decal.Color = decal.Color.Fade(glare.Allowed(decal.At, sizeOf(decal)));
		DrawDecal(decal);
	}
	// Whatever lies at somebody's feet, his team is seen as long as he stands.
	for(const Figure &figure : _figures)
		if(figure.Ring.a)
			DrawDecal({_ring,
			           FeetOf(figure),
			           {figure.Height, figure.Height * .8f},
			           figure.Ring.Fade(figure.Alpha * (1 - figure.Dissolve) * Clamp(1.5f - std::abs(figure.Posture.Fall) / 50)),
			           0,
			           false});

	// Everything upright, from far to near.
	auto distance = [this](Vec3 at) { return (at - Camera.Eye()).Dot(Camera.Ahead()); };
	_drawables.clear();
	for(size_t i = 0; i < _figures.size(); ++i)
		_drawables.push_back({distance(_figures[i].At), 0, int(i)});
	for(size_t i = 0; i < _billboards.size(); ++i)
		_drawables.push_back({distance(_billboards[i].At), 1, int(i)});
	for(size_t i = 0; i < _particles.size(); ++i)
		_drawables.push_back({distance(_particles[i]->At), 2, int(i)});
	for(size_t i = 0; i < _meshes.size(); ++i)
		_drawables.push_back({distance(_meshes[i].Points[0].At), 3, int(i)});
	std::stable_sort(_drawables.begin(), _drawables.end(),
	                 [](const Drawable &a, const Drawable &b) { return a.Distance > b.Distance; });
	for(const Drawable &drawable : _drawables) {
		if(!(drawable.Distance > .1f))
			continue;
		if(drawable.Kind == 0)
			DrawFigure(_figures[drawable.Index]);
		else if(drawable.Kind == 1)
			DrawBillboard(_billboards[drawable.Index]);
		else if(drawable.Kind == 2) {
			// Sparks are small: they are dimmed less.
			Painter::Scope dimmed(_painter);
			dimmed->Alpha *= std::sqrt(glare.Allowed(_particles[drawable.Index]->At, 1));
			DrawParticles(*_particles[drawable.Index]);
		}
		else
			DrawMesh(_meshes[drawable.Index]);
	}
	_figures.clear();
	_billboards.clear();
	_decals.clear();
	_particles.clear();
	_meshes.clear();
	_lights.clear();
}

// ---- The place

void StagePainter::DrawSky(float horizon)
{
	const Rect &screen = Camera.Screen;
	if(horizon >= screen.Top())
		return;
	// A grid, so that the vignette can darken the corners.
	const int columns = 4, rows = 4;
	std::vector<Painter::Point> points;
	std::vector<int> triangles;
	for(int row = 0; row <= rows; ++row)
		for(int column = 0; column <= columns; ++column) {
			const float share = float(row) / rows;
			const Vec2 at{screen.x + screen.w * float(column) / columns, horizon + (screen.Top() - horizon) * share};
			points.push_back({at, Shaded(Place->Fog.Mix(Place->Sky, share), at)});
			if(const int last = int(points.size()) - 1, above = last - columns - 1; row && column)
				triangles.insert(triangles.end(), {above - 1, above, last - 1, last - 1, above, last});
		}
	_painter.Mesh(points, triangles);
}

const Sprite &StagePainter::Floor(const std::string &kind)
{
	Sprite &floor = _floors[kind];
	if(!floor) {
		floor.Picture = std::make_shared<Picture>(
		    FloorSize, FloorSize,
		    [kind](int level) {
			    Pixels pixels = MakeFloor(kind, FloorSize);
			    for(; level; --level)
				    pixels = pixels.Half();
			    return pixels;
		    },
		    1, 4);
		floor.Picture->IsSlow = true;
	}
	return floor;
}

/// The renderer has no perspective-correct texturing, so the ground is many small quads.
void StagePainter::DrawGround()
{
	const Sprite &floor = Floor(Place->Floor);
	const float step = std::exp2(std::round(std::log2(_distance / UsualDistance))),
	            far = DepthOf(Camera, _focus, _ahead, _distance) + step;
	const Vec3 side{_ahead.z, 0, -_ahead.x};
	Vec3 near;
	if(!Camera.GroundUnder({Camera.Screen.Center().x, Camera.Screen.y}, near))
		near = _focus;
	auto halfWidth = [&](Vec3 at) { return Camera.Screen.w / 2 / Camera.ZoomAt((at - Camera.Eye()).Dot(Camera.Ahead())) + step; };
	const Vec3 end = _focus + _ahead * far,
	           corners[] = {near - _ahead * step + side * halfWidth(near), near - _ahead * step - side * halfWidth(near),
	                        end + side * halfWidth(end), end - side * halfWidth(end)};
	float left = corners[0].x, right = left, back = corners[0].z, front = back;
	for(const Vec3 &corner : corners) {
		left = std::min(left, corner.x);
		right = std::max(right, corner.x);
		back = std::min(back, corner.z);
		front = std::max(front, corner.z);
	}
	// The quads are aligned to the ground's own coordinates, so they scroll with it.
	const int x0 = int(std::floor((left + Scroll.x) / step)), z0 = int(std::floor((back + Scroll.z) / step));
	const int columns = std::min(64, int(std::ceil((right - left) / step)) + 1),
	          rows = std::min(64, int(std::ceil((front - back) / step)) + 1);
	struct Node {
		Vec3 At;
		Tavro::Color Color;
	};
	std::vector<Node> nodes;
	nodes.reserve(size_t(columns + 1) * (rows + 1));
	for(int z = 0; z <= rows; ++z)
		for(int x = 0; x <= columns; ++x) {
			const Vec3 at{float(x0 + x) * step - Scroll.x, 0, float(z0 + z) * step - Scroll.z};
			const Vec3 seen = Camera.ToScreen(at);
			nodes.push_back({seen, Shaded(Lit(Place->Ground, at), seen.Flat())});
		}
	const float inset = .5f / float(FloorSize), half = .5f - inset;
	for(int z = 0; z < rows; ++z)
		for(int x = 0; x < columns; ++x) {
			const Node *near = &nodes[size_t(z) * (columns + 1) + x], *far = near + columns + 1;
			if(near[0].At.z < .5f || near[1].At.z < .5f || far[0].At.z < .5f || far[1].At.z < .5f)
				continue;
			_painter.Quad(floor, {far[0].At.Flat(), far[1].At.Flat(), near[0].At.Flat(), near[1].At.Flat()},
			              {far[0].Color, far[1].Color, near[0].Color, near[1].Color},
			              {(x0 + x) & 1 ? .5f : inset, (z0 + z) & 1 ? inset : .5f, half, half});
		}
}

void StagePainter::DrawFar(float horizon)
{
	const Rect &screen = Camera.Screen;
	const float mist = screen.h * .08f, quarter = screen.w / 4;
	for(int i = 0; i < 4; ++i) {
		const float left = screen.x + quarter * float(i);
		const Color a = Shaded(Place->Fog, {left, horizon}), b = Shaded(Place->Fog, {left + quarter, horizon});
		_painter.Quad(_painter.White(),
		              {{left, horizon}, {left + quarter, horizon}, {left, horizon - mist}, {left + quarter, horizon - mist}},
		              {a, b, a.Fade(0), b.Fade(0)});
	}
	// The moon, whose glow is drawn over the fog as well.
	if(Place->MoonAt.x >= 0 && horizon < screen.Top()) {
		const Vec2 moon{screen.x + screen.w * Place->MoonAt.x, horizon + (screen.Top() - horizon) * Place->MoonAt.y};
		Painter::Scope light(_painter);
		light->IsLight = true;
		DrawSprite(_glow, moon, screen.w * .83f, Place->Moon.Mix(Place->Fog, .6f).Fade(.5f),
		           Place->Moon.Mix(Place->Fog, .6f).Fade(.5f));
		DrawSprite(_glow, moon, screen.w * .17f, Place->Moon, Place->Moon);
	}
	// Scenery that the party has passed wraps around to the far end, so that the road is endless.
	struct Seen {
		float Distance;
		Vec3 At;
		const PlaceStyle::Prop *Prop;
		/// Fades out near both ends.
		float Alpha;
	};
	constexpr float nearest = 8, depth = 24, breadth = 26;
	const float far = DepthOf(Camera, _focus, _ahead, _distance), shrink = far < _distance * 1.19f ? far / UsualDepth : 1;
	const auto around = [](float value, float from, float length) {
		return value - std::floor((value - from) / length) * length;
	};
	std::vector<Seen> visible;
	const auto add = [&](const PlaceStyle::Prop &prop, Vec3 from) {
		// Parallax: very large things count as far away, and hardly move.
		from = from - (prop.Height > 4.5f ? Scroll * .1f : Scroll);
		Vec3 at{around(from.x, -breadth / 2, breadth), from.y, around(from.z, nearest, depth)};
		const float alpha =
		    Clamp((at.z - nearest) / 2) * Clamp((nearest + depth - at.z) / 3) * Clamp((breadth / 2 - std::abs(at.x)) / 2);
		// Spread the scenery from behind the fight to the end of the ground, whatever the camera's angle.
		if(shrink < 1)
			at.z = _focus.z + far * (.42f + .58f * (at.z - nearest) / depth);
		visible.push_back({(at - Camera.Eye()).Dot(Camera.Ahead()), at, &prop, alpha});
	};
	for(const PlaceStyle::Prop &prop : Place->Distant) {
		add(prop, prop.At);
		// A shallow ground takes a second copy of everything, at another place.
		if(shrink < 1)
			add(prop, prop.At + Vec3(breadth * .43f, 0, depth * .57f));
	}
	std::ranges::sort(visible, std::greater(), &Seen::Distance);
	for(const auto &[distance, place, prop, alpha] : visible) {
		if(distance < 1)
			continue;
		const Vec3 at = Camera.ToScreen(place);
		const float size = prop->Height * std::sqrt(shrink) * Camera.ZoomAt(at.z),
		            behind = (place - _focus).Dot(_ahead) * UsualDistance / _distance;
		const Color color = Color{26, 20, 36}.Mix(Place->Fog, Clamp((behind - 8) / 17)).Fade(alpha);
		DrawSprite(_pictures.Icon(prop->Icon, PictureStore::Distant), {at.x, at.y + size * (.5f - Room)}, size, color,
		           color.Mix(Place->Fog.Fade(alpha), .7f));
	}
}

// ---- What was added

void StagePainter::DrawSprite(const Sprite &sprite, Vec2 at, Vec2 size, Color top, Color bottom, float degrees)
{
	const float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
	const Vec2 across = Vec2{c, s} * (size.x / 2), up = Vec2{-s, c} * (size.y / 2);
	_painter.Quad(sprite, {at - across + up, at + across + up, at - across - up, at + across - up}, {top, top, bottom, bottom});
}

void StagePainter::DrawDecal(const Decal &decal)
{
	const float angle = decal.Turn * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
	const Vec3 across = Vec3(c, 0, s) * (decal.Size.x / 2), along = Vec3(-s, 0, c) * (decal.Size.y / 2);
	const Vec3 corners[] = {decal.At - across + along, decal.At + across + along, decal.At - across - along,
	                        decal.At + across - along};
	Vec2 points[4];
	for(int i = 0; i < 4; ++i) {
		const Vec3 at = Camera.ToScreen(corners[i]);
		if(at.z < .5f)
			return;
		points[i] = at.Flat();
	}
	Painter::Scope scope(_painter);
	scope->IsLight = decal.IsLight;
	_painter.Quad(decal.Sprite, points, {decal.Color, decal.Color, decal.Color, decal.Color});
}

/// Draws a soft dark spot under a figure, and the shadow that the moon casts towards the camera.
void StagePainter::DrawShadow(const Figure &figure)
{
	if(!figure.HasShadow)
		return;
	const float size = figure.Height, alpha = figure.Alpha * (1 - figure.Dissolve);
	const Vec3 feet = FeetOf(figure);
	DrawDecal({_glow, feet, {size * 1.15f, size * .6f}, {0, 0, 0, uint8_t(235 * alpha)}, 0, false});
	if(std::abs(figure.Posture.Fall) > 30 || Device::Get().QualityLevel == 0 ||
	   (feet - Camera.Eye()).Length() > Settings.ShadowDistance)
		return;
	const float half = size * .45f * (figure.Facing < 0 ? -1 : 1), reach = size * .75f, slide = -size * .45f;
	const Vec3 corners[] = {{feet.x - half + slide, 0, feet.z - reach},
	                        {feet.x + half + slide, 0, feet.z - reach},
	                        {feet.x - half, 0, feet.z},
	                        {feet.x + half, 0, feet.z}};
	Vec2 points[4];
	for(int i = 0; i < 4; ++i)
		points[i] = Camera.ToScreen(corners[i]).Flat();
	Sprite shape = figure.Body;
	shape.Layer = PictureStore::Distant;
	const Color dark{0, 0, 0, uint8_t(190 * alpha)}, gone{0, 0, 0, uint8_t(30 * alpha)};
	_painter.Quad(shape, points, {gone, gone, dark, dark});
}

void StagePainter::DrawFigure(const Figure &figure)
{
	const Vec3 base = Camera.ToScreen(figure.At);
	const float zoom = Camera.ZoomAt(base.z);
	Painter::Point points[(Across + 1) * (Up + 1)];
	static const std::vector<int> triangles = [] {
		std::vector<int> list;
		for(int y = 0; y < Up; ++y)
			for(int x = 0; x < Across; ++x)
				for(const int i : {0, 1, Across + 1, Across + 1, 1, Across + 2})
					list.push_back(y * (Across + 1) + x + i);
		return list;
	}();
	for(int y = 0; y <= Up; ++y)
		for(int x = 0; x <= Across; ++x) {
			const float u = float(x) / Across, v = float(y) / Up;
			points[y * (Across + 1) + x] = {base.Flat() + figure.Bent(u - .5f, 1 - v - Room) * zoom, {}, {u, v}};
		}
	/// The distance of a point below the burning edge.
	const auto belowEdge = [&](Vec2 at) { return at.y + DissolveNoise(at) + .15f - figure.Dissolve * 1.55f; };
	/// Draws one layer of the picture with a gradient from `top` to `bottom`. Burnt parts are transparent.
	auto draw = [&](int layer, bool isLight, Color top, Color bottom) {
		for(Painter::Point &point : points) {
			const float left = figure.Dissolve > 0 ? Clamp(belowEdge(point.InPicture) * 5 + 1) : 1;
			point.Tint = top.Mix(bottom, Clamp(point.InPicture.y * 2 * figure.ShadowThreshold)).Fade(figure.Alpha * left);
		}
		Sprite sprite = figure.Body;
		sprite.Layer = layer;
		Painter::Scope scope(_painter);
		scope->IsLight = isLight;
		scope->Brightness *= figure.Brightness * Settings.CharacterBrightness;
		_painter.Mesh(sprite, points, triangles);
	};
	if(figure.Outline.a && figure.Surrounding) {
		for(Painter::Point &point : points)
			point.Tint = figure.Outline.Fade(figure.Alpha * (1 - figure.Dissolve));
		_painter.Mesh(figure.Surrounding, points, triangles);
	}
	draw(PictureStore::Figure, false, figure.Light, figure.Deep);
	const Color moon = Place ? Place->Moon : Color{255, 224, 200};
	draw(PictureStore::Rim, true, moon, moon.Fade(.6f));
	if(const Color light = _lights.empty() ? Color{0, 0, 0} : LightAt(figure.At + Vec3(0, figure.Height / 2, 0));
	   light.r + light.g + light.b > 40)
		draw(PictureStore::Figure, true, light.Fade(.25f), light.Fade(.15f));
	if(figure.Flash.a)
		draw(PictureStore::Figure, true, figure.Flash.Fade(.35f),
		     figure.Flash.Mix({figure.Flash.r, 0, 0, figure.Flash.a}, .5f).Fade(.35f));
	if(figure.Dissolve > 0 && figure.Dissolve < 1) {
		// A burning edge runs down the body.
		for(Painter::Point &point : points)
			point.Tint = figure.DissolveColor.Fade(Clamp(1 - std::abs(belowEdge(point.InPicture) + .08f) * 6) * figure.Alpha);
		Sprite sprite = figure.Body;
		sprite.Layer = PictureStore::Distant;
		Painter::Scope scope(_painter);
		scope->IsLight = true;
		_painter.Mesh(sprite, points, triangles);
	}
}

void StagePainter::DrawBillboard(const Billboard &billboard)
{
	const Vec3 at = Camera.ToScreen(billboard.At);
	const Vec2 size = billboard.Size * Camera.ZoomAt(at.z);
	const Color color = billboard.IsLit && Place ? Lit(billboard.Color, billboard.At) : billboard.Color;
	if(!billboard.IsLight)
		return DrawSprite(billboard.Sprite, at.Flat(), size, color, color.Mix({10, 8, 20, color.a}, .4f), billboard.Turn);
	Painter::Scope scope(_painter);
	scope->IsLight = true;
	// A light without a picture is only a halo.
	if(const float halo = billboard.Sprite ? Bloom : UsualBloom; halo > 0)
		DrawSprite(_glow, at.Flat(), size * halo, color.Fade(.6f), color.Fade(.6f));
	if(!billboard.Sprite)
		return;
	DrawSprite(billboard.Sprite, at.Flat(), size, color, color, billboard.Turn);
	// A second, whiter layer makes the upper part the brightest.
	DrawSprite(billboard.Sprite, at.Flat(), size * .94f, color.Mix({255, 255, 255, color.a}, .5f).Fade(.6f), color.Fade(.6f),
	           billboard.Turn);
}

void StagePainter::DrawParticles(const Particles &particles)
{
	const ParticleStyle &style = particles.Style();
	const Sprite sprite = style.Icon.empty() ? _glow : _pictures.Icon(style.Icon, PictureStore::Distant);
	Painter::Scope scope(_painter);
	scope->IsLight = style.IsLight;
	for(const Particles::Grain &grain : particles.Grains()) {
		const Vec3 at = Camera.ToScreen(grain.At);
		const Color color = particles.ColorOf(grain);
		if(at.z > .5f)
			DrawSprite(sprite, at.Flat(), particles.SizeOf(grain) * Camera.ZoomAt(at.z), color, color, grain.Turn);
	}
}

void StagePainter::DrawMesh(const Mesh &mesh)
{
	std::vector<Painter::Point> points;
	for(const Point &point : mesh.Points) {
		const Vec3 at = Camera.ToScreen(point.At);
		if(at.z < .1f)
			return;
		points.push_back({at.Flat(), point.Tint, point.InPicture});
	}
	Painter::Scope scope(_painter);
	scope->IsLight = mesh.IsLight;
	_painter.Mesh(mesh.Sprite ? mesh.Sprite : _painter.White(), points, mesh.Triangles);
}

} // namespace Tavro
