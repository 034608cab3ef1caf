#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/UI/CellList.h"

namespace Tavro {

namespace Protocol {
class ArenaRank;
class ResArenaRanking;
} // namespace Protocol
class AdvancedToggleGroup;
class ArenaRankingElem;
class SubMenuButton;

/// Keeps the answer that it is a part of.
using ArenaRankingData = std::shared_ptr<const Protocol::ArenaRank>;
/// The tabs.
NAMED_ENUM(ArenaRankingType, MyRanks = 0, TopRanks = 1)

class ArenaRankingCell : public Cell<ArenaRankingData> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const ArenaRankingData &rank) override;

	Ref<ArenaRankingElem> ArenaRanking;
	/// Behind the player's own line.
	Ref<Object> MyRankBg;
};

class ArenaRankingScrollView : public CellList<ArenaRankingData> {
public:
	void Describe(Description &d) override;
};

/// The arena ranking: the players around one's own rank, and the top. Nobody is ranked in the pre-season.
class ArenaRankingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	using TavroPopup::Invalidate;
	void Invalidate(const Protocol::ResArenaRanking &answer);
	ArenaRankingType SelectedRankingTab() const;
	void OnInfoButton();
	void OnRankingReward();
	/// How long the season lasts, or the trial before it. Empty for who never was in the arena.
	static std::string GetArenaSeasonGuideText();
	static bool IsSeasonOver();

	Ref<ArenaRankingScrollView> ScrollView;
	Ref<AdvancedToggleGroup> RankingTab;
	Ref<Object> NoElemAlert;
	Ref<ArenaRankingElem> MyRanking;
	Ref<SubMenuButton> ShowRewardButton;

private:
	void ShowSeason();
	void RenewSeason();
	void GenerateCells();

	Record<Protocol::ResArenaRanking> _resArenaRanking;
	Errand _renewal;
};

} // namespace Tavro
