#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

namespace Protocol {
class ResRankList;
}
class RankingElem;
class RecyclingList;

/// The two hundred who have hurt the world boss most, and the player's own place.
class WorldBossRankingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// Asks for the ranking.
	void Invalidate() override;
	void OnInfoButton();
	void OnRankingReward();

	Ref<Object> NoElemAlert;
	Ref<RankingElem> MyRanking;
	Ref<RecyclingList> ScrollView;

private:
	void OnRankList(const Protocol::ResRankList &answer);
	void OnFillScrollView(int index, Object &cell);

	Record<Protocol::ResRankList> _rankList;
	Errand _request;
};

} // namespace Tavro
