#include "Engine/Animation/Animator.h"
#include "Engine/Assets/Assets.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/Rendering/StageCamera.h"
#include "Engine/Templates/Template.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/GameLoop.h"
#include "Engine/UI/Label.h"

#include <benchmark/benchmark.h>

using namespace Tavro;

/// Ten units that act by their animators, with light and sparks, a bar over each head and numbers that fly.
static void FightFrame(benchmark::State &state)
{
	Object &stage = Object::Make("Stage"), &canvas = Object::Make("Canvas");
	canvas.Add<Canvas>();
	auto stand = [&](const char *name, Vec3 at) -> Object & {
		Object &object = Object::Make(name, &stage);
		object.SetLocalPosition(at);
		return object;
	};
	auto &camera = stand("Camera", {0, 7.4f, -14.5f}).Add<StageCamera>();
	camera.Owner().LookAt({0, 1.1f, 2.6f});
	Template::Define("Benchmark/Place", R"(<PlaceBody place="plain"/>)");
	Template::Make("Benchmark/Place", &stage);
	Template::Define("Benchmark/Sparks", R"(<ParticleBody style="heal" position="0 0 0"/>)");
	Template::Define("Benchmark/Bar", R"(<Image at="0 0" width="120" height="20" frame="bar" is="Slider" value="0.6" padding="3">
		<Image name="Fill" frame="bar.full" tint="blood"/> <Label at="top" margin="-70 0 0 0" width="200" height="60" style="hit" side="center"/> </Image>)");

	struct Fighter {
		FigureBody *body;
		Animator *animator;
		Object *bar;
		Label *number;
	};
	std::vector<Fighter> fighters;
	const char *const models[] = {"character.warrior.1", "character.rogue.2", "character.mage.4", "character.druid.1",
	                              "monster.werewolf",    "monster.imp.fire",  "monster.golem",    "monster.ghost",
	                              "monster.drake",       "monster.minotaur"};
	for(int i = 0; i < 10; ++i) {
		Object &unit = static_cast<Object &>(*Assets::Get().LoadNow(models[i])).Clone(&stage);
		unit.SetLocalPosition({i < 4 ? -1.f - .4f * float(i) : .4f * float(i - 3), 0, float(i * 7 % 10) - 1});
		unit.Get<FigureBody>()->Look.Facing = i < 4 ? 1 : -1;
		unit.Get<FigureBody>()->Look.Ring = {60, 170, 255, 150};
		unit.Get<FigureBody>()->Look.Outline = {255, 60, 40, uint8_t(i < 4 ? 0 : 255)};
		Template::Make("Benchmark/Sparks", &unit);
		Object &bar = *Template::Make("Benchmark/Bar", &canvas);
		fighters.push_back({unit.Get<FigureBody>().Get(), unit.Get<Animator>().Get(), &bar, bar.Below<Label>().Get()});
	}
	int frame = 0;
	const int actions[] = {1, 10, 21, 31, 11, 1, 2, 101};
	Painter &painter = Drawing::Get().Painter;
	for(auto _ : state) {
		for(int i = 0; i < 10; ++i) {
			const Fighter &f = fighters[size_t(i)];
			if((frame + i * 4) % 40 == 0) {
				f.animator->SetInteger("ActionType", actions[(i + frame / 40) % 8]);
				f.animator->SetTrigger("action");
				f.number->SetText(std::to_string((frame * 977 + i * 131) % 9999));
				f.number->Owner().Offset = {};
				f.number->Owner().Alpha = 1;
				Tween::Offset(f.number->Owner(), {0, 90}, .6f).SetEase(Ease::OutQuad);
				Tween::Alpha(f.number->Owner(), 0, .6f).SetEase(Ease::InQuad);
			}
			f.bar->SetPosition(camera.View().ToScreen(f.body->Owner().Position() + Vec3(0, f.body->Look.Height * 1.06f, 0)));
		}
		++frame;
		GameLoop::Frame(1 / 60.f);
		painter.Begin();
		GameLoop::Draw();
		painter.End();
	}
	state.counters["calls"] = painter.LastEffort().Calls;
	state.counters["triangles"] = painter.LastEffort().Triangles;
	stage.DestroyNow();
	canvas.DestroyNow();
	World::Frame(0);
}
BENCHMARK(FightFrame)->Unit(benchmark::kMicrosecond);
