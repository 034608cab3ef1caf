#include "ArenaBattleRecordPopup.h"

#include "Client/UI/Rankings/ArenaRankingElem.h"
#include "Client/UI/Rankings/ArenaRankingPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaBattleRecordElem, Component, ArenaRankingView, BattleResult, WinRankingPointDelta, LoseRankingPointDelta,
         BattleRecordTime)
DESCRIBE(ArenaBattleRecordPopup, TavroPopup, Prefab, NoHistoryMessage, OnClickInfoButton)

void ArenaBattleRecordElem::Invalidate(const Protocol::ArenaHistory &history)
{
	const DBArenaHistory &duel = history.ArenaHistory_();
	Fill(ArenaRankingView, duel, history.HistoryCharacter());
	SetSprite(BattleResult, GetBattleResultIconName(duel.Position(), duel.Result()));
	SetRankingPointDelta(duel.RankingPointDelta());
	SetBattleRecordTime(duel.BattleTimestamp());
}

std::string ArenaBattleRecordElem::GetBattleResultIconName(std::string_view position, std::string_view result)
{
	return std::string(position == "offence" ? "icon_attack" : "icon_defense") + (result == "win" ? "Success" : "Failure");
}

void ArenaBattleRecordElem::SetRankingPointDelta(int rpDelta)
{
	SetText(WinRankingPointDelta, rpDelta >= 0 ? "+" + std::to_string(rpDelta) : "");
	SetText(LoseRankingPointDelta, rpDelta < 0 ? std::to_string(rpDelta) : "");
}

void ArenaBattleRecordElem::SetBattleRecordTime(uint64_t battleTimestamp)
{
	const uint64_t hours = ElapsedMs(TavroTime::UtcNowULong(), battleTimestamp) / (3600 * 1000);
	SetText(BattleRecordTime, !hours       ? Lang("lang.party.status.user.justnow")
	                          : hours < 24 ? Lang("lang.mail.receive.time.hr", hours)
	                                       : Lang("lang.mail.receive.time.day", hours / 24));
}

void ArenaBattleRecordPopup::OnCreate()
{
	TavroPopup::OnCreate();
	InvokeRepeating(&ArenaBattleRecordPopup::ShowSeason, 1, 1);
	InvokeRepeating(&ArenaBattleRecordPopup::RenewSeason, 30, 30);
}

void ArenaBattleRecordPopup::ShowSeason()
{
	SetSubTitleText(ArenaRankingPopup::GetArenaSeasonGuideText());
}

void ArenaBattleRecordPopup::RenewSeason()
{
	if(!ArenaRankingPopup::IsSeasonOver())
		return;
	// Only once, since the next one may not begin for a while.
	CancelInvoke(&ArenaBattleRecordPopup::RenewSeason);
	_renewal.Send(OwnRequest<Protocol::ReqArenaInfo>(),
	              [this](const Protocol::ResArenaInfo &answer) { Invalidate(answer.ArenaHistories()); });
}

void ArenaBattleRecordPopup::Invalidate(const google::protobuf::RepeatedPtrField<Protocol::ArenaHistory> &histories)
{
	ShowSeason();
	_rows.Clear(Prefab);
	for(const Protocol::ArenaHistory &history : histories)
		if(history.has_arenahistory() && _rows.size() < MostRows)
			Fill(_rows.Add(Prefab), history);
	SetActive(NoHistoryMessage, _rows.empty());
}

void ArenaBattleRecordPopup::OnClickInfoButton()
{
	ShowHelp("lang.arena.desc.combat.info");
}

} // namespace Tavro
