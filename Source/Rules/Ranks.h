#pragma once

#include "Rules/Chains.h"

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

} // namespace Tavro
