/*
 * Works out the amount, choices and grade of rewards, and how many items a use takes. Instance
 * rewards multiply a level's base by a grade's factor, take off the penalty and round up after
 * each of the two steps. The other functions translate enumeration values, weights, an item's JSON
 * parameter or the ending of its key. Both count checks for items read the same parameter but
 * differ in what a missing count means. No function changes the data or keeps state.
 */
#include "Rules/Rewards.h"

#include "GameDataManager/Tables/NumberParams.h"
#include "Utils/Find.h"
#include "Utils/Trunc.h"

#include <nlohmann/json.hpp>

#include <cmath>
#include <iostream>

namespace Tavro {

using namespace GameData;

std::optional<uint32_t> GetInstanceReward(std::string_view kind, uint32_t level, uint32_t grade, InstanceRewardType type,
                                          int penalty)
{
	// The kind, the suffix and the number form the key, as in "instance_level.3".
	const auto *levelSpec = GameDataManager::GetData<InstanceLevelInfoSpec>(UidOf(kind, "_level.", level));
	const auto *gradeSpec = GameDataManager::GetData<InstanceGradeInfoSpec>(UidOf(kind, "_grade.", grade));
	if(!levelSpec || !gradeSpec || type == InstanceReward_None)
		return std::nullopt;
	// Single precision decides: 100 times 1.1 is 110 here, and would be 111 as a double.
	const auto base = static_cast<float>(GameDataManager::GetInstanceLevelInfoValue(*levelSpec, type));
	const auto amount = TruncTo<uint32_t>(std::ceil(GameDataManager::GetInstanceGradeInfoValue(*gradeSpec, type) * base));
	// The penalty applies to the amount already rounded up: 110 less 15 percent is 93.5, which
	// becomes 94. A negative penalty doesn't raise the amount.
	return penalty > 0 ? TruncTo<uint32_t>(std::ceil(float(100 - penalty) * float(amount) / 100)) : amount;
}

const google::protobuf::RepeatedField<uint64_t> &GetRewardUids(const RewardItemInfoSpec &reward, ClassType type)
{
	switch(type) {
	case CT_Rogue:
		return reward.RogueRewardBaseUids();
	case CT_Mage:
		return reward.MageRewardBaseUids();
	case CT_Druid:
		return reward.DruidRewardBaseUids();
	default:
		// Warriors and unlisted classes share this list, so there is a valid reference to return
		// for any value. It refers into the reward and must not outlive it.
		return reward.WarriorRewardBaseUids();
	}
}

uint32_t GetRewardGrade(const RewardItemInfoSpec &reward)
{
	const auto &weights = reward.RewardGradeWeights();
	const auto first = std::find_if(weights.begin(), weights.end(), [](uint32_t weight) { return weight > 0; });
	// Weights are stored by grade from 1 up. With 0, 0, 30, 70 the first positive weight is at
	// index 2, which is grade 3.
	return first == weights.end() ? 0 : static_cast<uint32_t>(first - weights.begin()) + 1;
}

RewardType GetPlainType(RewardType type)
{
	switch(type) {
	case Reward_EquipFixed:
		return Reward_Equip;
	case Reward_SkillItemFixed:
		return Reward_SkillItem;
	case Reward_RelicFixed:
		return Reward_Relic;
	case Reward_AntiqueFixed:
		return Reward_Antique;
	default:
		return type;
	}
}

static std::optional<int64_t> ReadNeededCount(const ItemSpec &item)
{
	// The last argument turns exceptions off, so bad text gives a discarded value instead of a
	// throw.
	const auto parameter = nlohmann::json::parse(item.UseParameter(), nullptr, false);
	// An empty parameter is not JSON either, but it is normal for an item and not worth a log
	// line.
	if(parameter.is_discarded() && !item.UseParameter().empty())
		std::clog << "useParameter is not JSON: " << item.UseParameter() << '\n';
	const auto count = parameter.is_object() ? parameter.find(WholeParam("count")) : parameter.end();
	// Only whole numbers count: 2.5 or a number in quotes is treated as missing.
	return count != parameter.end() && count->is_number_integer() ? std::optional(count->get<int64_t>()) : std::nullopt;
}

int64_t GetNeededCount(const ItemSpec &item)
{
	// An item that names no count is used up one at a time.
	return ReadNeededCount(item).value_or(1);
}

bool HasEnoughFragments(const ItemSpec &fragment, int64_t count)
{
	const auto needed = ReadNeededCount(fragment);
	// There is no default here, because one fragment would otherwise be enough wherever the count
	// is missing.
	return needed && count >= *needed;
}

EquipGradeType GetChoiceGrade(uint64_t itemUid)
{
	constexpr std::pair<std::string_view, EquipGradeType> grades[] = {
	    {".uncommon", EGT_Uncommon},           {".rare", EGT_Rare},           {".epic", EGT_Epic}, {".legendary", EGT_Legendary},
	    {".transcendence", EGT_Transcendence}, {".mythology", EGT_Mythology},
	};
	for(const auto &[word, grade] : grades)
		if(GameDataManager::GetStrByUid(itemUid).ends_with(word))
			return grade;
	return EGT_None;
}

std::vector<uint64_t> GetOfferedRewards(const AttendanceSelectRewardInfoSpec &set)
{
	std::vector<uint64_t> rewards;
	for(const uint64_t uid : set.RewardItemUids()) {
		const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(uid);
		// Uids without a row and rewards of another type are left out; the rest keep the set's
		// order.
		if(reward && reward->RewardType() == Reward_SkillItemFixed)
			rewards.push_back(uid);
	}
	return rewards;
}

} // namespace Tavro
