/*
 * Builds houses and paving from lit, textured quads and draws them along with plants and garlands.
 * The first Show of a built body makes a Mason, which gathers the lamps and computes colours, and
 * Build stores the result in world space; from then on ShowBuilt only selects what is in view.
 * Moving such a body, or changing its fields or lamps after that, does not alter the stored
 * pieces. Plants and garlands store nothing and are worked out anew at each Show, with Dice seeded
 * by position keeping the plants steady.
 */
#include "Village.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/Bodies.h"

#include <numbers>
#include <random>

namespace Tavro {

DESCRIBE(HouseBody, StageBody, Extent, Sides, Walls, Roof, Covering, Rise, Eaves, WallColor, RoofColor, Glow, Windows, Storeys,
         Door)
DESCRIBE(PavingBody, StageBody, Way, Breadth, Tint)
DESCRIBE(PlantBody, StageBody, Icon, Tall, Tint, Count, Spread)
DESCRIBE(GarlandBody, StageBody, To, Count)

namespace {

constexpr Color Joint{24, 18, 26}, Wood{104, 66, 44}, Footing{132, 126, 134};
constexpr float CobbleSize = .46f;

/// Random numbers seeded by position, so that the village looks the same at every visit.
class Dice {
public:
	// Height is left out, so pieces stacked at the same x and z draw the same numbers. The place x
	// = 1, z = 0 gives the seed 7920. Neighbouring seeds start a generator of this kind with
	// similar values, so the first two are thrown away.
	explicit Dice(Vec3 place) : _random(unsigned(std::abs(place.x * 7919 + place.z * 104729)) + 1) { _random.discard(2); }
	// Both ends can be reached: the remainder runs from 0 to 1023 and is divided by 1023.
	float Between(float from, float to) { return from + (to - from) * float(_random() % 1024) / 1023; }

private:
	std::minstd_rand _random;
};

Color Times(Color color, Vec3 light)
{
	const Vec3 lit{color.r * light.x, color.g * light.y, color.b * light.z};
	// Scale an overbright colour down, keeping its hue.
	const float scale = 255 / std::max({255.f, lit.x, lit.y, lit.z});
	// A colour of 200, 100, 50 under a light of 2 would be 400, 200, 100; the scale of about .64
	// brings it to roughly 255, 127, 63. Without it the conversion to bytes would overflow.
	// Colours within range have a scale of 1.
	return {uint8_t(lit.x * scale), uint8_t(lit.y * scale), uint8_t(lit.z * scale), color.a};
}

Color Times(Color color, float light)
{
	return Times(color, {light, light, light});
}

/// A rounded block, lit from above. Its clear rim gives a smooth edge to whatever is drawn with it.
Pixels MakeStone(int size)
{
	Pixels pixels(size, size);
	for(int y = 0; y < size; ++y)
		for(int x = 0; x < size; ++x) {
			const float u = (float(x) + .5f) / float(size) - .5f, v = (float(y) + .5f) / float(size) - .5f;
			// The distance outside a core box of .33 by .32 is taken from the corner radius .16,
			// so the outline lies at .49 sideways and .48 up and down, and is positive within.
			const float inside = .16f - std::hypot(std::max(std::abs(u) - .33f, 0.f), std::max(std::abs(v) - .32f, 0.f));
			const float rim = 1 - std::clamp(inside / .16f, 0.f, 1.f);
			// The rim is brighter where v is negative and darker where it is positive: at the very
			// edge, v = -.48 gives full white and v = .48 about .45.
			const auto grey = uint8_t(255 * std::clamp(.92f - rim * (.18f + v * .6f), 0.f, 1.f));
			// Opacity is full from about .056 inside the outline, which is nearly two pixels at
			// size 32.
			pixels.At(x, y) = {grey, grey, grey, uint8_t(255 * std::clamp(inside * 18, 0.f, 1.f))};
		}
	return pixels;
}

Sprite Stone()
{
	constexpr int size = 32;
	// The weak pointer shares one picture among all bodies without keeping it alive; once the last
	// sprite that holds it is gone, the next call draws it again.
	static std::weak_ptr<Picture> shared;
	Sprite stone;
	if(!(stone.Picture = shared.lock()))
		shared = stone.Picture = std::make_shared<Picture>(
		    size, size, [](int level) { return MakeStone(size >> level); }, 1, 1);
	return stone;
}

} // namespace

/// Computes the lighting at the position of a building.
class BuiltBody::Mason {
public:
	// Lamps are copied as they are now, and only those that are active and in the same space as
	// the building, so that lamps of another space cast no light here.
	Mason(const Object &site, const StagePainter &stage)
	    : Place(site.WorldPose()), Chance(Place.position), _eye(stage.Camera.Eye()), _fog(stage.Place ? stage.Place->Fog : Joint)
	{
		for(const Ref<LightBody> &lamp : World::FindAll<LightBody>())
			if(lamp->IsActiveAndEnabled() && SpaceOf(lamp->Owner()) == SpaceOf(site))
				_lamps.push_back({lamp->Owner().Position(), lamp->Reach, lamp->Color});
	}

