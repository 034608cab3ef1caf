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

/// The rows of a main server's ranking whose reward the character has earned and not taken.
std::vector<const GameData::RankingInfoSpec *> GetClaimableRows(const DBSchema::DBRankReward &record);

/// A league pays three times: after 5, 10 and 15 days.
struct Settlement {
	/// 1 to 3.
	int Number = 0;
	uint64_t Timestamp = 0;
};
/// Nothing after the last.
std::optional<Settlement> GetNextSettlement(const DBSchema::DBLeague &league);
/// The league's record in the data; null, and a line in the log, when there is none.
const GameData::LeagueScheduleInfoSpec *FindLeagueSchedule(int64_t serial);

/// The fights in the arena that a character has left. They come back one by one.
struct ArenaChances {
	int Count = 0;
	/// Milliseconds until the next; 0 when none comes.
	uint64_t NextIn = 0;
};
ArenaChances GetArenaChances(const DBSchema::DBArenaInfo &arena);
/// Somebody has joined the party a short while ago; so nobody is taken along for one duel.
bool IsTooNewForArena(const DBSchema::DBParty &party);
/// Until the season proper begins nobody is ranked. So it is for who never was in the arena.
bool IsArenaBeta(const DBSchema::DBArenaInfo *arena);
/// The days until the end of the season, or of what goes before it, begun ones included.
int64_t GetArenaDaysLeft(const DBSchema::DBArenaInfo &arena);

} // namespace Tavro
