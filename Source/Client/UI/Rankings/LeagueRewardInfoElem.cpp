#include "LeagueRewardInfoElem.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Screens/OwnRequest.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(LeagueRewardInfoElem, Component, Emblem, Title, Ranking, Reward, SelectCover, DimmedCover, MeTag, OnReward)

void LeagueRewardInfoElem::ShowGrade(const std::string &name, const std::string &rankIcon, const std::string &band)
{
	_rankingInfoSpec = nullptr;
	Tavro::SetEnabled(DimmedCover, false);
	Tavro::SetEnabled(SelectCover, false);
	SetActive(MeTag, false);
	SetText(Title, name);
	SetIcon(Emblem, rankIcon.empty() ? "Icon_rank01" : rankIcon);
	SetText(Ranking, band);
}

void LeagueRewardInfoElem::MarkAsMine(bool withCover)
{
	Tavro::SetEnabled(SelectCover, withCover);
	SetActive(MeTag, true);
}

void LeagueRewardInfoElem::Invalidate(const LeagueRewardInfoSpec &spec)
{
	ShowGrade(spec.Name(), spec.RankIcon(), TextDataManager::RankTypeToString(spec.RankGradeType()));
	Fill(Reward, spec.ThirdRewardItemUid());
}

void LeagueRewardInfoElem::Invalidate(const LeagueRewardInfoSpec &spec, int selectIndex, int currentIndex,
                                      const Protocol::ResRankList &rank)
{
	Invalidate(spec);
	if(selectIndex == 0 || selectIndex == 1)
		Fill(Reward, selectIndex ? spec.SecondRewardItemUid() : spec.FirstRewardItemUid());
	if(selectIndex > currentIndex || !rank.HasMyPartyRank() ||
	   MyRankGrade(rank.MyPartyRank().Rank(), rank.TotalRankerCount()) != spec.RankGradeType())
		return;
	MarkAsMine(selectIndex == currentIndex);
	Reward.If([=](RewardSlot &slot) { slot.SetCheck(selectIndex < currentIndex); });
}

void LeagueRewardInfoElem::Invalidate(const RankingInfoSpec &spec, Record<DBRankReward> reward, RankGradeType maxGrade)
{
	ShowGrade(spec.Name(), spec.RankIcon(), TextDataManager::RankTypeToString(spec.RankGradeType()));
	_rankingInfoSpec = &spec;
	_rankReward = std::move(reward);
	_maxGrade = maxGrade;
	const bool isEarned = maxGrade != RankGrade_None && spec.RankGradeType() >= maxGrade;
	const bool isReceived = isEarned && _rankReward && std::ranges::count(_rankReward->RewardUids(), spec.Uid());
	Tavro::SetEnabled(DimmedCover, isReceived);
	if(!Reward)
		return;
	Reward->SetBlueGem(spec.BlueGemReward());
	Reward->SetCheck(isReceived);
	Reward->ShowRedDot(isEarned && !isReceived);
	if(isEarned && !isReceived)
		Reward->SetCallback({this, [this] { OnReward(); }});
	else
		Reward->SetCallback({});
}

void LeagueRewardInfoElem::OnReward()
{
	if(!_rankingInfoSpec || !_rankReward)
		return;
	auto request = OwnRequest<Protocol::ReqRankReward>();
	request.SetRankGrade(_rankingInfoSpec->RankGradeType());
	request.SetRankRewardId(_rankReward->Dbid());
	_claim.Send(request, [this, spec = _rankingInfoSpec](const Protocol::ResRankReward &answer) {
		UIManager::Instance()->ShowToastPopup(answer.ResourceChange());
		Invalidate(*spec, std::make_shared<DBRankReward>(answer.RankReward()), _maxGrade);
	});
}

void LeagueRewardInfoElem::ShowScoreGrade(const auto &spec, bool isMine)
{
	ShowGrade(spec.Name(), spec.RankIcon(), spec.Desc());
	Fill(Reward, spec.RewardType(), spec.RewardValue(), false);
	if(isMine)
		MarkAsMine(true);
}

void LeagueRewardInfoElem::Invalidate(const WorldBossRankRewardInfoSpec &spec, const Protocol::ResRankList &rank)
{
	ShowScoreGrade(spec, rank.HasMyCharacterRank() &&
	                         WorldBossRankGrade(rank.MyCharacterRank().Rank(), rank.TotalRankerCount()) == spec.RankGradeType());
}

void LeagueRewardInfoElem::Invalidate(const ArenaRankRewardInfoSpec &spec, const Protocol::ArenaRank *myRank,
                                      uint32_t totalRanker)
{
	ShowScoreGrade(spec, myRank && !UserManager::Instance()->IsArenaBetaSeason() &&
	                         ArenaRankGrade(myRank->Rank(), totalRanker) == spec.RankGradeType());
}

} // namespace Tavro
