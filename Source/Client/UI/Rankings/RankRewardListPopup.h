#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

namespace GameData {
enum RankType : int;
}
namespace Protocol {
class ArenaRank;
class ResRankList;
} // namespace Protocol
class CheckedTabButton;
class LeagueRewardInfoElem;

/// What the grades of a ranking get, one row each. Each ranking has its own kind.
class RankRewardListPopup : public TavroPopup {
public:
	void Describe(Tavro::Description &d) override;

	Ref<TavroText> Description;
	Ref<Object> Context, WarningMessage;
	Ref<LeagueRewardInfoElem> Prefab;

protected:
	/// Fills a row from each record and `about`.
	void ShowRows(const auto &specs, const auto &...about);

private:
	Rows<LeagueRewardInfoElem> _list;
};

/// What a league pays at its end, for who thinks of joining it.
class LeagueRewardInfoPopup : public RankRewardListPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const std::string &leagueId);
};

/// The three payments of the player's league, each on a tab.
class LeagueRankRewardInfoPopup : public RankRewardListPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const Protocol::ResRankList &rank);
	void RefreshLeagueList();

	Ref<CheckedTabButton> TabFirst, TabSecond, TabThird;

private:
	/// The payment that is shown, and the next to be made: 3 after the last.
	int _selectIndex = 0, _currentIndex = 0;
	Record<Protocol::ResRankList> _rank;
};

/// The rewards of one of the main server's rankings; those that were earned are taken here.
class MainRankRewardInfoPopup : public RankRewardListPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(GameData::RankType type);
};

class WorldBossRewardInfoPopup : public RankRewardListPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const Protocol::ResRankList &rank);
};

class ArenaRankRewardInfoPopup : public RankRewardListPopup {
public:
	void Describe(Tavro::Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const Protocol::ArenaRank *myRank, uint32_t totalRanker);
};

} // namespace Tavro
