#include "Engine/Assets/Assets.h"
#include "Engine/Device/DesktopDevice.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/Templates/Template.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/GameLoop.h"

#include <cstdio>

using namespace Tavro;

static constexpr int Moments = 8, Size = 330;
static constexpr Vec3 Left{-1.3f, 0, -1}, Right{1.3f, 0, -1};

static FigureBody &Stand(const char *model, Vec3 at, float facing, Color ring)
{
	Object &object = Object::Make(model);
	object.SetPosition(at);
	FigureBody &body = object.Add<FigureBody>();
	body.Look.Facing = facing;
	body.Look.Ring = ring;
	return body;
}

/// Places an effect as the timelines would: in the middle of the right figure, above its head or at its feet. Shots fly from the
/// left figure to the right one.
static void Place(Object &effect, const std::string &key, float height, float seconds)
{
	const std::string file(Assets::Get().Catalogue.Find(key).Word("file"));
	const auto is = [&](std::initializer_list<const char *> kinds) {
		return std::any_of(kinds.begin(), kinds.end(), [&](const char *kind) { return file == std::string("Effects/") + kind; });
	};
	const float up = is({"Hit", "Strike", "Barrier", "Shot"}) ? .5f : is({"Above"}) ? 1.05f : 0;
	const Vec3 there = Right + Vec3(0, height * up, -.1f);
	effect.SetPosition(is({"Shot"}) ? Left + Vec3(0, height * up, -.1f) : there);
	effect.SetLocalScale(Vec3(1, 1, 1) * (is({"Shot"}) ? 1 : height));
	if(is({"Shot"}))
		Tween::Move(effect, there, seconds);
}

/// Draws a frame and adds the area around the two figures to the strip, at half its size.
static void Shoot(Pixels &strip, int column, int row)
{
	Painter &painter = Drawing::Get().Painter;
	painter.Begin();
	GameLoop::Draw();
	const Pixels shot = painter.Capture();
	painter.End();
	const Vec3 middle = StageCamera::Main()->View().ToScreen({0, 1.5f, -1});
	const int left = int(middle.x) - Size, top = shot.Height - int(middle.y) - Size;
	Pixels part(Size * 2, Size * 2);
	for(int y = 0; y < part.Height; ++y)
		for(int x = 0; x < part.Width; ++x)
			part.At(x, y) = shot.At(std::clamp(left + x, 0, shot.Width - 1), std::clamp(top + y, 0, shot.Height - 1));
	strip.Blend(part.Half(), column * Size, row * Size);
}

/// Draws combat effects as strips of pictures, a row for each, to see how they develop:
///   tavro-film OUT.png PLACE SECONDS KEY...
///   tavro-film fire.png fortress 1.2 FX_fire_hit FX_fire_spell FX_fire_shot
int main(int argc, char **argv)
{
	if(argc < 5) {
		std::puts("tavro-film OUT.png PLACE SECONDS KEY...");
		return 2;
	}
	const float seconds = std::strtof(argv[3], nullptr);
	Device::Use<DesktopDevice>();
	Drawing::Use(Graphics::Open(1080, 1920, true));
	Object &camera = Object::Make("Camera");
	camera.Add<StageCamera>().FieldOfView = 26;
	camera.SetPosition({0, 11, -33});
	camera.SetLocalEuler({18, 0, 0});
	Object &place = Object::Make("Place");
	place.SetActive(false);
	place.SetPosition({});
	place.Add<PlaceBody>().Place = argv[2];
	place.SetActive(true);
	Stand("character.mage.1", Left, 1, {60, 170, 255, 160});
	const float height = Stand("monster.adv.troll.earth.1", Right, -1, {255, 90, 60, 160}).Look.Height;

	Pixels strip(Moments * Size, (argc - 4) * Size);
	for(int row = 0; row < argc - 4; ++row) {
		const std::string key = argv[row + 4];
		const auto original = std::dynamic_pointer_cast<Object>(Assets::Get().LoadNow(key));
		if(!original) {
			std::printf("there is no %s\n", key.c_str());
			continue;
		}
		original->SetActive(false);
		Object &effect = original->Clone(&place);
		Place(effect, key, height, seconds);
		effect.SetActive(true);
		for(int column = 0; column < Moments; ++column) {
			for(int frame = 0; frame < std::max(1, int(seconds * 60 / Moments)); ++frame)
				GameLoop::Frame(1 / 60.f);
			Shoot(strip, column, row);
		}
		effect.DestroyNow();
	}
	strip.Save(argv[1]);
	return Template::mistakes || World::failures;
}
