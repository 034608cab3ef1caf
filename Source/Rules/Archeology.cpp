/*
 * Answers questions about explorations and the lab from the player's records, the game data and
 * the clock, and changes none of them. Grades and levels are looked up by a uid made from a key
 * prefix and a number. Each lookup may fail, and the methods then return a fallback instead of
 * stopping.
 */
#include "Rules/Archeology.h"

#include "Utils/Find.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;

ExplorationState GetState(const DBExploration &exploration)
{
	// A lower-case copy, so that the server's spelling of the state may vary in case.
	std::string word = exploration.Process();
	std::transform(word.begin(), word.end(), word.begin(), ToLower);
	return word == "none"      ? ExplorationState::Ready
	       : word == "process" ? ExplorationState::UnderWay
	       : word == "finish"  ? ExplorationState::ToCollect
	       : word == "done"    ? ExplorationState::Done
	                           : ExplorationState::Unknown;
}

bool SortExploration(const DBExploration &a, const DBExploration &b)
{
	// Comparing lengths first puts "9" before "10", which plain text order would not.
	return std::pair(a.Dbid().size(), std::string_view(a.Dbid())) < std::pair(b.Dbid().size(), std::string_view(b.Dbid()));
}

const ExplorationGradeInfoSpec *GetGrade(const DBExploration &exploration)
{
	return GameDataManager::GetData<ExplorationGradeInfoSpec>(UidOf("archeology_grade.", exploration.Grade()));
}

float GetProgress(const DBExploration &exploration)
{
	const auto *grade = GetGrade(exploration);
	// Widened before multiplying, so that the milliseconds don't overflow 32 bits.
	const uint64_t whole = grade ? uint64_t{grade->ExploreMinuteTime()} * 60'000 : 0;
	const uint64_t done = ElapsedMs(TavroTime::UtcNowULong(), exploration.StartTimestamp());
	// Without a grade, or with a duration of 0, the whole is 0 and the result is 1, so there is no
	// division by zero. 30 of 120 minutes give 0.25.
	return done < whole ? static_cast<float>(done) / static_cast<float>(whole) : 1;
}

PriceList GetInstantPrice(const DBExploration &exploration)
{
	if(!GameDataManager::GetConfig("config.exploration.complete"))
		TavroLog::LogError("Fail to get config config.exploration.complete");
	// A missing, zero or negative setting falls back to 5 minutes per gem below, which also keeps
	// the divisor from being 0.
	const int configured = GameDataManager::GetConfigNumber("config.exploration.complete", 0);
	// Rounds the remaining time up to whole minutes, while the division below rounds down: 12
	// minutes and 1 second count as 13, which at 5 minutes per gem costs 2. Four minutes or less
	// cost nothing.
	const uint64_t minutes = (ElapsedMs(exploration.EndTimestamp(), TavroTime::UtcNowULong()) + 59'999) / 60'000;
	PriceList price;
	for(const CurrencyType type : {Currency_BlueGem, Currency_RedGem}) {
		Currency &gems = *price.Add();
		gems.SetType(type);
		gems.SetValue(static_cast<uint32_t>(minutes / static_cast<uint64_t>(configured > 0 ? configured : 5)));
	}
	return price;
}

uint64_t GetRewardItem(const DBExploration &exploration)
{
	// Grades count from 1 and the list from 0, so grade 3 reads entry 2; grade 0 is excluded
	// before the subtraction. Rift stones take the place of the item.
	const auto *spec = GameDataManager::GetData<ExplorationInfoSpec>(exploration.Uid());
	return spec && exploration.Grade() && !BringsRiftStones(exploration) ? At(spec->RewardGradeItems(), exploration.Grade() - 1)
	                                                                     : 0;
}

namespace {

const ArcheologyInfoSpec *GetLevel(int64_t level)
{
	return GameDataManager::GetData<ArcheologyInfoSpec>(UidOf("archeology.level.", level));
}

} // namespace

std::optional<LabProgress> GetProgress(const DBArcheology &lab)
{
	// RequireExp is a running total, so the previous level's value is where this level begins:
	// with 100 before, 400 now and 250 earned, the progress is 150 of 300. Level 0 begins at 0.
	const ArcheologyInfoSpec *level = GetLevel(lab.Level()), *before = lab.Level() > 0 ? GetLevel(lab.Level() - 1) : nullptr;
	if(!level || lab.Level() >= GameDataManager::GetConfigNumber("config.archeology.level.max", 20))
		return std::nullopt;
	const auto begin = static_cast<int64_t>(before ? before->RequireExp() : 0);
	return LabProgress{lab.Exp() - begin, static_cast<int64_t>(level->RequireExp()) - begin};
}

uint32_t GetExplorationLimit(const DBArcheology &lab)
{
	const ArcheologyInfoSpec *level = GetLevel(lab.Level());
	return level ? level->ExplorationCount() : 0;
}

} // namespace Tavro
