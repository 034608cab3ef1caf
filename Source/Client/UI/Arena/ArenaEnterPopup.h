#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

namespace Protocol {
class ResArenaInfo;
class ResArenaMatch;
} // namespace Protocol
class ArenaRankingElem;
class CharacterBackground;

/// Shows the player and the matched opponent, and starts the duel.
class ArenaMatchingView : public TavroView {
public:
	void Describe(Description &d) override;

	using TavroView::Invalidate;
	/// `onClose` runs when the player cancels.
	void Invalidate(const Protocol::ResArenaMatch &match, Callback<> onClose);
	using TavroView::Show;
	void Show() override;
	void OnClickBackButton();
	void OnClickOpponentInfoButton();
	void OnClickArenaButton();
	void OnClickAttackCombatSettingButton();

	Ref<ArenaRankingElem> MyCharacterView, OpponentCharacterView;

private:
	/// Empty once the duel is paid.
	std::string _dungeonKey;
	Callback<> _onCloseCallback;
	Errand _start;
};

/// The arena's main popup: the player's rank, the remaining tickets, and buttons to the other arena screens.
class ArenaEnterPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }

	void Invalidate(const Protocol::ResArenaInfo &answer);
	void Invalidate() override;
	static int MaxChance();
	/// Also handles the back key: while an opponent is shown, it only asks to cancel the match.
	void OnClickClose() override;
	void OnClickArenaButton();
	/// Says why not, or offers further duels for gems.
	void OnClickDisabledArenaButton();
	void OnClickBattleRecordButton();
	void OnClickDefenceCombatSettingButton();
	void OnClickHallOfHonorButton();
	void OnClickCharacter();
	void OnClickInfoButton();

	Ref<ArenaMatchingView> MatchingView;
	Ref<CharacterBackground> ArenaBackground;
	Ref<ArenaRankingElem> ArenaRankingView;
	Ref<TavroText> ChanceCountLabel, ChanceChargeTimeLabel;
	Ref<TavroButton> StartArenaButton;
	Ref<Object> BetaSeasonGuide, PartyJoinGuide;

private:
	void InvalidateChanceCount();

	/// As it was when the popup opened: the past duels, and how many are ranked.
	Record<Protocol::ResArenaInfo> _info;
	bool _partyBlock = false;
	Errand _errand;
	Surroundings _around;
};

} // namespace Tavro
