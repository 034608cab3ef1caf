#include "Engine/Assets/Assets.h"
#include "Engine/Device/DesktopDevice.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/Time/Tween.h"
#include <cstdio>
using namespace Tavro;

// film OUT.png PLACE SECONDS KEY...
int main(int argc, char **argv)
{
	const int columns = 8, cell = 330;
	const std::string place = argv[2];
	const float seconds = std::stof(argv[3]);
	Device::Use<DesktopDevice>();
	Drawing::Use(Graphics::Open(1080, 1920, true));
	Object &camera = Object::Make("camera");
	camera.Add<StageCamera>().FieldOfView = 24;
	camera.SetPosition({0, 12.2f, -25});
	camera.SetLocalEuler({24.5f, 0, 0});
	Object &ground = Object::Make("place");
	ground.SetActive(false);
	ground.Add<PlaceBody>().Place = place;
	ground.SetPosition({0, 0, 0});
	ground.SetActive(true);
	const auto figure = [](const char *model, Vec3 at, bool left) {
		Object &one = Object::Make(model);
		auto &body = one.Add<FigureBody>();
		body.Look.Facing = left ? -1 : 1;
		body.Look.Ring = left ? Color{255, 90, 60, 160} : Color{60, 170, 255, 160};
		one.SetPosition(at);
		return &one;
	};
	figure("character.mage.1", {-1.3f, 0, -1}, false);
	figure("monster.adv.troll.earth.1", {1.3f, 0, -1}, true);
	Pixels all(columns * cell, (argc - 4) * cell);
	for(int row = 4; row < argc; ++row) {
		std::string key = argv[row];
		const bool onTarget = key[0] != '@', flies = key[0] == '>';
		if(!onTarget || flies)
			key.erase(0, 1);
		for(int i = 0; i < 3; ++i)
			GameLoop::Frame(1 / 60.f);
		Ref<Object> made;
		Assets::Get().Instantiate(key, nullptr, {&camera, [&](Ref<Object> one) { made = one; }});
		GameLoop::Frame(1 / 60.f);
		if(!made) {
			std::printf("no %s\n", key.c_str());
			continue;
		}
		made->SetActive(false);
		const float height = onTarget && !flies ? 2.6f : 1.8f;
		made->SetPosition(onTarget && !flies ? Vec3{1.3f, key.ends_with("_hit") || key.ends_with("strike") || key == "FX_slash" || key == "FX_pierce" || key.starts_with("FX_barrier") ? 1.2f : key == "FX_stun" || key == "FX_sleep" || key == "FX_silence" || key == "FX_exhausted" ? 2.6f : 0, -1.1f} : Vec3{-1.3f, flies ? .9f : 0, -1.1f});
		made->SetLocalScale(Vec3(1, 1, 1) * (flies ? 1 : height));
		made->SetActive(true);
		if(flies)
			Tween::Move(*made, {1.3f, 1.2f, -1.1f}, seconds);
		for(int column = 0; column < columns; ++column) {
			const int frames = std::max(1, int(seconds * 60 / columns));
			for(int i = 0; i < frames; ++i)
				GameLoop::Frame(1 / 60.f);
			Painter &painter = Drawing::Get().Painter;
			painter.Begin();
			GameLoop::Draw();
			const Pixels shot = painter.Capture();
			painter.End();
			const Vec3 middle = camera.Get<StageCamera>()->View().ToScreen({0, 1.5f, -1});
			const int left = int(middle.x) - cell, top = 1920 - int(middle.y) - cell;
			for(int y = 0; y < cell; ++y)
				for(int x = 0; x < cell; ++x) {
					const Color &a = shot.At(left + x * 2, top + y * 2), &b = shot.At(left + x * 2 + 1, top + y * 2 + 1);
					all.At(column * cell + x, (row - 4) * cell + y) = {uint8_t((a.r + b.r) / 2), uint8_t((a.g + b.g) / 2), uint8_t((a.b + b.b) / 2), 255};
				}
		}
		made->DestroyNow();
	}
	all.Save(argv[1]);
	return Template::mistakes || World::failures;
}
