#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// Shown after a stage's boss is beaten: the old and the new stage, and the new earnings.
class AdventureAdvanceRewardPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(uint64_t currentChapterUid, uint64_t currentStageUid, uint64_t nextChapterUid, uint64_t nextStageUid);

	/// In the order of the classes, and of the areas.
	std::vector<Ref<Object>> CharacterSilhouettes, AreaBgs;
	Ref<TavroText> CurrentStage, CurrentStageNumber, NextStage, NextStageNumber, Guide, ExpGuide, GoldGuide;
};

} // namespace Tavro
