#include "ArenaRankingPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Rankings/ArenaRankingElem.h"
#include "Client/UI/Rankings/RankRewardListPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/AdvancedToggleGroup.h"
#include "Client/UI/Widgets/Buttons/SubMenuButton.h"
#include "Rules/Ranks.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaRankingCell, Component, ArenaRanking, MyRankBg)
DESCRIBE(ArenaRankingScrollView, RecyclingList)
DESCRIBE(ArenaRankingPopup, TavroPopup, ScrollView, RankingTab, NoElemAlert, MyRanking, ShowRewardButton, OnInfoButton,
         OnRankingReward)

static bool IsMine(const Protocol::ArenaRank &rank)
{
	return UserManager::Instance()->IsMe(rank.RankCharacter().Dbid());
}

void ArenaRankingCell::UpdateContent(const ArenaRankingData &rank)
{
	Fill(ArenaRanking, *rank, 0, false);
	SetActive(MyRankBg, IsMine(*rank));
}

void ArenaRankingPopup::OnCreate()
{
	TavroPopup::OnCreate();
	if(RankingTab)
		RankingTab->OnToggled = {this, [this](int, Toggle &) { GenerateCells(); }};
	SoundManager::Instance().PlaySound("Snd_UI_List_Rank");
	InvokeRepeating(&ArenaRankingPopup::ShowSeason, 1, 1);
	InvokeRepeating(&ArenaRankingPopup::RenewSeason, 30, 30);
}

void ArenaRankingPopup::ShowSeason()
{
	SetSubTitleText(GetArenaSeasonGuideText());
}

void ArenaRankingPopup::RenewSeason()
{
	if(!IsSeasonOver())
		return;
	// Only once, since the next one may not begin for a while.
	CancelInvoke(&ArenaRankingPopup::RenewSeason);
	_renewal.Send(OwnRequest<Protocol::ReqArenaInfo>(), [this](const auto &) {
		_renewal.Send(OwnRequest<Protocol::ReqArenaRanking>(),
		              [this](const Protocol::ResArenaRanking &ranking) { Invalidate(ranking); });
	});
}

void ArenaRankingPopup::Invalidate(const Protocol::ResArenaRanking &answer)
{
	_resArenaRanking = std::make_shared<Protocol::ResArenaRanking>(answer);
	const bool isBeta = UserManager::Instance()->IsArenaBetaSeason();
	ShowSeason();
	if(answer.HasMyInfo())
		Fill(MyRanking, answer.MyInfo(), answer.TotalRankerCount(), isBeta);
	else if(MyRanking)
		MyRanking->Clear();
	ShowRewardButton.If([&](SubMenuButton &button) { button.ShowRedDot(!isBeta && answer.MyInfo().Rank()); });
	GenerateCells();
}

ArenaRankingType ArenaRankingPopup::SelectedRankingTab() const
{
	return RankingTab && RankingTab->SelectedIndex() == 0 ? ArenaRankingType::MyRanks : ArenaRankingType::TopRanks;
}

void ArenaRankingPopup::GenerateCells()
{
	const bool isAroundMe = SelectedRankingTab() == ArenaRankingType::MyRanks;
	std::vector<ArenaRankingData> ranks;
	int own = 0;
	if(_resArenaRanking && !UserManager::Instance()->IsArenaBetaSeason())
		for(const Protocol::ArenaRank &rank : isAroundMe ? _resArenaRanking->MyRanks() : _resArenaRanking->TopRanks()) {
			if(IsMine(rank))
				own = int(ranks.size());
			ranks.emplace_back(_resArenaRanking, &rank);
		}
	SetActive(NoElemAlert, ranks.empty());
	if(!ScrollView)
		return;
	ScrollView->UpdateContents(std::move(ranks));
	if(ScrollView->DataCount())
		ScrollView->JumpTo(isAroundMe ? own : 0, isAroundMe ? .5f : 0);
}

std::string ArenaRankingPopup::GetArenaSeasonGuideText()
{
	const Record<DBArenaInfo> arena = UserManager::Instance()->MyArenaInfo;
	if(!arena)
		return {};
	return Lang(IsArenaBeta(arena.get()) ? "lang.arena.desc.beta.ranking.short.info" : "lang.arena.desc.ranking.short.info",
	            GetArenaDaysLeft(*arena));
}

bool ArenaRankingPopup::IsSeasonOver()
{
	const Record<DBArenaInfo> arena = UserManager::Instance()->MyArenaInfo;
	return arena && !GetArenaDaysLeft(*arena);
}

void ArenaRankingPopup::OnInfoButton()
{
	ShowHelp("lang.arena.desc.ranking.info");
}

void ArenaRankingPopup::OnRankingReward()
{
	if(const auto &answer = _resArenaRanking)
		PopUp<ArenaRankRewardInfoPopup>(answer->HasMyInfo() ? &answer->MyInfo() : nullptr, answer->TotalRankerCount());
}

} // namespace Tavro
