/*
 * Fills one shared list of reward rows for several kinds of ranking. Each popup finds its reward
 * table and whatever tells the player's own standing, then hands both to ShowRows, which passes
 * them to LeagueRewardInfoElem::Invalidate for every record. The popup for the player's league
 * also keeps the ranking it was given and the chosen tab, because it draws its rows anew when the
 * tab changes. Popups whose league or reward record is missing close instead of showing an empty
 * list.
 */
#include "RankRewardListPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rankings/ArenaRankingPopup.h"
#include "Client/UI/Rankings/LeagueRankingPopup.h"
#include "Client/UI/Rankings/LeagueRewardInfoElem.h"
#include "Client/UI/Rankings/LeagueRewardReceivePopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Buttons/CheckedTabButton.h"
#include "Rules/Instances.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(RankRewardListPopup, TavroPopup, Description, Context, WarningMessage, Prefab)
DESCRIBE(LeagueRewardInfoPopup, RankRewardListPopup)
DESCRIBE(LeagueRankRewardInfoPopup, RankRewardListPopup, TabFirst, TabSecond, TabThird)
DESCRIBE(MainRankRewardInfoPopup, RankRewardListPopup)
DESCRIBE(WorldBossRewardInfoPopup, RankRewardListPopup)
DESCRIBE(ArenaRankRewardInfoPopup, RankRewardListPopup)

static uint64_t DaysSince(uint64_t timestamp)
{
	// Integer division drops the unfinished day: 36 hours are 129,600,000 ms, which gives 1.
	return ElapsedMs(TavroTime::UtcNowULong(), timestamp) / (24 * 3600 * 1000);
}

// Null for a missing league as well as for one whose uid has no schedule, so callers need a single
// check.
static const LeagueScheduleInfoSpec *ScheduleOf(const Record<DBLeague> &league)
{
	return league ? GameDataManager::GetData<LeagueScheduleInfoSpec>(league->Uid()) : nullptr;
}

// The types in `about` choose the overload of the row's Invalidate: none for a league's end, two
// indices and a ranking for one payment. A new combination needs a matching overload there. As the
// template is defined here, its callers belong here too.
void RankRewardListPopup::ShowRows(const auto &specs, const auto &...about)
{
	_list.Rebuild(
	    Prefab, specs, [&](LeagueRewardInfoElem &row, const auto *spec) { row.Invalidate(*spec, about...); }, Context);
	SetActive(WarningMessage, _list.empty());
}

void LeagueRewardInfoPopup::Invalidate(const std::string &leagueId)
{
	const auto *schedule = ScheduleOf(UserManager::Instance()->GetLeague(leagueId));
	if(!schedule)
		return Close();
	ShowRows(GetLeagueRewards(*schedule));
}

void LeagueRankRewardInfoPopup::Invalidate(const Protocol::ResRankList &rank)
{
	const Record<DBLeague> league = UserManager::Instance()->CurrentLeague;
	if(!league || league->Dbid().empty())
		return Close();
	// A copy, because the tabs draw from it long after the caller's reference may be gone.
	_rank = std::make_shared<Protocol::ResRankList>(rank);
	const std::optional<Settlement> next = GetNextSettlement(*league, TavroTime::UtcNowULong());
	_selectIndex = 0;
	// Settlement numbers start at 1 and the tabs at 0: number 2 gives index 1, the day 10 tab.
	// Without a next settlement the index is 3, which equals no tab.
	_currentIndex = next ? next->Number - 1 : 3;
	const std::array tabs = {TabFirst, TabSecond, TabThird};
	for(int index = 0; index < int(tabs.size()); ++index)
		tabs[index].If([&](CheckedTabButton &tab) {
			// The index is captured by value, since the loop variable is gone when the tab is
			// pressed. A tab that is switched off is ignored; the one switched on does the work.
			const auto show = [this, index](bool on) {
				if(!on)
					return;
				_selectIndex = index;
				RefreshLeagueList();
			};
			tab.Invalidate(Lang("lang.common.day", LeagueRewardReceivePopup::SequenceToDate(index)), {this, show});
			tab.Check(index == _currentIndex);
		});
	if(next)
		SetLang(Description, "lang.league.desc.progress.info", LeagueRewardReceivePopup::SequenceToDate(_currentIndex));
	else
		SetLang(Description, "lang.league.desc.progress.end", DaysSince(league->StartTimestamp()));
	// Draws the rows even if no tab has called back, as when _currentIndex is 3 and none is
	// checked; the first payment is then shown.
	RefreshLeagueList();
}

void LeagueRankRewardInfoPopup::RefreshLeagueList()
{
	const auto *schedule = ScheduleOf(UserManager::Instance()->CurrentLeague);
	// _rank is null until Invalidate has stored a ranking, and the league is looked up anew
	// because it may have changed since.
	if(!schedule || !_rank)
		return Close();
	ShowRows(GetLeagueRewards(*schedule), _selectIndex, _currentIndex, *_rank);
}

void MainRankRewardInfoPopup::Invalidate(RankType type)
{
	const RankRewardInfo *info = UserManager::Instance()->GetRankReward(type);
	if(!info)
		return Close();
	SetTitleText(LeagueRankingPopup::TextOf(type, "lang.league.{0}.reward"));
	SetLang(Description, "lang.league.top.ranking", TextDataManager::RankTypeToString(info->MaxGrade));
	// The rows get the claimable record and the best grade, which they need to tell what has been
	// earned.
	ShowRows(GetRankingRewards(type), info->Reward, info->MaxGrade);
}

void WorldBossRewardInfoPopup::Invalidate(const Protocol::ResRankList &rank)
{
	const auto &bosses = UserManager::Instance()->InstanceWorldBossList;
	// The day is taken from the first boss in the list; an empty list counts as day 1.
	SetLang(Description, "lang.worldboss.desc.ranking.short.info", bosses.empty() ? 1 : GetRankingDay(*bosses.front()));
	ShowRows(GameDataManager::GetDataList<WorldBossRankRewardInfoSpec>(), rank);
}

void ArenaRankRewardInfoPopup::Invalidate(const Protocol::ArenaRank *myRank, uint32_t totalRanker)
{
	SetTitleText(ArenaRankingPopup::GetArenaSeasonGuideText());
	ShowRows(GetArenaRewards(), myRank, totalRanker);
}

} // namespace Tavro
