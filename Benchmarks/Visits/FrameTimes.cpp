#include "Players/Visits/Visit.h"

#include "Benchmarks/ThreadTime.h"
#include "Engine/Device/DesktopDevice.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/UI/GameLoop.h"

#include <benchmark/benchmark.h>

using namespace Tavro;

namespace {

/// A veteran whose every frame is drawn, and timed once a scene of the game is shown.
class TimedVeteran : public Veteran {
public:
	TimedVeteran() : Veteran(PackedWorld()) { Device::Get().Display = DefaultWindow; }

	void Frame() override
	{
		Painter &painter = Drawing::Get().Painter;
		// Subtract the time of the stand-in server, which answers inside the frame.
		double answering = 0;
		Net.Serve(Server.Address() + "/api", [&](const WebRequest &request) {
			const double asked = ThreadTime();
			WebAnswer answer = Answer(request);
			answering += ThreadTime() - asked;
			return answer;
		});
		const bool wasShown = IsSceneShown();
		const double start = ThreadTime();
		GameLoop::Frame(FrameTime);
		painter.Begin();
		GameLoop::Draw();
		if(wasShown && IsSceneShown())
			Times.push_back(ThreadTime() - start - answering);
		painter.End();
		painter.Device().Finish();
		Server.Update();
	}

	/// In milliseconds: the update and the draw calls, without the driver's rasterising.
	std::vector<double> Times;

private:
	static bool IsSceneShown()
	{
		const TavroSceneManager &scenes = TavroSceneManager::Instance();
		return scenes.CurrentSceneType >= SceneType::Lobby && !scenes.IsProgressViewerEnabled();
	}
};

/// Each visit starts with empty caches, so that the cost of drawing something for the first time is included.
void FrameTimes(benchmark::State &state, void (*visit)(Veteran &))
{
	for(auto _ : state) {
		Drawing::Use(Graphics::Open(Veteran::DefaultWindow.Width, Veteran::DefaultWindow.Height, true))
		    .Painter.MakeSlowPicturesAside(true);
		TimedVeteran player;
		visit(player);
		if(player.Times.empty()) {
			state.SkipWithError("It ends before a scene of the game is shown");
			continue;
		}
		std::ranges::sort(player.Times);
		const auto below = [&](double share) { return player.Times[size_t(share * double(player.Times.size() - 1))]; };
		state.counters["median_ms"] = below(.5);
		state.counters["p99_ms"] = below(.99);
		state.counters["worst_ms"] = below(1);
		state.counters["memory_MB"] = double(DesktopDevice::ResidentMemory() >> 20);
	}
}

} // namespace

int main(int count, char **arguments)
{
	for(const auto &[name, visit] : Visits())
		benchmark::RegisterBenchmark(name.c_str(), FrameTimes, visit)->Iterations(1)->Unit(benchmark::kSecond);
	benchmark::Initialize(&count, arguments);
	benchmark::RunSpecifiedBenchmarks();
}
