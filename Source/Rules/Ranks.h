#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Ranks and the bands in which they are rewarded. A rank of 0 is no rank.

/// For the world boss and the arena.
GameData::BossRankGradeType GetBossRankGrade(uint32_t rank, uint32_t rankerCount);
/// For parties of a league.
GameData::RankGradeType GetLeagueRankGrade(uint32_t rank, uint32_t rankerCount);

/// A league's rows of rewards.
std::vector<const GameData::LeagueRewardInfoSpec *> GetLeagueRewards(const GameData::LeagueScheduleInfoSpec &league);
/// The rows of one of the main server's rankings.
std::vector<const GameData::RankingInfoSpec *> GetRankingRewards(GameData::RankType type);
std::vector<const GameData::ArenaRankRewardInfoSpec *> GetArenaRewards();
/// What a rank in the arena is called; empty when it has no title.
std::string GetArenaRankTitle(uint32_t rank, uint32_t rankerCount);

/// The rows of a main server's ranking whose reward the character has earned and not claimed.
std::vector<const GameData::RankingInfoSpec *> GetClaimableRows(const DBSchema::DBRankReward &record);

/// False for a league that has ended, which no new character can join.
bool IsRunning(const DBSchema::DBLeague &league);
/// One of a league's three payouts: after 5, 10 and 15 days.
struct Settlement {
	/// 1 to 3.
	int Number = 0;
	uint64_t Timestamp = 0;
};
/// The first payout that is not made; empty after the last. The client learns only on selecting a character which ones are made,
/// so it passes the time: what was due before `now` is left out.
std::optional<Settlement> GetNextSettlement(const DBSchema::DBLeague &league, uint64_t now = 0);
/// The league's schedule record. Logs an error and returns null when there is none.
const GameData::LeagueScheduleInfoSpec *FindLeagueSchedule(int64_t serial);

/// A character's remaining arena tickets. They regenerate one by one.
struct ArenaChances {
	int Count = 0;
	/// Milliseconds until the next ticket; 0 when none is regenerating.
	uint64_t NextIn = 0;
};
ArenaChances GetArenaChances(const DBSchema::DBArenaInfo &arena);
/// True when a member joined the party recently. This keeps players from recruiting for a single duel.
bool IsTooNewForArena(const DBSchema::DBParty &party);
/// True in the unranked period before the season, and for a character that was never in the arena.
bool IsArenaBeta(const DBSchema::DBArenaInfo *arena);
/// The days left of the season or the pre-season, rounded up.
int64_t GetArenaDaysLeft(const DBSchema::DBArenaInfo &arena);

} // namespace Tavro
