#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// The boss of a stage has fallen: from here to there, and what the party will earn on the way.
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
