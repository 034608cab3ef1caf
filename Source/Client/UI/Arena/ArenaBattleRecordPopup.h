#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"

namespace google::protobuf {
template <class T> class RepeatedPtrField;
}

namespace Tavro {

namespace Protocol {
class ArenaHistory;
}
class ArenaRankingElem;

/// One past duel: against whom, who attacked, how it went and how long ago.
class ArenaBattleRecordElem : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const Protocol::ArenaHistory &history);
	static std::string GetBattleResultIconName(std::string_view position, std::string_view result);
	void SetRankingPointDelta(int rpDelta);
	void SetBattleRecordTime(uint64_t battleTimestamp);

	Ref<ArenaRankingElem> ArenaRankingView;
	Ref<TavroImage> BattleResult;
	Ref<TavroText> WinRankingPointDelta, LoseRankingPointDelta, BattleRecordTime;
};

/// The player's last duels, including those against the player's defence.
class ArenaBattleRecordPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	using TavroPopup::Invalidate;
	void Invalidate(const google::protobuf::RepeatedPtrField<Protocol::ArenaHistory> &histories);
	void OnClickInfoButton();

	Ref<ArenaBattleRecordElem> Prefab;
	Ref<Object> NoHistoryMessage;

private:
	static constexpr size_t MostRows = 30;

	void ShowSeason();
	void RenewSeason();

	Rows<ArenaBattleRecordElem> _rows;
	Errand _renewal;
};

} // namespace Tavro