	Color Lit(Color color, Vec3 at, Vec3 normal) const
	{
		// Roofs and ground that face straight up get a moon of about .80, which together with the
		// base light makes roughly .49, .54, .75: a bluish night.
		const float moon = std::max(normal.Dot(Vec3(.55f, .75f, -.1f).Normalized()), 0.f);
		Vec3 light = Vec3(.3f, .3f, .43f) + Vec3(.24f, .3f, .4f) * moon;
		for(const Lamp &lamp : _lamps) {
			const Vec3 way = lamp.At - at;
			// Light falls off in a straight line and ends at 1.25 times the reach: a lamp with a
			// reach of 4 is at half strength at a distance of 2.5.
			const float near = std::max(1 - way.Length() / (lamp.Reach * 1.25f), 0.f);
			// A surface seen edge-on still gets .45, and one turned slightly away gets less, which
			// softens the change around corners.
			const float facing = std::clamp(.45f + .7f * normal.Dot(way.Normalized()), 0.f, 1.f);
			light += Vec3(lamp.Color.r, lamp.Color.g, lamp.Color.b) * (near * facing * lamp.Color.a / (255.f * 290));
		}
		// Mist begins 36 from the eye and is thickest from about 71 on. It is denser near the
		// ground: at a distance of 58 it is .5 times 1.25, or .625, at height 0, but only .3 above
		// a height of 10.4.
		const float mist = std::clamp(((at - _eye).Length() - 36) / 44, 0.f, .8f) * std::clamp(1.25f - at.y / 16, .6f, 1.25f);
		return Times(color, light).Mix(_fog.Fade(color.a / 255.f), mist);
	}

	// Must stay declared before Chance, since members are initialised in order of declaration and
	// Chance is seeded from this position.
	const Pose Place;
	Dice Chance;

private:
	struct Lamp {
		Vec3 At;
		float Reach;
		Tavro::Color Color;
	};

	Vec3 _eye;
	Color _fog;
	std::vector<Lamp> _lamps;
};

void BuiltBody::Show(StagePainter &stage)
{
	// The sprite also marks that the body has been built. The mist is therefore measured from
	// where the camera stood at the first Show.
	if(!_stone) {
		_stone = Stone();
		Mason mason(Owner(), stage);
		Build(mason);
	}
	ShowBuilt(stage, _stone);
}

// ---- Houses

/// One face of a house while it is built. Places on it are shares: from left to right and from below, as seen from outside.
class HouseBody::Plane {
public:
	/// Its lower corners, then its upper ones, which may be the same.
	Plane(Mason &mason, std::vector<Face> &faces, Vec3 a, Vec3 b, Vec3 c, Vec3 d)
	    : _mason(mason),
	      _face(faces.emplace_back()), _corners{mason.Place.Out(a), mason.Place.Out(b), mason.Place.Out(c), mason.Place.Out(d)}
	{
		// Height is measured between the middles of the lower and upper edges, so it also holds
		// for a gable, whose upper corners coincide. Width is that of the lower edge.
		const Vec3 along = _corners[1] - _corners[0], up = At(.5f, 1) - At(.5f, 0);
		Width = along.Length();
		Height = up.Length();
		_face.At = _corners[0];
		// This order makes the normal point outwards: on the front wall, up is +y and along is +x,
		// and their product is -z. ShowBuilt drops faces by this sign, so corners given in the
		// wrong order would make a wall vanish from outside.
		_face.Normal = up.Cross(along).Normalized();
	}

