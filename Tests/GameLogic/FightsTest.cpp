/*
 * Plays whole seeded fights and checks that a seed leads to the same log whatever ran before and
 * in whichever thread. FightOut runs one Brawl step by step and feeds each logged step to a
 * LogHash, whose value stands for the whole course of the fight. The test first plays ten fights
 * in order, then repeats them on four threads and compares the hashes.
 */
#include "GameLogic/Brawl.h"
#include "GameLogic/Ring.h"

#include <gmock/gmock.h>

#include <iostream>
#include <map>
#include <thread>

namespace Tavro {
namespace {

/// A hash of serialized steps. Object ids differ from run to run, so they are replaced by the order in which they appear.
class LogHash {
public:
	void Add(const DungeonLogNode &step)
	{
		PacketWriter out;
		step.Serialize(out);
		const std::span<const uint8_t> bytes = out.Content();
		// The length is given because the text contains zero bytes, at which a plain literal would
		// end.
		constexpr std::string_view start("O\0r\0v\0a\0n\0e\0.", 13);
		for(size_t i = 0; i < bytes.size(); ++i) {
			// An id: its length in bytes, then letters of two bytes each.
			if(i + 1 < bytes.size() && bytes.size() - i > start.size() &&
			   !std::memcmp(&bytes[i + 1], start.data(), start.size())) {
				std::string text;
				for(size_t at = i + 1; at <= i + bytes[i]; at += 2)
					text += char(bytes[at]);
				i += bytes[i];
				// A new id gets the number of ids seen so far, and a known one keeps its first
				// number.
				const auto number = uint64_t(_numbers.emplace(text, _numbers.size()).first->second);
				for(char letter : text.substr(0, text.find('-')))
					Mix(uint8_t(letter));
				Mix(number);
			}
			else
				Mix(bytes[i]);
		}
	}
	uint64_t Value = 0xcbf29ce484222325;

private:
	void Mix(uint64_t value) { Value = (Value ^ value) * 0x100000001b3; }
	std::map<std::string, size_t> _numbers;
};

struct Outcome {
	uint64_t Hash = 0;
	int Steps = 0;
	bool IsWin = false;
};
Outcome FightOut(int seed, bool isLocal = false)
{
	TestHost host;
	Brawl brawl(host, isLocal);
	brawl.Begin(seed);
	LogHash hash;
	Outcome outcome;
	// The limit ends a fight that would go on forever. The test demands fewer than 2000 steps, so
	// reaching it counts as a failure.
	while(brawl.State() == DungeonState::InCombat && outcome.Steps < 2000) {
		hash.Add(*brawl.Step());
		++outcome.Steps;
	}
	outcome.Hash = hash.Value;
	outcome.IsWin = brawl.IsWin;
	return outcome;
}

TEST(Fights, GoTheSameWayWhateverRanBefore)
{
	TestWorld world;
	Brawl::AddRecords(world, false);
	std::map<int, Outcome> first;
	int wins = 0;
	for(int seed = 1; seed <= 10; ++seed) {
		first[seed] = FightOut(seed);
		wins += first[seed].IsWin;
		EXPECT_GT(first[seed].Steps, 50);
		EXPECT_LT(first[seed].Steps, 2000);
		// ./test --compilers compares these lines.
		std::cout << TavroString::Format("fight {0}: {1} steps, {2}, {3:x}\n", seed, first[seed].Steps,
		                                 first[seed].IsWin ? "won" : "lost", first[seed].Hash);
	}
	EXPECT_NE(first[1].Hash, first[2].Hash);
	EXPECT_GT(wins, 0);
	// The listener isn't thread-safe.
	TavroCombatLog::Listener = nullptr;
	std::vector<std::thread> threads;
	for(int thread = 0; thread < 4; ++thread)
		threads.emplace_back([&, thread] {
			// Counting down gives the fights other predecessors than in the first round. Odd
			// threads also set isLocal, which must not change the log.
			for(int seed = 10; seed >= 1; --seed)
				EXPECT_EQ(FightOut(seed, thread % 2).Hash, first[seed].Hash) << seed;
		});
	for(std::thread &thread : threads)
		thread.join();
}

} // namespace
} // namespace Tavro
