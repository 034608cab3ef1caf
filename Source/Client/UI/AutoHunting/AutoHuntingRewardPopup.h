#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class DbCharacterView;

/// The rewards of auto hunting or of offline time. On closing, they fly to the top bar.
class AutoHuntingRewardPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// `dbId`: the character that paid; empty for the offline reward.
	void SetRewards(const std::string &dbId, const std::string &timeText, int goldDelta, int expDelta, uint64_t equipDelta,
	                uint64_t skillDelta, uint64_t scrollDelta, uint64_t stoneIronDelta);
	void SetStageName(const std::string &name);
	void Clear();
	/// A second time does nothing.
	void Close() override;

	double RewardTotalMinutes = 0;

	Ref<DbCharacterView> Consumer;
	Ref<TavroImage> Fairy;
	Ref<Object> ConnectionInfo;
	Ref<TavroText> TimeLabelFit, LoginTimeLabel, StageText, ExpText, GoldText, EquipText, RelicText, ScrollText, StoneIronText;
	Ref<Object> GoldIcon, ExpIcon, ScrollIcon, StoneIronIcon;

private:
	void CloseInner() { TavroPopup::Close(); }

	bool _isClosing = false;
};

} // namespace Tavro
