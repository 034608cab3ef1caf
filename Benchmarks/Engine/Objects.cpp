#include "Engine/Objects/World.h"
#include "Engine/Templates/Template.h"

#include <benchmark/benchmark.h>

using namespace Tavro;

/// Nineteen rows of sixteen objects: as much as a full screen holds.
static Object &OpenScreen()
{
	if(!Template::Exists("UI/Screen")) {
		std::string row =
		    R"(<Row height="90" gap="8" padding="4"> <Object width="80"> <Object margin="4"/> <Object at="bottom" width="40" height="20"/> </Object>
			<Column gap="4"> <Object height="30"/> <Row height="30"> <Object/> <Object width="20"/> <Object/> </Row> </Column>
			<Object width="180"> <Object at="center" width="90" height="40"/> <Object at="cover"/> <Object dock="top" height="9"/> <Object/> </Object> </Row>)";
		std::string text = R"(<Canvas padding="20"> <Object dock="top" height="100"/> <Column gap="6">)";
		for(int i = 0; i < 19; ++i)
			text += row;
		Template::Define("UI/Screen", text + "</Column> </Canvas>");
	}
	return *Template::Make("UI/Screen");
}

static void OpenScreens(benchmark::State &state)
{
	OpenScreen().DestroyNow();
	for(auto _ : state) {
		OpenScreen().DestroyNow();
		World::Frame(0);
	}
}
BENCHMARK(OpenScreens)->Unit(benchmark::kMicrosecond);

static void ArrangeScreen(benchmark::State &state)
{
	Object &screen = OpenScreen();
	state.counters["objects"] = double(screen.AllBelow<Object>(true).size());
	for(auto _ : state)
		Layout::Run();
	screen.DestroyNow();
}
BENCHMARK(ArrangeScreen)->Unit(benchmark::kMicrosecond);

static void IdleFrame(benchmark::State &state)
{
	Object &screen = OpenScreen();
	screen.SetActive(false);
	for(auto _ : state)
		World::Frame(1 / 60.f);
	screen.DestroyNow();
}
BENCHMARK(IdleFrame)->Unit(benchmark::kMicrosecond);

static void TenThousandObjects(benchmark::State &state)
{
	Object &row = Object::Make("row");
	row.Add("Row");
	for(auto _ : state) {
		Object &all = Object::Make("all");
		for(int i = 0; i < 10000; ++i)
			row.Clone(&all);
		all.DestroyNow();
		World::Frame(0);
	}
	row.DestroyNow();
}
BENCHMARK(TenThousandObjects)->Unit(benchmark::kMillisecond);
