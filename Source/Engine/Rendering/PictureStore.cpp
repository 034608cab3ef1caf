/*
 * Composes sprites from baked icons and keeps them for reuse. `Make` turns a look into a frame, a
 * scene, a body, a tinted icon or a tile, with `Icon` and `Body` serving the plain cases. What
 * they store is a `Picture` with a recipe that runs later, perhaps on another thread. Recipes that
 * read icons capture `this`, so the store must live as long as they may run. They lead to the
 * const methods `Read`, `Compose` and `Scene`, which leave the maps `_pictures` and `_made` alone.
 */
#include "Engine/Rendering/PictureStore.h"

#include "Engine/Rendering/FrameStyle.h"
#include "Utils/Utf8.h"

#include <algorithm>
#include <random>

namespace Tavro {

namespace {

/// The sizes of composed pictures, in pixels.
const int TileSize = 144;
const int SceneWidth = 540, SceneHeight = 960;
// Recipes shift their size right by the level, so a tile is made at 144, 72 and 36 pixels.
const int Levels = 3;

/// The colours of an icon's gradient under light from above: paler at the top, darker and more saturated at the bottom.
Color Lit(Color c)
{
	return c.Mix({255, 250, 235, c.a}, .3f);
}
Color Deep(Color c)
{
	// Squaring darkens middle values more than bright ones, which raises the saturation: 255
	// becomes 212, but 128 becomes 59. The result stays within a byte.
	auto channel = [](int value) { return uint8_t(value * value * 4 / 5 / 255 + 8); };
	return {channel(c.r), channel(c.g), channel(c.b), c.a};
}

// The member `PictureStore::Read` hides this function inside the class, hence the calls as
// `Tavro::Read`.
Color Read(const std::string &text, Color otherwise)
{
	return ReadColor(text).value_or(otherwise);
}

/// The background of an icon: a round or rounded plate with a light in its middle.
Pixels Plate(int size, Color ground, bool isRound)
{
	Pixels plate(size, size);
	// At 144 pixels, `half` is 72, the corner radius 71 for a disc or 15.84 otherwise, and the rim
	// 3.6. The lower limit keeps a rim on small plates.
	const float half = float(size) / 2, corner = isRound ? half - 1 : half * .22f, rim = std::max(1.5f, half * .05f);
	const Color bright = ground.Mix({255, 255, 255}, .22f), dark = ground.Mix({8, 6, 14}, .72f);
	for(int y = 0; y < size; ++y) {
		// A thin edge, lit from above.
		const Color edge = Lit(ground).Mix(Deep(ground), float(y) / float(size));
		const float py = std::abs(float(y) + .5f - half), dy = std::max(py - half + 1 + corner, 0.f),
		            light = float(y) / float(size) - .38f;
		for(int x = 0; x < size; ++x) {
			const float px = std::abs(float(x) + .5f - half), dx = std::max(px - half + 1 + corner, 0.f);
			// The distance to the plate's edge, positive inside. The root handles the rounded
			// corners; the last term adds the depth of pixels nearer the middle. The edge lies one
			// pixel within the image, which leaves room for smoothing.
			const float inside = corner - std::sqrt(dx * dx + dy * dy) + std::max(0.f, half - 1 - corner - std::max(px, py));
			// The light sits in the middle, 38% from the top. Squared distances make it fall off
			// slowly at first and need no root.
			const float off = float(x) / float(size) - .5f, far = (off * off + light * light) * 3.6f;
			Color c = bright.Mix(dark, Clamp(far));
			if(inside < rim + .5f)
				c = c.Mix(edge, Clamp(rim - inside + .5f) * .8f);
			c.a = uint8_t(255 * Clamp(inside + .5f));
			plate.At(x, y) = c;
		}
	}
	return plate;
}

/// Spreads a figure's shape beyond its dark edge.
Pixels Surrounding(const Pixels &figure)
{
	// The layers of a figure lie below one another, so the first `size` × `size` values are its
	// `Figure` layer, and the others are not read.
	const int size = figure.Width;
	std::vector<uint8_t> shape(size_t(size) * size);
	for(size_t i = 0; i < shape.size(); ++i)
		shape[i] = figure.Data[i].a;
	shape = Spread(shape, size, size, float(size) / 45);
	// These pixels start white and transparent. Setting only their alpha keeps the shape white, to
	// take its colour from a tint.
	Pixels pixels(size, size);
	for(size_t i = 0; i < shape.size(); ++i)
		pixels.Data[i].a = shape[i];
	return pixels;
}

struct FrameLook {
	std::string_view Shape;
	float Corner, Width, Shadow, Gloss;
};
// `Make` looks up a shape here first; one that is not in the table goes on to the other branches.
const FrameLook Frames[] = {{"frame", 16, 4, 5, 0}, {"bar", 8, 0, 0, .25f}, {"button", 18, 4, 8, .16f}};

} // namespace

Sprite PictureStore::Icon(const std::string &icon, Look look)
{
	const bool asFigure = look != Raised;
	if(look == Outline) {
		std::shared_ptr<Picture> &outline = _pictures[icon + "|"];
		if(!outline) {
			// Soft enough for half the size.
			constexpr int size = Relief::FigureSize / 2;
			outline = std::make_shared<Picture>(size, size, [this, icon](int) { return Surrounding(Read(icon, true, size)); });
			outline->IsSlow = true;
		}
		return {.Picture = outline};
	}
	// The suffix keeps the variants of an icon apart: none for raised, `*` for the layered figure,
	// `|` for the outline, and `*` with a number for a tinted body.
	std::shared_ptr<Picture> &picture = _pictures[icon + (asFigure ? "*" : "")];
	if(!picture) {
		const int size = asFigure ? Relief::FigureSize : Relief::IconSize;
		auto make = [this, icon, asFigure, size](int level) { return Read(icon, asFigure, size >> level); };
		picture = std::make_shared<Picture>(size, size, make, asFigure ? 3 : 1, Levels);
		picture->IsSlow = true;
	}
	// `Figure`, `Rim` and `Distant` share one picture, and their enum values 0 to 2 are used as
	// layer numbers. Reordering `Look` would therefore show the wrong layer.
	return {.Picture = picture, .Layer = asFigure ? int(look) : 0};
}

Sprite PictureStore::Body(const std::string &icon, Color tint)
{
	// The tint becomes part of the pixels, so each colour needs its own picture. Alpha is not in
	// the key: tints that differ only there share the picture made first.
	std::shared_ptr<Picture> &picture = _pictures[icon + '*' + std::to_string(tint.r << 16 | tint.g << 8 | tint.b)];
	if(!picture) {
		constexpr int size = Relief::FigureSize;
		auto make = [this, icon, tint](int level) { return Read(icon, true, size >> level, tint); };
		picture = std::make_shared<Picture>(size, size, make, 3, Levels);
		picture->IsSlow = picture->IsColored = true;
	}
	return {.Picture = picture, .Layer = Figure};
}

Pixels PictureStore::Read(const std::string &icon, bool asFigure, int size, Color tint) const
{
	static const char *const gem = "<path fill=\"currentColor\" d=\"M256 40L440 256L256 472L72 256z\"/>";
	Pixels pixels = (HasIcon(icon) ? _icons.Read(icon, asFigure) : Relief::Make(gem, asFigure)).ToPixels(tint);
	// Halves only while the result stays at least as large as asked: 512 pixels for a size of 100
	// become 128. A smaller source is not enlarged, so callers must not count on the exact size.
	// The size must be above 0, or the loop would not end.
	while(pixels.Width / 2 >= size)
		pixels = pixels.Half();
	return pixels;
}

Sprite PictureStore::Make(const SpriteLook &look, const std::string &name)
{
	// The name counts only for a fallback, which shows it as text. Otherwise, names with equal
	// looks share one sprite.
	const std::string key = look.Icon + "|" + look.Tint + "|" + look.Ground + "|" + look.Shape + "|" + look.Mark +
	                        (look.IsFallback ? "|" + name : "");
	const auto found = _made.find(key);
	if(found != _made.end())
		return found->second;
	const Color tint = Tavro::Read(look.Tint, {255, 255, 255}), ground = Tavro::Read(look.Ground, {58, 50, 78});
	Sprite sprite;
	const auto frame =
	    std::find_if(std::begin(Frames), std::end(Frames), [&](const FrameLook &one) { return one.Shape == look.Shape; });
	if(frame != std::end(Frames) && !look.IsFallback) {
		FrameStyle style;
		style.Corner = frame->Corner;
		style.Width = frame->Width;
		style.Shadow = frame->Shadow;
		style.Gloss = frame->Gloss;
		style.Top = ground;
		style.Bottom = Deep(ground);
		style.Light = Lit(tint);
		style.Dark = Deep(tint);
		const auto [width, height] = style.Size(1);
		// The style is captured by value, because the recipe runs after this local variable is
		// gone.
		sprite.Picture = std::make_shared<Picture>(width, height, [style](int) { return style.Make(1); });
		sprite.Border = style.Border();
		sprite.Overhang = style.Overhang();
	}
	else if(look.Shape == "scene")
		sprite.Picture = std::make_shared<Picture>(SceneWidth, SceneHeight,
		                                           [this, look](int) { return Scene(look, SceneWidth, SceneHeight); });
	else if(look.Shape == "figure" && !look.IsFallback)
		return _made[key] = Body(look.Icon, tint);
	else if(look.Shape.empty() && look.Mark.empty() && !look.IsFallback) {
		// The picture stays white and shared, and the tint goes into this sprite's gradient.
		// Returning early matters, as the flags set below would otherwise change the picture for
		// all users of `Icon`.
		sprite = Icon(look.Icon);
		sprite.Top = Lit(tint);
		sprite.Bottom = Deep(tint);
		return _made[key] = sprite;
	}
	else
		sprite.Picture = std::make_shared<Picture>(
		    TileSize, TileSize, [this, look, name](int level) { return Compose(look, name, TileSize >> level); }, 1, Levels);
	sprite.Picture->IsColored = true;
	// Only the main thread may measure text, so it makes the pictures that contain some.
	sprite.Picture->IsSlow = !sprite.Border && look.Mark.empty() && !look.IsFallback;
	return _made[key] = sprite;
}

Pixels PictureStore::Compose(const SpriteLook &look, const std::string &name, int size) const
{
	const Color tint = Tavro::Read(look.Tint, {255, 236, 200}), ground = Tavro::Read(look.Ground, {58, 50, 78});
	// A fallback gets a plate even without a shape, as the ground for its text.
	Pixels tile = look.Shape.empty() && !look.IsFallback ? Pixels(size, size) : Plate(size, ground, look.Shape == "disc");
	if(look.IsFallback) {
		// Show the name, in several lines if need be, so that a developer sees which picture is missing.
		const int letters = std::max(8, size / 7);
		std::string_view rest = name;
		for(int line = 0; !rest.empty() && line < 5; ++line) {
			// `next` runs ahead by up to nine characters, and the difference in length gives the
			// bytes of this line. A name of 20 letters fills lines of 9, 9 and 2; what goes beyond
			// five lines is dropped.
			std::string_view next = rest;
			for(int i = 0; i < 9 && !next.empty(); ++i)
				NextCharacter(next);
			const Pixels words = _letters.Write(rest.substr(0, rest.size() - next.size()), letters, 1, {255, 244, 220});
			// At 144 pixels, letters are 20 high and the lines start at 12, 37, 62, 87 and 112.
			tile.Blend(words, (size - words.Width) / 2, size / 12 + line * letters * 5 / 4);
			rest = next;
		}
		return tile;
	}
	if(!look.Icon.empty()) {
		// A portrait is larger, and its head is in the light of the plate.
		const bool isPortrait = look.Shape == "portrait";
		const float share = look.Shape.empty() ? 1 : isPortrait ? 1.02f : look.Shape == "disc" ? .72f : .84f;
		const int wide = int(float(size) * share);
		const bool hasColors = look.Icon.starts_with("face-");
		Pixels icon = Read(look.Icon, hasColors, std::max(size, 24), hasColors ? tint : Color());
		if(hasColors) {
			// A face is read as a figure with stacked layers. Cutting it to its first square keeps
			// the `Figure` layer alone.
			icon.Height = icon.Width;
			icon.Data.resize(size_t(icon.Width) * icon.Width);
		}
		icon = icon.Stretched(wide, wide);
		// A portrait on a tile of 144 is 146 wide, so x is -1 and y is 10. `Blend` clips what lies
		// outside.
		const int x = (size - wide) / 2, y = isPortrait ? size / 14 : x;
		const Color shadow{0, 0, 0, 110};
		// The same shape in translucent black, 3 pixels lower at 144, is the shadow. It must come
		// before the icon, which covers it.
		tile.Blend(icon, x, y + std::max(1, size / 48), shadow, shadow);
		if(hasColors)
			tile.Blend(icon, x, y);
		else
			tile.Blend(icon, x, y, Lit(tint), Deep(tint));
		// Cut off what reaches beyond the plate.
		if(isPortrait) {
			// Blending the icon has raised the tile's own alpha, so a fresh plate supplies the
			// limit.
			const Pixels plate = Plate(size, ground, false);
			for(size_t i = 0; i < tile.Data.size(); ++i)
				tile.Data[i].a = std::min(tile.Data[i].a, plate.Data[i].a);
		}
	}
	if(!look.Mark.empty()) {
		const Pixels mark = _letters.Write(look.Mark, size / 3, std::max(1, size / 40), {255, 244, 220});
		tile.Blend(mark, size - mark.Width - size / 24, size - mark.Height + size / 24);
	}
	return tile;
}

/// Paints a night landscape: sky, moon, ridges in the fog, and the icon as a silhouette.
Pixels PictureStore::Scene(const SpriteLook &look, int width, int height) const
{
	const Color mist = Tavro::Read(look.Ground, {104, 66, 92}), moon = Tavro::Read(look.Tint, {255, 226, 190});
	const Color deep = mist.Mix({6, 5, 14}, .86f);
	Pixels scene(width, height);
	// The seed depends on the look alone, so within a run the landscape comes out the same when
	// its pixels are made again. Adding a call of `chance` shifts everything drawn after it.
	std::minstd_rand random(unsigned(std::hash<std::string>()(look.Icon + look.Ground)));
	auto chance = [&random] { return std::uniform_real_distribution<float>(0, 1)(random); };
	const float horizon = .58f, moonX = .25f + .5f * chance(), moonY = .2f + .1f * chance();
	for(int y = 0; y < height; ++y)
		for(int x = 0; x < width; ++x) {
			const float v = float(y) / float(height), u = float(x) / float(width);
			// Measured in widths of the picture for both axes, or the moon would be an ellipse.
			const float away = std::hypot(u - moonX, (v - moonY) * float(height) / float(width));
			// A wide glow plus a disc with a radius of .062 widths, about 33 pixels at 540, whose
			// edge softens over two pixels.
			const float light = .55f * std::exp(-away * away * 14) + Clamp((.062f - away) * float(width) / 2);
			const Color sky = deep.Mix(mist, Clamp(v / horizon * v / horizon));
			scene.At(x, y) = sky.Mix(moon, Clamp(light));
			scene.At(x, y).a = 255;
		}
	for(int star = 0; star < 70; ++star) {
		// The product of two draws crowds the stars towards the top, and none lies below the
		// middle.
		const int x = int(chance() * float(width - 1)), y = int(chance() * chance() * float(height) * .5f);
		scene.At(x, y) = scene.At(x, y).Mix({255, 250, 240}, .25f + .6f * chance());
	}
	for(int ridge = 0; ridge < 4; ++ridge) {
		// Ridges go from back to front, at .51, .64, .77 and .90 of the height, each painted over
		// the earlier ones down to the bottom.
		const float near = float(ridge) / 3, top = horizon - .07f + .13f * float(ridge);
		const Color color = mist.Mix({8, 6, 16}, .38f + .5f * near);
		// The silhouette stands behind the second ridge, so it is drawn just before it. Its foot
		// lies .05 below the ridge's mean line, while the waves reach down by .037 at most, so the
		// ridge always hides the foot.
		if(ridge == 1 && !look.Icon.empty()) {
			const int wide = int(float(width) * .78f);
			Pixels shape = Read(look.Icon, true, TileSize * 2);
			const size_t layer = size_t(shape.Width) * shape.Width;
			// Drops the first two layers, which leaves the soft shape of `Distant`.
			shape.Data.erase(shape.Data.begin(), shape.Data.begin() + std::ptrdiff_t(2 * layer));
			shape.Height = shape.Width;
			scene.Blend(shape.Stretched(wide, wide), (width - wide) / 2, int(float(height) * (top + .05f)) - wide,
			            color.Mix({0, 0, 0}, .35f), color.Mix(mist, .3f));
		}
		const float a = 6 * chance(), b = 6 * chance();
		for(int x = 0; x < width; ++x) {
			const float u = float(x) / float(width) * 6;
			const int from = int(float(height) * (top + .022f * std::sin(u * 1.1f + a) + .012f * std::sin(u * 2.7f + b) +
			                                      .003f * std::sin(u * 13 + a)));
			// Fog is thickest at the crest and gone a tenth of the height below it. The factor `1
			// - near` leaves none on the front ridge.
			for(int y = std::max(0, from); y < height; ++y)
				scene.At(x, y) = color.Mix(mist, Clamp(.5f - float(y - from) / float(height) * 5) * (1 - near));
		}
	}
	return scene;
}

} // namespace Tavro
