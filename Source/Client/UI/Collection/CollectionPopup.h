#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class TavroToggleGroup;

/// The collection book: all skills, equipment and relics that the hero has ever had. Each new grade gives a reward and a
/// permanent stat bonus. It is requested from the server on every opening.
class CollectionPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void Invalidate() override;
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	/// For everything of a type, or for one member of a collection.
	void RequestAlmanacReward(bool rewardAll, const std::string &almanacType, uint64_t collectionUid,
	                          uint64_t collectionItemBaseUid);
	void OnClickRewardButton() { RequestAlmanacReward(true, GetCollectionType(), 0, 0); }
	void OnClickDisabledRewardButton();
	void OnClickStatBonusButton();
	void OnClickHelpButton();
	void OnCloseButton() { Close(); }
	/// What stands around the page.
	void SetCommonView();

	Ref<TavroText> TitleBar;
	Ref<TavroToggleGroup> TabBar;
	Ref<TavroButton> RewardButton;
	Ref<Object> RedDotGo;

private:
	int TabBarIndex() const;
	std::string GetCollectionType() const;
	void InvalidateView();

	Errand _claim;
};

} // namespace Tavro
