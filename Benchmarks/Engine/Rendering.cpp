#include "Benchmarks/ThreadTime.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Rendering/StagePainter.h"

#include <benchmark/benchmark.h>

using namespace Tavro;

namespace {

Drawing &Screen()
{
	static Drawing &drawing = Drawing::Use(Graphics::Open(1080, 1920, true));
	return drawing;
}

/// Draws frames until the time is up. "ours" is the time for making the draw calls, "driver" the time that this thread spends in
/// the driver: without a graphics card, most of the rasterising. The benchmark's own time is that of whole frames.
template <class F> void Frames(benchmark::State &state, F draw)
{
	Painter &painter = Screen().Painter;
	double ours = 0, driver = 0;
	// Warm up: pictures are made when they are first drawn.
	for(int i = 0; i < 3; ++i) {
		painter.Begin();
		draw();
		painter.End();
	}
	painter.Device().Finish();
	for(auto _ : state) {
		const double start = ThreadTime();
		painter.Begin();
		draw();
		const double drawn = ThreadTime();
		painter.End();
		ours += drawn - start;
		driver += ThreadTime() - drawn;
		painter.Device().Finish();
	}
	state.counters["ours_ms"] = ours / double(state.iterations());
	state.counters["driver_ms"] = driver / double(state.iterations());
	state.counters["calls"] = painter.LastEffort().Calls;
	state.counters["triangles"] = painter.LastEffort().Triangles;
}

/// A window with a list, as most screens are: 80 frames and pictures, 60 labels.
void FullScreen(benchmark::State &state)
{
	Drawing &d = Screen();
	Theme &theme = d.Theme;
	struct Written {
		TextLayout Layout;
		const TextStyle *Style;
		Vec2 At;
	};
	std::vector<Written> texts;
	auto write = [&](const char *text, const char *style, Rect area) {
		texts.push_back({d.Letters.LayOut(text, theme.Text(style), {.Size = area.Size(), .Down = Align::Center, .Smallest = 18}),
		                 &theme.Text(style),
		                 {area.x, area.Top()}});
	};
	for(int row = 0; row < 10; ++row) {
		const float y = 1500 - 150 * float(row);
		write("Defeat 30 monsters in the <color=#ff7a3c>Canyon of Whispers</color>", "heading", {250, y + 60, 500, 80});
		write("1,431 / 5,000", "count", {400, y + 12, 300, 36});
		write("Receive", "button", {800, y + 40, 170, 60});
		write("25", "count", {130, y, 90, 40});
	}
	Frames(state, [&] {
		Painter &painter = d.Painter;
		painter.Fill(painter.Screen(), theme.Color("ink"));
		painter.Draw(theme.Frame("window"), {40, 60, 1000, 1700});
		for(int row = 0; row < 10; ++row) {
			const float y = 1500 - 150 * float(row);
			painter.Draw(theme.Frame("row"), {80, y, 920, 140});
			painter.Draw(theme.Frame("slot.3"), {100, y + 10, 120, 120});
			painter.Draw(d.Pictures.Icon("medal"), {110, y + 30, 100, 90}, theme.Color("gold"));
			painter.Draw(theme.Frame("bar"), {250, y + 12, 500, 36});
			painter.DrawFilled(theme.Frame("bar.full"), {254, y + 16, 492, 28}, Painter::Filling::Right, .1f * float(row),
			                   theme.Color("ember"));
			painter.Draw(theme.Frame("button.go"), {780, y + 30, 190, 80});
		}
		for(const Written &text : texts)
			d.Letters.Draw(text.Layout, *text.Style, text.At);
	});
}

/// Ten figures on a place, with light, sparks, bars and numbers.
void Fight(benchmark::State &state)
{
	Drawing &d = Screen();
	StagePainter stage(d.Painter, d.Theme, d.Pictures);
	stage.Place = &d.Theme.Place("plain");
	Particles sparks(d.Theme.Particles("sparks")), air(d.Theme.Particles("motes"));
	const char *const icons[] = {"hero-warrior", "hero-rogue",   "hero-mage",    "hero-druid",    "figure-wolf",
	                             "figure-imp",   "figure-golem", "figure-ghost", "figure-dragon", "figure-minotaur"};
	const TextStyle &hit = d.Theme.Text("hit");
	float time = 0;
	Frames(state, [&] {
		time += 1 / 60.f;
		std::vector<Vec3> heads;
		for(int i = 0; i < 10; ++i) {
			Figure figure;
			figure.Body = d.Pictures.Body(icons[i], {200, 120, 80});
			figure.Surrounding = d.Pictures.Icon(icons[i], PictureStore::Outline);
			figure.Outline = {255, 60, 40, uint8_t(i < 4 ? 0 : 255)};
			figure.At = {i < 4 ? -1.f - .4f * float(i) : .4f * float(i - 3), 0, float(i * 7 % 10) - 1};
			figure.Facing = i < 4 ? 1 : -1;
			figure.Posture.Bend = .1f * std::sin(time * 5 + float(i));
			figure.Ring = {60, 170, 255, 150};
			stage.Add(figure);
			heads.push_back(stage.Head(figure));
		}
		sparks.Update(1 / 60.f);
		air.Update(1 / 60.f);
		if(sparks.IsOver())
			sparks.Restart();
		stage.Add(sparks);
		stage.Add(air);
		stage.AddGlowingBillboard(d.Pictures.Icon("quick-slash", PictureStore::Distant), {.9f, 1.2f, 1}, {2, 2}, {255, 120, 50});
		stage.Draw();
		for(const Vec3 &head : heads) {
			d.Painter.Draw(d.Theme.Frame("bar"), {head.x - 50, head.y, 100, 18});
			d.Painter.DrawFilled(d.Theme.Frame("bar.full"), {head.x - 47, head.y + 3, 94, 12}, Painter::Filling::Right, .6f,
			                     {240, 66, 44});
			d.Letters.Draw(d.Letters.LayOut(std::to_string(int(time * 977) % 9999), hit, {}), hit, {head.x - 40, head.y + 90});
		}
	});
}

/// A label that nobody has seen yet, from its text to the screen.
void NewLabel(benchmark::State &state)
{
	Drawing &d = Screen();
	const TextStyle &style = d.Theme.Text("button");
	int number = 0;
	d.Painter.Begin();
	for(auto _ : state) {
		++number;
		d.Letters.Draw(
		    d.Letters.LayOut("Word" + std::string(1, char('a' + number % 26)) + std::to_string(number) + "x", style, {}), style,
		    {100, 100});
	}
	d.Painter.End();
}

BENCHMARK(FullScreen)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Fight)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(NewLabel)->Unit(benchmark::kMicrosecond);

} // namespace
