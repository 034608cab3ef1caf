#include "ArenaRankingElem.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Arena/ArenaPartyDetailPopup.h"
#include "Client/UI/Character/UidCharacterView.h"
#include "Client/UI/Rankings/RankingElem.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Ranks.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaRankingElem, Component, CharacterView, NickName, CombatPoint, RankingTitleLabel, RankingLabel, RankingPointLabel,
         RankingRatioLabel, RankingIcon, RankingGroup, UseRankingIcon, OnClickDetailInfoButton)

void ArenaRankingElem::Invalidate(const DBArenaInfo &info, const DBCharacter *character, uint32_t total)
{
	InvalidateInner(info.Rank(), info.RankingPoint(), character, total);
}

void ArenaRankingElem::Invalidate(Record<Protocol::ArenaTarget> target)
{
	if(!target)
		return;
	Invalidate(target->ArenaInfo(), &target->Character(), 0);
	_arenaTarget = std::move(target);
}

void ArenaRankingElem::Invalidate(const Protocol::ArenaRank &rank, uint32_t total, bool isBetaSeason)
{
	InvalidateInner(isBetaSeason ? 0 : rank.Rank(), rank.RankingPoint(), &rank.RankCharacter(), total);
}

void ArenaRankingElem::Invalidate(const DBArenaHistory &history, const DBCharacter &character)
{
	InvalidateInner(0, history.RankingPoint(), &character, 0);
}

void ArenaRankingElem::Clear()
{
	for(const auto &label : {NickName, CombatPoint, RankingRatioLabel})
		SetText(label, "");
	for(const auto &label : {RankingPointLabel, RankingLabel, RankingTitleLabel})
		SetText(label, "-");
	ShowRankingGroup(false);
	Tavro::SetEnabled(RankingIcon, false);
	CharacterView.If([](UidCharacterView &card) { card.Clear(); });
	_arenaTarget = nullptr;
	_characterId.clear();
}

void ArenaRankingElem::ShowRankingGroup(bool show)
{
	SetActive(RankingGroup, show);
}

void ArenaRankingElem::InvalidateInner(int64_t rank, int64_t rankingPoint, const DBCharacter *character, uint32_t total)
{
	Clear();
	ShowRankingGroup(rank > 0);
	SetText(RankingPointLabel, std::to_string(rankingPoint));
	SetRanking(uint32_t(std::max<int64_t>(rank, 0)), total);
	if(!character)
		return;
	_characterId = character->Dbid();
	CharacterView.If([=](UidCharacterView &card) { card.BindUnit(character->Uid(), character->Grade(), character->Level()); });
	SetText(CombatPoint, std::to_string(character->CombatPoint()));
	SetText(NickName, character->Nickname());
}

void ArenaRankingElem::SetRanking(uint32_t rank, uint32_t total)
{
	const std::string medal = UseRankingIcon ? GetRankIconName(rank) : "";
	if(!medal.empty())
		SetIcon(RankingIcon, medal);
	SetText(RankingLabel,
	        medal.empty() ? TavroString::Format(RankingLabelFormat.empty() ? "{0}" : RankingLabelFormat, rank) : "");
	SetText(RankingRatioLabel, GetTopPercentText(total ? rank : 0, total));
	if(RankingTitleLabel)
		RankingTitleLabel->SetText(GetArenaRankTitle(rank, total));
}

void ArenaRankingElem::OnClickDetailInfoButton()
{
	if(_arenaTarget)
		PopUp<ArenaPartyDetailPopup>(*_arenaTarget);
	else if(!_characterId.empty()) {
		// No errand: `UserManager` opens the profile itself.
		UserManager::Instance()->RequestCharacterInfo(_characterId);
	}
}

} // namespace Tavro
