#pragma once

#include "Rules/Prices.h"
#include "Rules/Records.h"

namespace Tavro {

// Rules of the archeology lab, which sends out explorations of several hours and levels up with them.

/// `Unknown` is a state that the client does not know: such an exploration is listed, but never counted.
enum class ExplorationState { Unknown, Ready, UnderWay, ToCollect, Done };
ExplorationState GetState(const DBSchema::DBExploration &exploration);
/// True when `a` is listed before `b`: the server counts their ids up.
bool SortExploration(const DBSchema::DBExploration &a, const DBSchema::DBExploration &b);
/// Null when the data has no such grade; then it isn't shown.
const GameData::ExplorationGradeInfoSpec *GetGrade(const DBSchema::DBExploration &exploration);
/// From 0 to 1.
float GetProgress(const DBSchema::DBExploration &exploration);
/// The price of finishing the exploration now: blue gems, or as many red ones. The last minutes are free.
PriceList GetInstantPrice(const DBSchema::DBExploration &exploration);
/// The item that its grade brings; 0 when it brings rift stones, or nothing.
uint64_t GetRewardItem(const DBSchema::DBExploration &exploration);
inline bool BringsRiftStones(const DBSchema::DBExploration &exploration)
{
	return exploration.RiftStoneUid() && exploration.RiftStoneCount();
}

/// The lab's progress within its level; there is none at the highest level.
struct LabProgress {
	int64_t Exp = 0, Needed = 0;
};
std::optional<LabProgress> GetProgress(const DBSchema::DBArcheology &lab);
/// How many explorations may be under way or uncollected at once.
uint32_t GetExplorationLimit(const DBSchema::DBArcheology &lab);

} // namespace Tavro
