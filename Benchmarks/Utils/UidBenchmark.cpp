#include "Utils/Uid.h"

#include <benchmark/benchmark.h>

namespace Tavro {

// While the tables load, every record looks up its texts by a key put together from its own.
static void LookUpKey(benchmark::State &state)
{
	const std::string key = "skill.warrior.shield_bash.4";
	for(auto _ : state)
		benchmark::DoNotOptimize(UidOf("lang.", key, ".name"));
}
BENCHMARK(LookUpKey);

} // namespace Tavro
