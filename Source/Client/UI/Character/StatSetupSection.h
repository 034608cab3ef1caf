#pragma once

#include "Client/UI/Character/CharacterStatViewer.h"
#include "Client/UI/Character/StatCard.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class CurrencyButton;
class TavroButton;
class TavroPolygon;

/// The talent tab: for each unspent point the player picks one of three stat cards. The picks stay local until the player
/// confirms them, all in one request.
class StatSetupSection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }

	/// Redraws the tab and drops the unconfirmed picks.
	void Invalidate();
	void OnLearnButton();
	void OnRefreshButton() { Invalidate(); }
	void OnLearnButtonDisabled();
	void OnCancelButtonDisabled() { OnLearnButtonDisabled(); }
	void OnInfoButton();
	void OnExitButton();

	Ref<TavroPolygon> Graph;
	/// One caption per axis of the graph.
	std::vector<Ref<StatTag>> StatCaptions;
	Ref<CharacterStatViewer> StatViewer;
	Ref<Animator> CardAnimator;
	std::vector<Ref<Object>> Nodes;
	Ref<Tavro::StatCard> StatCard;
	/// Shown while no cards are offered.
	Ref<Object> NoCards;
	Ref<TavroText> SelectCompleteMessage, Points;
	Ref<CurrencyButton> ResetButton;
	Ref<TavroButton> CancelButton, LearnButton;
	/// Called when the exit button is pressed.
	Callback<> UpdateStatEvent;

private:
	void FollowLevel();
	void UpdateStatGraph();
	void PrepareCard();
	void SaveLearnStat(GameData::StatType type);
	void OnResetButton();

	Record<DBCharacter> _character;
	/// The unconfirmed picks, in the order in which they were made.
	std::vector<GameData::StatType> _learnStatCards;
	CardOffer _cards;
	Errand _learning;
	Surroundings _around;
};

} // namespace Tavro
