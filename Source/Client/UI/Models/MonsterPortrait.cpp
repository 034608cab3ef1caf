#include "MonsterPortrait.h"

#include "Client/Game/Combat/UnitReference.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(MonsterPortrait, Component, Portrait)
DESCRIBE(MonsterPortraitWithLevel, MonsterPortrait, Level)
DESCRIBE(MonsterCard, MonsterPortrait, Level, Name, ElementType, Rewards)

std::string MonsterPortrait::GetMonsterPortrait(uint64_t uid)
{
	return UnitReference::GetMonsterPortraitName(uid);
}

void MonsterPortrait::Invalidate(uint64_t uid)
{
	const std::string name = GetMonsterPortrait(uid);
	Portrait.If([&](TavroImage &image) { image.SetPortrait(name.empty() ? "troll.fire" : name); });
}

void MonsterPortraitWithLevel::Invalidate(uint64_t uid, uint32_t level)
{
	MonsterPortrait::Invalidate(uid);
	Level.If([=](FitToChildText &label) { label.SetText(std::to_string(level)); });
}

void MonsterCard::Invalidate(const InstanceStageInfoSpec *stageSpec)
{
	if(!stageSpec)
		return TavroLog::LogError("Invalid StageSpec");
	if(!stageSpec->BossUids().empty()) {
		const uint64_t uid = stageSpec->BossUids()[0];
		const auto *boss = GameDataManager::GetData<MonsterInfoSpec>(uid);
		if(!boss)
			return TavroLog::LogError("Invalid Monster Uid {0}", uid);
		if(const std::string name = boss->Name(); !name.empty())
			Name.If([&](TavroText &label) { label.SetText(name); });
		MonsterPortrait::Invalidate(uid);
	}
	const uint32_t level = stageSpec->BossLevels().empty() ? 0 : stageSpec->BossLevels()[0];
	Level.If([=](TavroText &label) { label.SetText(std::to_string(level)); });

	std::vector<const RewardItemInfoSpec *> rewards;
	for(const uint64_t uid : stageSpec->RewardItemUids())
		if(const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(uid))
			rewards.push_back(reward);
	for(size_t i = 0; i < Rewards.size(); ++i)
		Rewards[i].If([&](RewardSlot &slot) { slot.Invalidate(i < rewards.size() ? rewards[i] : nullptr); });
}

} // namespace Tavro
