#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Rules of instance dungeons. The server opens each for a period (its setting); a character's fight in one is a run, which refers
// to that setting.

enum class InstanceState {
	Open,
	/// Not on today's list.
	Closed,
	/// Cleared by this character; the dungeon reopens when its period ends.
	Cleared,
	/// Cleared by all participants.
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

/// The stage at which the run continues. A rift keeps the stage that it was opened with.
template <class T> uint64_t GetStageUid(const T &setting, const DBSchema::DBInstanceProcess *run)
{
	return run && !std::is_same_v<T, DBSchema::DBInstanceRift> ? run->StageUid() : setting.StageUid();
}
/// The affixes of a run or of a chapter's dungeon.
template <class T> std::vector<uint64_t> GetAffixes(const T &record)
{
	std::vector<uint64_t> affixes{record.Affix1(), record.Affix2(), record.Affix3(), record.Affix4()};
	std::erase(affixes, 0);
	return affixes;
}

/// The world boss's state for this player.
enum class WorldBossState {
	None,
	Active,
	/// There is no world boss in leagues.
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
/// The HP as text: "12.5%". A living boss never shows 0%.
std::string GetWorldBossHealthText(const DBSchema::DBInstanceWorldBoss &boss);
/// The fights against the world boss that are left.
int GetWorldBossChances(const DBSchema::DBInstanceProcess *run);
/// The day of the world boss's ranking, from 1.
int64_t GetRankingDay(const DBSchema::DBInstanceWorldBoss &boss);

/// A member's number of attempts in a rift; empty for one who is not admitted.
std::optional<uint32_t> GetTryCount(const DBSchema::DBInstanceRift &rift, std::string_view characterId);
/// How many bars a rift boss's health fills.
int GetBarCount(const DBSchema::DBInstanceRift &rift);

/// By how many percent a rift pays less to a character far above its level.
int GetRiftPenalty(int characterLevel, int riftLevel);

/// HP that is shown as several stacked bars.
struct StackedHealth {
	int FullBars = 0;
	/// The fill of the front bar.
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
/// The selectable stages: up to one grade above the best cleared one.
std::vector<const GameData::InstanceMineInfoSpec *> GetMineStages(const GameData::InstanceDungeonInfoSpec &mine,
                                                                  const DBSchema::DBPartyInstance &party);

} // namespace Tavro
