#include "LeagueRankingPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Rankings/RankRewardListPopup.h"
#include "Client/UI/Rankings/RankingElem.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Buttons/TaggedTabButton.h"
#include "Engine/UI/ScrollArea.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Ranks.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(LeagueRankingPopup, TavroPopup, Description, TabSection, Context, NoElemAlert, Prefab, MyRanking, TabAdventurer,
         TabFighter, TabStrategist, TabCollector, RewardButtonAdventurer, RewardButtonFighter, RewardButtonTactician,
         RewardButtonCollector, OnInfoButton, OnRankingReward)

static constexpr uint32_t MostRanks = 20;
static constexpr struct {
	RankType type;
	const char *word;
	Ref<TaggedTabButton> LeagueRankingPopup::*tab;
	Ref<Object> LeagueRankingPopup::*rewardButton;
} rankings[] = {
    {Rank_Adventurer, "adventurer", &LeagueRankingPopup::TabAdventurer, &LeagueRankingPopup::RewardButtonAdventurer},
    {Rank_Fighter, "fighter", &LeagueRankingPopup::TabFighter, &LeagueRankingPopup::RewardButtonFighter},
    {Rank_Strategist, "strategist", &LeagueRankingPopup::TabStrategist, &LeagueRankingPopup::RewardButtonTactician},
    {Rank_Collector, "collector", &LeagueRankingPopup::TabCollector, &LeagueRankingPopup::RewardButtonCollector},
};

std::string LeagueRankingPopup::TextOf(RankType type, std::string_view keyFormat)
{
	for(const auto &ranking : rankings)
		if(ranking.type == type)
			return Lang(TavroString::Format(keyFormat, ranking.word));
	return {};
}

void LeagueRankingPopup::OnCreate()
{
	TavroPopup::OnCreate();
	SoundManager::Instance().PlaySound("Snd_UI_List_Rank");
}

void LeagueRankingPopup::Invalidate()
{
	const Record<DBLeague> league = UserManager::Instance()->CurrentLeague;
	_mainServer = !league || league->Dbid().empty();
	SetActive(TabSection, _mainServer);
	for(const auto &ranking : rankings)
		Fill(this->*ranking.tab, TextOf(ranking.type, "lang.league.{0}"), nullptr,
		     Callback<bool>(this, [this, type = ranking.type](bool on) {
			     if(on && type != _currentType)
				     ShowType(type);
		     }));
	ShowType(Rank_Adventurer);
	if(_mainServer)
		return;
	const auto *schedule = GameDataManager::GetData<LeagueScheduleInfoSpec>(league->Uid());
	SetTitleText(schedule ? schedule->Desc() : "");
	CancelInvoke(&LeagueRankingPopup::ShowNextReward);
	ShowNextReward();
}

void LeagueRankingPopup::ShowNextReward()
{
	const Record<DBLeague> league = UserManager::Instance()->CurrentLeague;
	const auto next = league ? GetNextSettlement(*league, TavroTime::UtcNowULong()) : std::nullopt;
	SetText(Description,
	        next ? Lang("lang.league.desc.reward.left.time", next->Number, TextDataManager::SimpleLeftTime(next->Timestamp))
	             : "");
	if(next)
		InvokeAfter(&LeagueRankingPopup::ShowNextReward, 1);
}

void LeagueRankingPopup::ShowType(RankType type)
{
	_currentType = type;
	SetTitleText(TextOf(type, "lang.league.{0}.ranking"));
	SetText(Description, TextOf(type, "lang.league.desc.{0}.info"));
	// Until the answer is there, nothing of another ranking stands under this title.
	_list.Clear(Prefab);
	SetActive(MyRanking, false);
	SetActive(NoElemAlert, false);
	for(const auto &ranking : rankings)
		SetActive(this->*ranking.rewardButton, ranking.type == type);
	RefreshList();
}

void LeagueRankingPopup::RefreshList()
{
	auto request = OwnRequest<Protocol::ReqRankList>();
	request.SetRankType(_currentType);
	request.SetStartRank(1);
	request.SetEndRank(MostRanks);
	const auto show = [this, type = _currentType](const Protocol::ResRankList &answer) {
		if(type == _currentType)
			OnRankList(answer);
	};
	// No errand: the tab that was chosen last must be asked for, also while another is under way.
	NetworkManager::Instance().SendRequest(request, HttpConnectionHandler::OnResponseDelegate<Protocol::ResRankList>(this, show));
}

void LeagueRankingPopup::ShowRows(auto &rankers, auto *mine, uint32_t total)
{
	SetActive(NoElemAlert, rankers.empty());
	SetActive(MyRanking, true);
	if(mine)
		Fill(MyRanking, mine, total, false);
	else if(MyRanking)
		MyRanking->Clear();
	_list.Clear(Prefab);
	for(auto &ranker : rankers)
		Fill(_list.Add(Prefab, Context), &ranker, total, mine && ranker.Rank() == mine->Rank());
}

void LeagueRankingPopup::OnRankList(const Protocol::ResRankList &answer)
{
	_rankList = std::make_shared<Protocol::ResRankList>(answer);
	if(_currentType == Rank_Adventurer)
		ShowRows(*_rankList->MutablePartyRanks(), answer.HasMyPartyRank() ? _rankList->MutableMyPartyRank() : nullptr,
		         answer.TotalRankerCount());
	else
		ShowRows(answer.CharacterRanks(), answer.HasMyCharacterRank() ? &answer.MyCharacterRank() : nullptr,
		         answer.TotalRankerCount());
	Context.If([](Object &rows) { rows.Above<ScrollArea>().If([](ScrollArea &view) { view.SetVerticalPosition(1); }); });
}

void LeagueRankingPopup::OnInfoButton()
{
	UIManager::Instance()->ShowHelpPopup(Lang("lang.common.help.info"), _mainServer
	                                                                        ? TextOf(_currentType, "lang.adventure.desc.{0}.info")
	                                                                        : Lang("lang.adventure.desc.league.info"));
}

void LeagueRankingPopup::OnRankingReward()
{
	if(_mainServer)
		PopUp<MainRankRewardInfoPopup>(_currentType);
	else if(_rankList)
		PopUp<LeagueRankRewardInfoPopup>(*_rankList);
}

} // namespace Tavro
