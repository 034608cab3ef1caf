#include "GameLogic/Brawl.h"

#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <malloc.h>
#include <mutex>

// Counts allocations, since a running fight should make none.
static thread_local size_t Allocations = 0;
void *operator new(size_t size)
{
	++Allocations;
	if(void *memory = std::malloc(size))
		return memory;
	throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void *memory) noexcept
{
	std::free(memory);
}
[[gnu::noinline]] void operator delete(void *memory, size_t) noexcept
{
	std::free(memory);
}

namespace Tavro {
namespace {

/// Runs many dungeons in turn like a server, which serializes each step with its snapshot and frees it. The budget is 50 us for a
/// step on one thread, and eight threads should run at least six times as many steps.
void Steps(benchmark::State &state)
{
	static std::unique_ptr<TestWorld> world;
	static std::once_flag once;
	std::call_once(once, [] {
		world = std::make_unique<TestWorld>();
		TavroCombatLog::Listener = nullptr;
		Brawl::AddRecords(*world, true);
	});
	TestHost host;
	std::vector<std::unique_ptr<Brawl>> dungeons;
	for(int i = 0; i < state.range(0) / state.threads(); ++i) {
		dungeons.push_back(std::make_unique<Brawl>(host, false));
		dungeons.back()->Begin(i + 1);
	}
	PacketWriter out;
	size_t bytes = 0, steps = 0;
	const auto round = [&] {
		for(const auto &dungeon : dungeons) {
			out.Clear();
			dungeon->Step()->Serialize(out);
			bytes += out.Content().size();
			++steps;
		}
	};
	for(int i = 0; i < 100; ++i)
		round();
	const size_t used = mallinfo2().uordblks;
	bytes = steps = Allocations = 0;
	for(auto _ : state)
		round();
	state.SetItemsProcessed(int64_t(steps));
	state.counters["allocations/step"] = benchmark::Counter(double(Allocations) / double(steps), benchmark::Counter::kAvgThreads);
	state.counters["bytes/step"] = benchmark::Counter(double(bytes) / double(steps), benchmark::Counter::kAvgThreads);
	if(state.threads() == 1)
		state.counters["growth/dungeon"] = (double(mallinfo2().uordblks) - double(used)) / double(dungeons.size());
}
BENCHMARK(Steps)->Arg(1000)->Iterations(900)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Steps)->Arg(1000)->Iterations(900)->Threads(8)->Unit(benchmark::kMillisecond)->UseRealTime();

/// Reads a step as the client does with those that the server sends. The budget is 20 us.
void ReadFrame(benchmark::State &state)
{
	TestWorld world;
	Brawl::AddRecords(world, true);
	TestHost host;
	Brawl brawl(host, false);
	brawl.Begin(1);
	std::vector<std::vector<uint8_t>> frames;
	for(int i = 0; i < 100; ++i) {
		PacketWriter out;
		brawl.Step()->Serialize(out);
		frames.emplace_back(out.Content().begin(), out.Content().end());
	}
	size_t next = 0;
	for(auto _ : state) {
		PacketReader in(frames[next++ % frames.size()]);
		DungeonLogNode step;
		step.DeSerialize(in);
		step.SetRoot();
		benchmark::DoNotOptimize(step.CombatLogNode);
	}
}
BENCHMARK(ReadFrame)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tavro