	Vec3 At(float u, float v) const { return Blend(Blend(_corners[0], _corners[1], u), Blend(_corners[2], _corners[3], u), v); }
	/// In strips, so that the light can change on it.
	void Plaster(Color color)
	{
		// Eight quads are laid, each sampling the single point in the middle of the stone, which
		// gives a plain surface. Light is computed only at corners, so one large quad would miss a
		// lamp that shines on its middle.
		for(float u = 0; u < 1; u += .25f)
			for(float v = 0; v < 1; v += .5f)
				Add({u, v, .25f, .5f}, color, {.5f, .5f, 0, 0});
	}
	void Block(Rect area, Color color) { Add(area, color, {0, 0, 1, 1}); }
	// A beam takes a narrow upright slice of the stone, so only its long edges are rounded; a post
	// takes a flat slice for the same reason.
	void Beam(float from, float height, Color color) { Add({0, from, 1, height}, color, {.3f, 0, .4f, 1}); }
	/// `thickness` is a length. It may lean.
	void Post(float u, float thickness, Color color, float from = 0, float to = 1, float lean = 0)
	{
		// The thickness becomes a share of the lower edge, so a post gets thinner towards the top
		// of a narrowing face.
		const float half = thickness / Width / 2;
		Add({At(u - half, from), At(u + half, from), At(u + lean - half, to), At(u + lean + half, to)}, color, color,
		    {0, .3f, 1, .4f}, true);
	}
	/// Courses of blocks of about this size, each course half a block aside.
	void Bond(Vec2 size, Color color, float to = 1)
	{
		// Rounding makes the courses fill the height exactly: a wall 2 high with blocks of .34
		// gets 6 courses, each a little under the wished size.
		const int rows = std::max(1, int(std::round(Height * to / size.y)));
		for(int row = 0; row < rows; ++row) {
			// The breadth is measured anew at each course, so courses higher up a gable get fewer
			// blocks instead of narrower ones.
			const float v = to * float(row) / float(rows), breadth = (At(1, v) - At(0, v)).Length();
			const float step = 1 / std::max(1.f, std::round(breadth / size.x));
			// With five blocks the step is .2, so odd courses start at -.1 and are trimmed to half
			// a block at both ends. A course of one block is not shifted. The limit of .999 keeps
			// rounding errors from adding a sliver at the end.
			for(float u = row % 2 && step < 1 ? -step / 2 : 0; u < .999f; u += step)
				Block({std::max(u, 0.f), v, std::min(u + step, 1.f) - std::max(u, 0.f), to / float(rows)}, Vary(color));
		}
	}
	/// Needs no light.
	void Shine(Rect area, Color below, Color above)
	{
		Add({At(area.x, area.y), At(area.Right(), area.y), At(area.x, area.Top()), At(area.Right(), area.Top())}, below, above,
		    {0, 0, 1, 1}, false);
		// ShowBuilt sets a soft glow at this point, held a little in front of the face.
		_face.Shining.push_back(At(area.Center().x, area.Center().y) + _face.Normal * .1f);
	}
	/// A dark line around it, as the figures have one.
	void Edge()
	{
		Post(0, .07f, Joint);
		Post(1, .07f, Joint);
		for(const float v : {0.f, 1.f})
			Beam(v - .035f / Height, .07f / Height, Joint);
	}
	// Every call takes the next number from the dice of the house, so an additional call changes
	// the shades of all blocks laid after it.
	Color Vary(Color color) { return Times(color, _mason.Chance.Between(.8f, 1.15f)); }

	float Width, Height;

private:
	void Add(Rect area, Color color, Rect part)
	{
		Add({At(area.x, area.y), At(area.Right(), area.y), At(area.x, area.Top()), At(area.Right(), area.Top())}, color, color,
		    part, true);
	}
	void Add(std::array<Vec3, 4> corners, Color below, Color above, Rect part, bool isLit)
	{
		// Corners come as lower left, lower right, upper left, upper right, and each group of four
		// is one quad, which ShowBuilt relies on. The lower two take the bottom of the picture, so
		// the bright rim of a stone is on top.
		for(size_t i = 0; i < corners.size(); ++i) {
			const Color color = i < 2 ? below : above;
			_face.Quads.push_back(
			    {corners[i], isLit ? _mason.Lit(color, corners[i], _face.Normal) : color, part.At({float(i % 2), float(i < 2)})});
		}
	}

