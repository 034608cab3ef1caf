#pragma once

#include "Client/UI/Draws/DrawSection.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

namespace Protocol {
class ResSkillGacha;
}
class ItemAcquirementPage;
class ResearchSuccess;

/// The tower, where skill books are drawn. They come face down, and the player turns them over.
///   PopUp<LaboratoryPopup, UILayer::LowerLayer>();
class LaboratoryPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }

	void Invalidate() override;
	void OnClickResearchByItemButton() { Research(false, true); }
	void OnClickResearch10ByItemButton() { Research(true, true); }
	void OnClickProbabilityInfoButton();
	void OnClickHelpButton();
	void OnClickMoveToTrainingCampButton();
	void OnCloseMileageReward();
	/// While the reward page is shown: the books above it come first.
	void OnMileageBackKey();
	void OnCloseButton();

	Ref<ResearchSuccess> ResearchSuccessSection;
	Ref<Tavro::MileageProgress> MileageProgress;
	/// What came on top of the books; it lies below them.
	Ref<ItemAcquirementPage> MileageRewardPage;
	Ref<CurrencyButton> ResearchButton, Research10Button;
	Ref<TavroButton> ResearchButtonByItem, Research10ButtonByItem;

private:
	void Research(bool ten, bool item);
	void OnSkillGacha(const Protocol::ResSkillGacha &answer);
	/// From the press until the books, and what came on top of them, are put away.
	bool IsDrawing() const;

	Surroundings _around;
	OfferWatch _offers;
	Errand _draw;
};

} // namespace Tavro
