#include "Rules/Ranks.h"

namespace Tavro {

using namespace GameData;

namespace {

float Percent(uint32_t rank, uint32_t rankerCount)
{
	return static_cast<float>(rank) * 100 / static_cast<float>(rankerCount);
}

} // namespace

BossRankGradeType GetBossRankGrade(uint32_t rank, uint32_t rankerCount)
{
	if(!rank || !rankerCount)
		return BossRankGrade_in100Percent;
	if(rank <= 10)
		return static_cast<BossRankGradeType>(rank);
	if(rank <= 100)
		return static_cast<BossRankGradeType>(BossRankGrade_in10 + (rank - 1) / 10);
	if(rank <= 200)
		return BossRankGrade_in200;
	for(const int percent : {5, 10, 20, 30, 50, 70})
		if(Percent(rank, rankerCount) <= percent)
			return static_cast<BossRankGradeType>(1000 + percent);
	return BossRankGrade_in100Percent;
}

RankGradeType GetLeagueRankGrade(uint32_t rank, uint32_t rankerCount)
{
	if(!rank || !rankerCount)
		return RankGrade_in100Percent;
	if(rank <= 3)
		return static_cast<RankGradeType>(rank);
	if(rank <= 20)
		return RankGrade_in20;
	const float percent = Percent(rank, rankerCount);
	if(percent <= 1)
		return RankGrade_in1Percent;
	if(percent <= 5)
		return RankGrade_in5Percent;
	// The bands have a step of five percent; a league rewards every second one.
	for(int end = 10; end <= 90; end += 10)
		if(percent <= end)
			return static_cast<RankGradeType>(RankGrade_in1Percent + end / 5);
	return RankGrade_in100Percent;
}

std::vector<const LeagueRewardInfoSpec *> GetLeagueRewards(const LeagueScheduleInfoSpec &league)
{
	return GameDataManager::GetDataList<LeagueRewardInfoSpec>([&league](const LeagueRewardInfoSpec &row) {
		return GameDataManager::GetStrByUid(row.Uid()).find(league.RewardUidPrefix()) != std::string::npos;
	});
}

std::vector<const RankingInfoSpec *> GetRankingRewards(RankType type)
{
	switch(type) {
	case Rank_Adventurer:
		return GetChain<RankingInfoSpec>("ranking.adventurer");
	case Rank_Fighter:
		return GetChain<RankingInfoSpec>("ranking.fighter");
	case Rank_Strategist:
		return GetChain<RankingInfoSpec>("ranking.strategist");
	case Rank_Collector:
		return GetChain<RankingInfoSpec>("ranking.collector");
	default:
		return {};
	}
}

std::vector<const ArenaRankRewardInfoSpec *> GetArenaRewards()
{
	return GetChain<ArenaRankRewardInfoSpec>("arena_rank.reward");
}

std::string GetArenaRankTitle(uint32_t rank, uint32_t rankerCount)
{
	const BossRankGradeType grade = GetBossRankGrade(rank, rankerCount);
	for(const auto *row : GetArenaRewards())
		if(row->RankGradeType() == grade)
			return row->Name();
	return {};
}

} // namespace Tavro
