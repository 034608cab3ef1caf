#pragma once

#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"

namespace Tavro {

/// The face of a monster.
class MonsterPortrait : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t uid);
	/// Empty for a monster without a portrait.
	static std::string GetMonsterPortrait(uint64_t uid);

	Ref<TavroImage> Portrait;
};

class MonsterPortraitWithLevel : public MonsterPortrait {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t uid, uint32_t level);

	Ref<FitToChildText> Level;
};

/// The boss of a dungeon's stage, and what it guards.
class MonsterCard : public MonsterPortrait {
public:
	void Describe(Description &d) override;
	void Invalidate(const GameData::InstanceStageInfoSpec *stageSpec);

	Ref<TavroText> Level, Name;
	Ref<Image> ElementType;
	std::vector<Ref<RewardSlot>> Rewards;
};

} // namespace Tavro
