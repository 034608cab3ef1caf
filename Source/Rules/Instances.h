#pragma once

#include "Rules/Records.h"

namespace Tavro {

// The dungeons beside the adventure. The server opens each for a while (its setting); a character's fight in one is a
// run, which names its setting.

enum class InstanceState {
	Open,
	/// Not on today's list.
	Closed,
	/// By this character; the dungeon comes back at its end.
	Cleared,
	/// By all who took part.
	ClearedByAll,
	/// Its time is over: a chapter may open it anew.
	Ended,
	/// Others take part in it.
	Unavailable,
	Defeated
};

// `run` is null when the character hasn't been there.
InstanceState GetState(const DBSchema::DBInstanceLabyrinth &setting, const DBSchema::DBInstanceProcess *run);
InstanceState GetState(const DBSchema::DBInstanceBastion &setting, const DBSchema::DBInstanceProcess *run);
InstanceState GetState(const DBSchema::DBInstanceChapter &setting, const DBSchema::DBInstanceProcess *run,
                       std::string_view characterId);
InstanceState GetState(const DBSchema::DBInstanceMine &setting, const DBSchema::DBInstanceProcess *run,
                       std::string_view characterId);
InstanceState GetState(const DBSchema::DBInstanceRift &setting, std::string_view characterId);

/// Where the fight goes on. A rift's stage stays the one it was opened with.
template <class T> uint64_t GetStageUid(const T &setting, const DBSchema::DBInstanceProcess *run)
{
	return run && !std::is_same_v<T, DBSchema::DBInstanceRift> ? run->StageUid() : setting.StageUid();
}
/// What makes a run, or a chapter's dungeon, harder.
template <class T> std::vector<uint64_t> GetAffixes(const T &record)
{
	std::vector<uint64_t> affixes{record.Affix1(), record.Affix2(), record.Affix3(), record.Affix4()};
	std::erase(affixes, 0);
	return affixes;
}

/// What the world boss means to this player now.
enum class WorldBossState {
	None,
	Active,
	/// It doesn't come to leagues.
	League,
	Dead,
	OutOfTicket,
	/// Before its time, or after it.
	Expired,
	/// Somebody has joined the party since it came.
	Unavailable
};
/// Active, dead or expired.
WorldBossState GetWorldBossState(const DBSchema::DBInstanceWorldBoss &boss);
/// Whether somebody has joined the party in the boss's time.
bool HasNewcomer(const DBSchema::DBParty &party, const DBSchema::DBInstanceWorldBoss &boss);
/// From 0 to 1; 0 for a boss without health.
float GetHealthShare(int64_t current, int64_t max);
/// "12.5%". One who lives never reads as none.
std::string GetWorldBossHealthText(const DBSchema::DBInstanceWorldBoss &boss);
/// The fights against the world boss that are left.
int GetWorldBossChances(const DBSchema::DBInstanceProcess *run);
/// The day of the world boss's ranking, from 1.
int64_t GetRankingDay(const DBSchema::DBInstanceWorldBoss &boss);

/// How often a member has fought in a rift; nothing for one who isn't let in.
std::optional<uint32_t> GetTryCount(const DBSchema::DBInstanceRift &rift, std::string_view characterId);
/// How many bars a rift boss's health fills.
int GetBarCount(const DBSchema::DBInstanceRift &rift);

/// By how many percent a rift pays less to a character far above its level.
int GetRiftPenalty(int characterLevel, int riftLevel);

/// Health that fills several bars, one behind the other.
struct StackedHealth {
	int FullBars = 0;
	/// Of the bar in front of those.
	float Fill = 0;
};
StackedHealth StackHealth(int64_t current, int64_t max, int bars);

/// Which of so many frames shows a dungeon's grade: two grades share one, and the second has a plus.
size_t GetGradeFrame(int grade, size_t frameCount);

/// The mithril that a stage of a mine yields, with a bonus in percent.
uint32_t GetMithrilYield(const GameData::InstanceMineInfoSpec &stage, int bonus);
/// The stage at which a mine opens: the best that the party has cleared, or the first. Null when it has none.
const GameData::InstanceMineInfoSpec *GetCurrentMineStage(const GameData::InstanceDungeonInfoSpec &mine,
                                                          const DBSchema::DBPartyInstance *party);
/// The best stage of a mine that the party has cleared; null for none.
const GameData::InstanceMineInfoSpec *GetClearedMineStage(const GameData::InstanceDungeonInfoSpec &mine,
                                                          const DBSchema::DBPartyInstance &party);
/// The stages that it may choose from: up to one grade above that.
std::vector<const GameData::InstanceMineInfoSpec *> GetMineStages(const GameData::InstanceDungeonInfoSpec &mine,
                                                                  const DBSchema::DBPartyInstance &party);

} // namespace Tavro
