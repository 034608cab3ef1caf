#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class BindingStoneData;
class BindingStoneGridView;
class ClipPlayer;
class CurrencyButton;
class RewardSlot;
class Slider;
class TavroText;

/// The character's binding stones, and their domination value, which earns a reward at every step.
class BindingCubeSection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	/// Removes the "new" marks of the listed stones.
	void OnDisable() override;

	void Invalidate();
	void OnLevelUpAll(bool yes);
	void OnDominationReward();
	void OnInfo();
	void OnAllEffects();

	Ref<TavroText> DominationValue, DominationProgress;
	Ref<Slider> DominationMileage;
	Ref<RewardSlot> DominationReward;
	Ref<Object> DominationRewardEffect, WarningMessage;
	Ref<BindingStoneGridView> GridView;
	Ref<CurrencyButton> UpgradeAll;
	Ref<ClipPlayer> LevelUpAnimation;

private:
	using Entry = std::shared_ptr<BindingStoneData>;

	void InvalidateTotals();
	void InvalidateDomination();
	void OnClickItem(const Entry &data);
	/// Redraws an upgraded stone without sorting the list again.
	void DetailPopupCallback(const Entry &data);

	std::vector<Entry> _list;
	int64_t _dominationValue = 0;
	Surroundings _around;
	Errand _errand;
};

} // namespace Tavro
