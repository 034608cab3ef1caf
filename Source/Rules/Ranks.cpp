/*
 * Turns a rank and the number of ranked players into a reward band, finds the table rows for it,
 * and tells where leagues and the arena stand in time. The best places are banded by position and
 * the rest by percentage, with separate bands for bosses and leagues; the arena uses those for
 * bosses. Bands are enumeration values in which a smaller number is better, and both the
 * arithmetic and the comparisons rely on that. Timestamps are UTC milliseconds, and the clock is
 * read anew in each function that needs it, except where the caller passes the time.
 */
#include "Rules/Ranks.h"

#include "Rules/Parties.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;
using namespace std::chrono_literals;

namespace {

float Percent(uint32_t rank, uint32_t rankerCount)
{
	// The conversion comes before the multiplication, which avoids integer overflow and division.
	// The count must not be zero; both callers return early in that case.
	return static_cast<float>(rank) * 100 / static_cast<float>(rankerCount);
}

} // namespace

BossRankGradeType GetBossRankGrade(uint32_t rank, uint32_t rankerCount)
{
	if(!rank || !rankerCount)
		return BossRankGrade_in100Percent;
	// The first ten members have the rank itself as their value.
	if(rank <= 10)
		return static_cast<BossRankGradeType>(rank);
	// Bands of ten follow one another: ranks 11 to 20 add 1, and ranks 91 to 100 add 9. The
	// subtraction keeps rank 20 in the better band.
	if(rank <= 100)
		return static_cast<BossRankGradeType>(BossRankGrade_in10 + (rank - 1) / 10);
	if(rank <= 200)
		return BossRankGrade_in200;
	// The first fit is the best band, so the limits must ascend. Rank 300 of 4000 is 7.5 percent
	// and gets the value 1010.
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
	// Position goes before percentage: rank 20 of 25 is in this band although it is at 80 percent.
	if(rank <= 20)
		return RankGrade_in20;
	// Rank 50 of 400 is at 12.5 percent. That fits the limit of 20, which is 4 members after the
	// one for 1 percent.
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
		// The text may occur anywhere in the row's key.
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
		// Other rankings have no rows here, so nothing can be claimed for them either.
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

std::vector<const RankingInfoSpec *> GetClaimableRows(const DBRankReward &record)
{
	RankGradeType best = RankGrade_None;
	// A band that is missing or can't be parsed earns nothing.
	if(!RankGradeType_Parse(record.MaxRankGrade(), &best) || best == RankGrade_None)
		return {};
	auto rows = GetRankingRewards(ReadMember<RankType>(record.RankType()));
	const auto &claimed = record.RewardUids();
	// A grade earns the rows of all worse ones too.
	std::erase_if(rows, [&claimed, best](const RankingInfoSpec *row) {
		// A smaller value is a better band than the character reached. With a best value of 3, the
		// rows for 1 and 2 are dropped and those from 3 on stay unless claimed.
		return row->RankGradeType() < best || std::find(claimed.begin(), claimed.end(), row->Uid()) != claimed.end();
	});
	return rows;
}

bool IsRunning(const DBLeague &league)
{
	return TavroTime::UtcNowULong() < league.EndTimestamp();
}

std::optional<Settlement> GetNextSettlement(const DBLeague &league, uint64_t now)
{
	const std::tuple<int, bool, uint64_t> payouts[] = {{1, league.Reward0(), league.Reward0Timestamp()},
	                                                   {2, league.Reward1(), league.Reward1Timestamp()},
	                                                   {3, league.Reward2(), league.Reward2Timestamp()}};
	for(const auto &[number, isMade, timestamp] : payouts)
		if(!isMade && timestamp >= now)
			return Settlement{number, timestamp};
	return std::nullopt;
}

const LeagueScheduleInfoSpec *FindLeagueSchedule(int64_t serial)
{
	for(const auto *schedule : GameDataManager::GetDataList<LeagueScheduleInfoSpec>())
		if(static_cast<int64_t>(schedule->Serial()) == serial)
			return schedule;
	TavroLog::LogError("Invalid LeagueSchedule Serial {0}", serial);
	return nullptr;
}

ArenaChances GetArenaChances(const DBArenaInfo &arena)
{
	const int64_t most = GameDataManager::GetConfigNumber("config.arena.combat.count.max", 0);
	const int minutes = GameDataManager::GetConfigNumber("config.arena.combat.count.regen.time.minute", 0);
	// Zero stands for no regeneration, either because no start time is set or because no duration
	// is configured. It also guards the divisions below.
	const uint64_t each = arena.ChanceStartTimestamp() && minutes > 0 ? uint64_t(minutes) * 60'000 : 0;
	const uint64_t elapsed = ElapsedMs(TavroTime::UtcNowULong(), arena.ChanceStartTimestamp());
	const int64_t regained = each ? static_cast<int64_t>(elapsed / each) : 0;
	// Nested limits are used because a clamp would be undefined if the configured maximum were
	// negative.
	const int64_t count = std::min(std::max(arena.ChanceCount() + regained, int64_t{0}), most);
	// With one ticket per 60 minutes, a stored count of 1, a start 150 minutes ago and a maximum
	// of 5, two tickets are regained. The count is 3 and the next one comes in 30 minutes. At the
	// maximum there is no next one.
	return {static_cast<int>(count), each && count < most ? each - elapsed % each : 0};
}

bool IsTooNewForArena(const DBParty &party)
{
	uint64_t latestJoin = 0;
	for(const PartySlot &slot : GetSlots(party))
		if(!slot.CharacterId.empty())
			latestJoin = std::max(latestJoin, slot.JoinTimestamp);
	const std::chrono::hours wait(GameDataManager::GetConfigNumber("config.arena.party.time.hour", 24));
	// The latest join decides for the whole party, so one fresh member makes everybody wait. A
	// character alone is exempt.
	return GetMemberCount(party) >= 2 && std::chrono::milliseconds(ElapsedMs(TavroTime::UtcNowULong(), latestJoin)) < wait;
}

bool IsArenaBeta(const DBArenaInfo *arena)
{
	// The null test must come first, as the right side reads the record.
	return !arena || TavroTime::UtcNowULong() < arena->BetaEndTimestamp();
}

int64_t GetArenaDaysLeft(const DBArenaInfo &arena)
{
	const uint64_t end = IsArenaBeta(&arena) ? arena.BetaEndTimestamp() : arena.ArenaEndTimestamp();
	// A started day counts in full: 25 hours give 2 days, 24 hours give 1.
	return std::chrono::ceil<std::chrono::days>(std::chrono::milliseconds(ElapsedMs(end, TavroTime::UtcNowULong()))).count();
}

} // namespace Tavro
