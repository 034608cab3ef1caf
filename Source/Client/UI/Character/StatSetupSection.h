#pragma once

#include "Client/UI/Character/CharacterStatViewer.h"
#include "Client/UI/Character/StatCard.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class CurrencyButton;
class TavroButton;
class TavroPolygon;

/// Where talent points go into stats: for each point three cards are offered. The picks are only a plan until the player
/// confirms all of them at once.
class StatSetupSection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { _around.HideNavigation(); }
	void OnDisable() override;

	/// Drops the picks.
	void Invalidate();
	void OnLearnButton();
	void OnRefreshButton() { Invalidate(); }
	void OnLearnButtonDisabled();
	void OnCancelButtonDisabled() { OnLearnButtonDisabled(); }
	void OnInfoButton();
	void OnExitButton();

	Ref<TavroPolygon> Graph;
	/// One for each corner of the graph.
	std::vector<Ref<StatTag>> StatCaptions;
	Ref<CharacterStatViewer> StatViewer;
	Ref<Animator> CardAnimator;
	std::vector<Ref<Object>> Nodes;
	Ref<Tavro::StatCard> StatCard;
	/// In the place of the cards.
	Ref<Object> NoCards;
	Ref<TavroText> SelectCompleteMessage, Points;
	Ref<CurrencyButton> ResetButton;
	Ref<TavroButton> CancelButton, LearnButton;
	/// Called when the player leaves by the section's own exit button.
	Callback<> UpdateStatEvent;

private:
	void UpdateStatGraph();
	void PrepareCard();
	void SaveLearnStat(GameData::StatType type);
	void OnResetButton();

	Record<DBCharacter> _character;
	/// In the order in which they were picked.
	std::vector<GameData::StatType> _learnStatCards;
	CardOffer _cards;
	Errand _learning;
	Surroundings _around;
};

} // namespace Tavro
