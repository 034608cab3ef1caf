#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class TavroToggleGroup;

/// The collection book: every skill, piece of equipment and relic that the character has ever owned. Each new grade gives a
/// reward and a permanent stat bonus. The book is requested from the server on every opening.
class CollectionPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void Invalidate() override;
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	/// Claims all rewards of a collection type, or those of one member.
	void RequestAlmanacReward(bool rewardAll, const std::string &almanacType, uint64_t collectionUid,
	                          uint64_t collectionItemBaseUid);
	void OnClickRewardButton() { RequestAlmanacReward(true, GetCollectionType(), 0, 0); }
	void OnClickDisabledRewardButton();
	void OnClickStatBonusButton();
	void OnClickHelpButton();
	void OnCloseButton() { Close(); }
	/// Updates the title and the reward button for the selected tab.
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
