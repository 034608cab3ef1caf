#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/GameLoop.h"
#include "Engine/UI/Input.h"
#include "Engine/UI/Label.h"
#include "Engine/UI/RecyclingList.h"

#include <benchmark/benchmark.h>

using namespace Tavro;

/// A window full of rows: pictures, texts, bars and buttons.
static const char SCREEN[] = R"xml(<Object padding="120 40">
	<Image frame="window"/>
	<Object padding="110 40 40 40">
		<Row dock="top" height="84" gap="6">
			<Image frame="tab" is="Button"><Label text="Rewards" style="tab" side="center" fit="20"/></Image>
			<Image frame="tab.on" is="Button"><Label text="Daily" style="tab" side="center" fit="20"/></Image>
			<Image frame="tab" is="Button"><Label text="Weekly" style="tab" side="center" fit="20"/></Image>
		</Row>
		<RecyclingList name="List" is="Image" frame="well" padding="12" gap="10" fade="70">
			<Image frame="row" height="120" padding="12">
				<Image dock="left" width="96" frame="slot"><Image icon="medal" tint="gold" shade="ember" margin="8"/><Label at="bottom" text="20" style="count" side="center"/></Image>
				<Image dock="right" width="180" frame="button" margin="10" is="Button"><Label text="Receive" style="button" side="center" fit="20"/></Image>
				<Image dock="bottom" height="34" frame="bar" is="Slider" value="0.4" padding="4" margin="0 16">
					<Image name="Fill" frame="bar.full" tint="ember"/><Label at="cover" text="12 / 30" style="count" side="center"/>
				</Image>
				<Label name="Title" style="heading" fit="20" margin="0 16"/>
			</Image>
		</RecyclingList>
	</Object>
</Object>)xml";

static Ref<RecyclingList> Open(Object &canvas)
{
	// The theme first: templates name its colours.
	Drawing::Get();
	Template::Define("Benchmark/List", SCREEN);
	Ref<RecyclingList> list = Template::Make("Benchmark/List", &canvas)->Below<RecyclingList>();
	list->FillRow = [](int index, Object &row) {
		row.Child("Title")->Get<Label>()->SetText("Defeat " + std::to_string(index) + " monsters in the Canyon of Whispers");
	};
	list->Show(600);
	return list;
}

/// Our own work in a frame: touches, components, layout, and everything up to the calls to the graphics.
static void ListFrame(benchmark::State &state)
{
	Object &canvas = Object::Make("Canvas");
	canvas.Add<Canvas>();
	Ref<RecyclingList> list = Open(canvas);
	const bool scrolls = state.range(0);
	float y = 0;
	Painter &painter = Drawing::Get().Painter;
	for(auto _ : state) {
		if(scrolls)
			list->SetPushed({0, y = y > 60000 ? 0 : y + 40});
		GameLoop::Frame(1 / 60.f);
		painter.Begin();
		GameLoop::Draw();
		painter.End();
	}
	state.counters["objects"] = double(canvas.AllBelow<Object>().size());
	state.counters["calls"] = painter.LastEffort().Calls;
	state.counters["triangles"] = painter.LastEffort().Triangles;
	canvas.DestroyNow();
}
BENCHMARK(ListFrame)->ArgName("scrolls")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

static void OpenList(benchmark::State &state)
{
	for(auto _ : state) {
		Object &canvas = Object::Make("Canvas");
		canvas.Add<Canvas>();
		Open(canvas);
		GameLoop::Frame(1 / 60.f);
		canvas.DestroyNow();
	}
}
BENCHMARK(OpenList)->Unit(benchmark::kMicrosecond);
