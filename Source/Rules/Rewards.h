#pragma once

#include "Rules/Chains.h"

namespace Tavro {

// Rules of rewards.

/// An amount of an instance dungeon's or a rift's reward at a level and grade, less a penalty in percent; nothing when the data
/// has no such level or grade. `kind` is "instance" or "rift".
std::optional<uint32_t> GetInstanceReward(std::string_view kind, uint32_t level, uint32_t grade,
                                          GameData::InstanceRewardType type, int penalty = 0);

/// The things among which a reward chooses for a class.
const google::protobuf::RepeatedField<uint64_t> &GetRewardUids(const GameData::RewardItemInfoSpec &reward,
                                                               GameData::ClassType type);
/// The lowest grade that it can have; 0 for things without one.
uint32_t GetRewardGrade(const GameData::RewardItemInfoSpec &reward);
/// "Fixed" rewards are shown like their plain kinds.
GameData::RewardType GetPlainType(GameData::RewardType type);

/// How many of an item one use takes.
int64_t GetNeededCount(const GameData::ItemSpec &item);
/// Whether so many fragments can be combined; never when their use parameter names no count.
bool HasEnoughFragments(const GameData::ItemSpec &fragment, int64_t count);
/// The grade of what a choice item gives; 0 when its key tells none, and nothing can be chosen.
GameData::EquipGradeType GetChoiceGrade(uint64_t itemUid);
/// The skill books among the rewards of an attendance run.
std::vector<uint64_t> GetOfferedRewards(const GameData::AttendanceSelectRewardInfoSpec &set);

/// A milestone on the gacha mileage bar.
struct Milestone {
	/// From 0 to 1 along the bar.
	float Position;
	uint32_t Count;
	uint64_t RewardItemUid;
};
/// In order; the last one's count is the length of the bar. T: the mileage record of binding stones, equipment or
/// skills.
template <class T> std::vector<Milestone> GetMilestones()
{
	const auto table = GameDataManager::GetDataList<T>();
	std::vector<const T *> specs(table.begin(), table.end());
	std::stable_sort(specs.begin(), specs.end(), [](const T *a, const T *b) { return a->Sequence() < b->Sequence(); });
	std::vector<Milestone> milestones;
	for(const T *spec : specs) {
		const float length = std::max(specs.back()->Count(), 1u);
		milestones.push_back({0.02f + 0.96f * spec->Count() / length, spec->Count(), spec->RewardItemUid()});
	}
	return milestones;
}

} // namespace Tavro