	Mason &_mason;
	/// Valid until the next face is begun.
	Face &_face;
	const Vec3 _corners[4];
};

/// The corners at a height, from the left end of the front on.
std::vector<Vec3> HouseBody::Outline(float y, float more, float share) const
{
	// The overhang is added before the share is applied, so it shrinks along with the rest towards
	// the tip of a roof.
	const float x = (Extent.x / 2 + more) * share, z = (Extent.z / 2 + more) * share;
	if(Sides == 4)
		return {{-x, y, -z}, {x, y, -z}, {x, y, z}, {-x, y, z}};
	std::vector<Vec3> corners;
	for(int i = 0; i < Sides; ++i) {
		// The half step back puts the middle of side 0 at the front, where the door goes: with six
		// sides, the first two corners lie at -30 and +30 degrees.
		const float angle = (float(i) - .5f) * 2 * std::numbers::pi_v<float> / float(Sides);
		corners.push_back({x * std::sin(angle), y, -z * std::cos(angle)});
	}
	return corners;
}

void HouseBody::Build(Mason &mason)
{
	Sides = std::max(Sides, 3);
	const std::vector<Vec3> feet = Outline(0, 0), tops = Outline(Extent.y, 0);
	// A height of 0 leaves out the walls, so that only the roof is built.
	for(size_t i = 0; i < feet.size() && Extent.y > 0; ++i) {
		const size_t next = (i + 1) % feet.size();
		Plane wall(mason, _faces, feet[i], feet[next], tops[i], tops[next]);
		BuildWall(wall);
		// A round house gets one window on every other side. With four sides, front and back take
		// the full number, while the others take only what fits: of 3 windows, a side wall 3 wide
		// gets 2.
		const int count = Sides != 4 ? Windows && i % 2 == 0 : i % 2 ? std::min(Windows, int(wall.Width / 1.3f)) : Windows;
		BuildOpenings(wall, count, Door && i == 0);
		// The quads of a wall lie in one plane and keep the order in which they were added, so the
		// outline follows the wall and its openings.
		wall.Edge();
	}
	// The comparison depends on Gable and Long being the first two values of Roofing. A round
	// house with either of them gets a peak instead, since a ridge needs four corners.
	if(Sides == 4 && Roof <= Roofing::Long)
		BuildRidge(mason);
	else
		BuildPeak(mason);
}

void HouseBody::BuildWall(Plane &wall) const
{
	const int bays = std::max(1, int(std::round(wall.Width / (Walls == Walling::Columns ? .85f : 1.1f))));
	const float beam = .16f / wall.Height, bay = 1 / float(bays);
	// Except for timber, the ground is nearly the joint colour, which shows through the clear rims
	// between blocks as mortar.
	wall.Plaster(Walls == Walling::Timber ? WallColor : Joint.Mix(WallColor, .2f));
	switch(Walls) {
	case Walling::Stone:
		return wall.Bond({.62f, .34f}, WallColor);
	case Walling::Planks:
		return wall.Bond({2.2f, .27f}, WallColor);
	case Walling::Timber:
		// The braces lean inwards from the lower corners to the top of the first storey. They come
		// before the posts, which cover their ends.
		wall.Post(0, .12f, Wood, 0, 1 / float(Storeys), bay * .6f);
		wall.Post(1, .12f, Wood, 0, 1 / float(Storeys), -bay * .6f);
		for(int i = 0; i <= bays; ++i)
			wall.Post(std::clamp(float(i) * bay, .02f, .98f), .17f, Wood);
		for(int storey = 1; storey <= Storeys; ++storey)
			wall.Beam(float(storey) / float(Storeys) - beam, beam, Wood);
		return wall.Bond({.5f, .25f}, Footing, .25f / wall.Height);
	case Walling::Columns:
		wall.Shine({0, 0, 1, 1}, Glow, Glow.Mix(Joint, .8f));
		for(int i = 0; i <= bays; ++i)
			wall.Post(Blend({.16f / wall.Width, 0}, {1 - .16f / wall.Width, 0}, float(i) * bay).x, .36f, WallColor);
		wall.Beam(0, beam * 1.4f, WallColor);
		return wall.Beam(1 - beam * 2, beam * 2, WallColor);
	case Walling::Stall:
		wall.Shine({0, .3f, 1, .7f}, Glow, Glow.Mix(Joint, .7f));
		wall.Bond({1.4f, .25f}, WallColor, .42f);
		wall.Post(.02f, .18f, Wood);
		return wall.Post(.98f, .18f, Wood);
	}
}

void HouseBody::BuildOpenings(Plane &wall, int count, bool hasDoor) const
{
	const auto open = [&](float u, float v, Vec2 size) {
		const Vec2 unit{1 / wall.Width, 1 / wall.Height}, share = size * unit, frame = unit * .09f;
		// The frame is a larger block behind the light, .09 wider on each side. At the foot of the
		// wall its lower edge is held at 0, so a door does not reach below the ground.
		wall.Block({u - share.x / 2 - frame.x, std::max(v - frame.y, 0.f), share.x + 2 * frame.x, share.y + 2 * frame.y},
		           Times(Wood, .6f));
		wall.Shine({u - share.x / 2, v, share.x, share.y}, Glow.Mix({255, 255, 240}, .55f), Glow);
		return share.y;
	};
	for(int storey = 0; storey < Storeys; ++storey)
		for(int i = 0; i < count; ++i) {
			const float u = (float(i) + .5f) / float(count), v = (float(storey) + .34f) / float(Storeys);
			// Only an odd number of windows has one at .5, where the door goes: three lie at .17,
			// .5 and .83, while two lie at .25 and .75 and both stay.
			if(hasDoor && !storey && std::abs(u - .5f) < .01f)
				continue;
			const float height = open(u, v, {std::min(.52f, wall.Width * .45f), .62f});
			wall.Post(u, .06f, Joint, v, v + height);
			wall.Block({u - .28f / wall.Width, v + height * .5f, .56f / wall.Width, .05f / wall.Height}, Joint);
		}
	if(hasDoor)
		open(.5f, 0, {std::min(.85f, wall.Width * .7f), std::min(1.3f, wall.Height * .75f)});
}

void HouseBody::BuildRidge(Mason &mason)
{
	// The index of the first gable end: 0 makes front and back the gables, 1 the two flanks. The
	// slopes take the other two sides.
	const size_t first = Roof == Roofing::Long;
	// The roof goes on below the top of the walls as far as it stands out.
	const float drop = Eaves * Rise / ((first ? Extent.z : Extent.x) / 2);
	// With an extent of 3, a rise of 1.5 and eaves of .3, the drop is .3: the roof ends .3 further
	// out and .3 lower, at the same pitch, and so still touches the top of the walls.
	const std::vector<Vec3> tops = Outline(Extent.y, 0), eaves = Outline(Extent.y - drop, Eaves);
	const auto ridge = [&](const std::vector<Vec3> &corners, size_t side) {
		const Vec3 middle = Blend(corners[side % 4], corners[(side + 1) % 4], .5f);
		// The height comes from the walls and not from the corners given, so gables and lowered
		// eaves meet at the same ridge.
		return Vec3(middle.x, Extent.y + Rise, middle.z);
	};
	for(const size_t side : {first, first + 2}) {
		Plane gable(mason, _faces, tops[side], tops[(side + 1) % 4], ridge(tops, side), ridge(tops, side));
		gable.Plaster(Walls == Walling::Timber || Walls == Walling::Columns ? WallColor : Joint.Mix(WallColor, .2f));
		if(Walls == Walling::Timber)
			for(const float u : {.25f, .5f, .75f})
				gable.Post(u, .2f, Wood);
		else if(Walls != Walling::Columns)
			gable.Bond({Walls == Walling::Stone ? .62f : 2.2f, .3f}, WallColor);
		if(Windows)
			gable.Shine({.5f - .38f / gable.Width, .2f, .76f / gable.Width, .45f / gable.Height}, Glow, Glow);
	}
	for(const size_t side : {first + 1, first + 3}) {
		// Adding 3 stands for the side before this one without going below zero. The two ridge
		// ends are passed left then right, to match the lower corners.
		Plane slope(mason, _faces, eaves[side % 4], eaves[(side + 1) % 4], ridge(eaves, side + 3), ridge(eaves, side + 1));
		BuildSlope(slope, -1);
		if(Covering == Cover::Tiles) {
			slope.Post(0, .2f, Wood);
			slope.Post(1, .2f, Wood);
			slope.Beam(1 - .14f / slope.Height, .18f / slope.Height, Times(RoofColor, .7f));
		}
		slope.Edge();
	}
}

void HouseBody::BuildPeak(Mason &mason)
{
	const int rings = Roof == Roofing::Dome ? 4 : 1;
	const auto outline = [&](int ring) {
		// A dome follows a quarter circle in four rings. A cone has only the two ends of it, full
		// width at the walls and the tip at full rise. The least share of .001 keeps the tip from
		// closing entirely or, through rounding, turning inside out.
		const float angle = std::numbers::pi_v<float> / 2 * float(ring) / float(rings);
		return Outline(Extent.y + (Roof == Roofing::Flat ? 0 : Rise * std::sin(angle)), Eaves, std::max(std::cos(angle), .001f));
	};
	for(int ring = 0; ring < rings; ++ring) {
		const std::vector<Vec3> below = outline(ring), above = outline(ring + 1);
		for(size_t i = 0; i < below.size(); ++i) {
			const size_t next = (i + 1) % below.size();
			Plane slope(mason, _faces, below[i], below[next], above[i], above[next]);
			BuildSlope(slope, int(i));
			if(!ring && Covering != Cover::Rock)
				slope.Beam(-.04f / slope.Height, .08f / slope.Height, Joint);
		}
	}
}

/// `stripe`: the one that the whole slope is; below 0 it has its own.
void HouseBody::BuildSlope(Plane &slope, int stripe) const
{
	constexpr Color cloth{240, 226, 200};
	if(Covering == Cover::Tiles) {
		slope.Plaster(Joint.Mix(RoofColor, .3f));
		return slope.Bond({.44f, .36f}, RoofColor);
	}
	// Slopes of a peak alternate between roof colour and cloth by their number. A stripe of -1
	// leaves a remainder of -1, so a ridge roof starts in its own colour and gets four cloth bands
	// out of nine parts below.
	slope.Plaster(Covering == Cover::Stripes && stripe % 2 > 0 ? cloth : RoofColor);
	if(Covering == Cover::Stripes && stripe < 0)
		for(int i = 1; i < 9; i += 2)
			slope.Post((float(i) + .5f) / 9, slope.Width / 9, cloth);
}

void HouseBody::ShowBuilt(StagePainter &stage, const Sprite &stone)
{
	const Pose pose = Owner().WorldPose();
	const Vec3 eye = stage.Camera.Eye(), middle = pose.Out({0, Extent.y / 2, 0}), seen = stage.Camera.ToScreen(middle);
	// The reach is the full larger extent, not half of it, which leaves room for eaves and for a
	// turned house. Only left and right are tested.
	const float reach = std::max(Extent.x, Extent.z) * stage.Camera.ZoomAt(seen.z);
	if(seen.x + reach < stage.Camera.Screen.x || seen.x - reach > stage.Camera.Screen.Right())
		return;
	// The dark patch on the ground is for pieces that stand at height 0; storeys and chimneys set
	// higher would otherwise cast a second one.
	if(pose.position.y == 0 && Covering != Cover::Rock)
		stage.AddDecal(stage.Glow(), pose.position, {Extent.x * 2.4f, Extent.z * 2.4f}, {4, 3, 10}, false);
	// The first point says how far away all of it is.
	std::vector<StagePainter::Point> points{{middle}};
	std::vector<int> triangles;
	for(const Face &face : _faces) {
		if(face.Normal.Dot(eye - face.At) <= 0)
			continue;
		// The indices count from the present number of points, which already includes the one in
		// the middle, so they must be made before the points of this face are appended.
		for(size_t quad = 0; quad < face.Quads.size(); quad += 4)
			for(const size_t corner : {0, 1, 2, 2, 1, 3})
				triangles.push_back(int(points.size() + quad + corner));
		points.insert(points.end(), face.Quads.begin(), face.Quads.end());
		for(const Vec3 &light : face.Shining)
			stage.AddGlowingBillboard({}, light, {1.1f, 1.1f}, Glow.Fade(.5f));
	}
	stage.AddMesh(stone, std::move(points), std::move(triangles));
}

// ---- What lies between them

void PavingBody::Build(Mason &mason)
{
	std::vector<Vec3> way;
	// Numbers are taken in pairs, and an odd one left at the end is ignored.
	for(size_t i = 0; i + 1 < Way.size(); i += 2)
		way.push_back(mason.Place.Out({Way[i], 0, Way[i + 1]}));
	if(way.empty())
		return;
	const auto distance = [&](Vec3 at) {
		float least = (at - way[0]).Length();
		for(size_t i = 1; i < way.size(); ++i) {
			const Vec3 along = way[i] - way[i - 1];
			// The nearest place is held between the two ends of the stretch. The lower limit of
			// .01 avoids a division by zero when two points in a row are the same.
			const float share = std::clamp((at - way[i - 1]).Dot(along) / std::max(along.Dot(along), .01f), 0.f, 1.f);
			least = std::min(least, (at - way[i - 1] - along * share).Length());
		}
		return least;
	};
	// All ways lie on one grid, so that they join.
	const auto [left, right] = std::ranges::minmax(way, {}, &Vec3::x);
	const auto [near, far] = std::ranges::minmax(way, {}, &Vec3::z);
	for(int row = int((near.z - Breadth) / CobbleSize); float(row) * CobbleSize < far.z + Breadth; ++row)
		for(int column = int((left.x - Breadth) / CobbleSize); float(column) * CobbleSize < right.x + Breadth; ++column) {
			// Odd rows are shifted by half a cobble. The bit test also works for rows below zero,
			// where a remainder would be -1 and shift them the other way.
			const Vec3 at{(float(column) + (row & 1) * .5f) * CobbleSize, 0, float(row) * CobbleSize};
			Dice dice(at);
			// The random quarter frays the edge of the way. As the dice depend only on the grid
			// place, two ways that cross put down the same cobble there with the same turn.
			if(distance(at) < Breadth / 2 + dice.Between(-.25f, .25f))
				_cobbles.push_back({at, dice.Between(-14, 14), mason.Lit(Times(Tint, dice.Between(.5f, .78f)), at, {0, 1, 0})});
		}
}

void PavingBody::ShowBuilt(StagePainter &stage, const Sprite &stone)
{
	for(const Cobble &cobble : _cobbles)
		if(const float x = stage.Camera.ToViewport(cobble.At).x; x > -.05f && x < 1.05f)
			stage.AddDecal(stone, cobble.At, {CobbleSize, CobbleSize}, cobble.Color, false, cobble.Turn);
}

void PlantBody::Show(StagePainter &stage)
{
	const Pose pose = Owner().WorldPose();
	Dice dice(pose.position);
	for(int i = 0; i < Count; ++i) {
		// Each plant has its own slot along x, so they do not crowd: of four, the first stands
		// between -.5 and -.25 of the spread. A single one stays in the middle.
		const float along = Count > 1 ? (float(i) + dice.Between(0, 1)) / float(Count) - .5f : 0;
		const Vec3 at = pose.Out({Spread.x * along, 0, Spread.y * dice.Between(-.5f, .5f)});
		const float growth = Count > 1 ? dice.Between(.75f, 1.2f) : 1;
		// All numbers for this plant are drawn before the test, so one that is out of view does
		// not shift the places of those after it. Smaller plants are also darker.
		if(const float x = stage.Camera.ToViewport(at).x; x > -.3f && x < 1.3f)
			stage.AddScenery(Icon, at, Tall * growth, Times(Tint, growth));
	}
}

void GarlandBody::Show(StagePainter &stage)
{
	constexpr Color colors[] = {{255, 206, 110}, {255, 128, 80}, {255, 232, 170}, {130, 210, 255}};
	const Pose pose = Owner().WorldPose();
	std::vector<Vec3> string;
	// Count lanterns need Count + 1 gaps, so the points include both ends, which carry none. The
	// sag is deepest in the middle, at about .11 of the length: .9 for a string of 8.
	for(int i = 0; i <= Count + 1; ++i) {
		const float share = float(i) / float(Count + 1);
		string.push_back(pose.Out(To * share - Vec3(0, To.Length() * .45f * share * (1 - share), 0)));
		if(i == 0 || i > Count)
			continue;
		const Color color = colors[size_t(i) % std::size(colors)];
		stage.AddGlowingBillboard({}, string.back() - Vec3(0, .1f, .05f), {.7f, .7f}, color);
		stage.AddGlowingBillboard(stage.Glow(), string.back() - Vec3(0, .1f, .06f), {.36f, .42f}, color);
	}
	stage.AddLine(std::move(string), .06f, Joint, Joint, {}, false);
}

} // namespace Tavro
