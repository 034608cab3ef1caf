#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

namespace GameData {
enum RankType : int;
}
namespace Protocol {
class ResRankList;
}
class RankingElem;
class TaggedTabButton;

/// The best twenty, and the player's own place. A league ranks its parties; the main server has four rankings on tabs.
class LeagueRankingPopup : public TavroPopup {
public:
	void Describe(Tavro::Description &d) override;
	void OnCreate() override;

	void Invalidate() override;
	void RefreshList();
	void OnInfoButton();
	void OnRankingReward();
	/// The text of a key in which a ranking of the main server is named: "lang.league.{0}.reward". Empty for other rankings.
	static std::string TextOf(GameData::RankType type, std::string_view keyFormat);

	Ref<TavroText> Description;
	Ref<Object> TabSection, Context, NoElemAlert;
	Ref<RankingElem> Prefab, MyRanking;
	Ref<TaggedTabButton> TabAdventurer, TabFighter, TabStrategist, TabCollector;
	/// One for each ranking, each with a red dot of its own.
	Ref<Object> RewardButtonAdventurer, RewardButtonFighter, RewardButtonTactician, RewardButtonCollector;

private:
	void ShowNextReward();
	void ShowType(GameData::RankType type);
	void OnRankList(const Protocol::ResRankList &answer);
	void ShowRows(auto &rankers, auto *mine, uint32_t total);

	Rows<RankingElem> _list;
	bool _mainServer = false;
	GameData::RankType _currentType{};
	Record<Protocol::ResRankList> _rankList;
};

} // namespace Tavro
