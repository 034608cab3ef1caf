/*
 * Requests the world boss ranking and shows it in a recycling list, with the player's own row
 * apart from it. Invalidate sends the request, OnRankList stores the answer and tells the list how
 * many rows there are, and the list calls OnFillScrollView for the rows it needs. _rankList is the
 * state these steps share, and the reward popup is opened with it too.
 */
#include "WorldBossRankingPopup.h"

#include "Client/Managers/SoundManager.h"
#include "Client/UI/Rankings/RankRewardListPopup.h"
#include "Client/UI/Rankings/RankingElem.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/UI/RecyclingList.h"
#include "HttpConnection/NetworkManager.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(WorldBossRankingPopup, TavroPopup, NoElemAlert, MyRanking, ScrollView, OnInfoButton, OnRankingReward)

static constexpr uint32_t MostBossRanks = 200;

void WorldBossRankingPopup::OnCreate()
{
	TavroPopup::OnCreate();
	SoundManager::Instance().PlaySound("Snd_UI_List_Rank");
	// Has to be set before the first answer arrives, as the list fills its rows through this
	// callback.
	if(ScrollView)
		ScrollView->FillRow = {this, [this](int index, Object &cell) { OnFillScrollView(index, cell); }};
}

void WorldBossRankingPopup::Invalidate()
{
	// The own row stays hidden until the answer comes, so that no unfilled row is seen.
	SetActive(MyRanking, false);
	auto request = OwnRequest<Protocol::ReqRankList>();
	request.SetRankType(GameData::Rank_Boss);
	request.SetStartRank(1);
	request.SetEndRank(MostBossRanks);
	_request.Send(request, [this](const Protocol::ResRankList &answer) { OnRankList(answer); });
}

void WorldBossRankingPopup::OnRankList(const Protocol::ResRankList &answer)
{
	// Stored before the list is shown, because OnFillScrollView reads its rows from here.
	_rankList = std::make_shared<Protocol::ResRankList>(answer);
	SetActive(NoElemAlert, answer.CharacterRanks().empty());
	SetActive(MyRanking, true);
	// Null for a player without a rank, which makes the row show a dash. The last argument is
	// false because this row needs no highlight to be told from others.
	Fill(MyRanking, answer.HasMyCharacterRank() ? &answer.MyCharacterRank() : nullptr, answer.TotalRankerCount(), false);
	ScrollView.If([&](RecyclingList &list) { list.Show(answer.CharacterRanks().size(), 0); });
}

void WorldBossRankingPopup::OnFillScrollView(int index, Object &cell)
{
	const Protocol::RankerCharacter &ranker = _rankList->CharacterRanks()[index];
	// The player's line in the list is recognised by its rank; without an own rank none is
	// highlighted.
	const bool isMine = _rankList->HasMyCharacterRank() && ranker.Rank() == _rankList->MyCharacterRank().Rank();
	Fill(cell.Get<RankingElem>(), &ranker, _rankList->TotalRankerCount(), isMine);
}

void WorldBossRankingPopup::OnInfoButton()
{
	ShowHelp("lang.worldboss.desc.ranking.info");
}

void WorldBossRankingPopup::OnRankingReward()
{
	// The button also works before the answer is there: the popup then gets an empty ranking.
	PopUp<WorldBossRewardInfoPopup>(_rankList ? *_rankList : Protocol::ResRankList::default_instance());
}

} // namespace Tavro
