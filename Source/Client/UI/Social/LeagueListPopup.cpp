/*
 * Lists the running leagues and, once its start date has passed, the main server, and hands the
 * chosen id to the caller on OK. Each row is a clone of Prefab that reports its tap to
 * OnLeagueSelect, which moves the mark, remembers the id and shows the name and the end time. The
 * empty string stands for the main server throughout: as a key in _list, as the selection and as
 * the result.
 */
#include "LeagueListPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Rankings/RankRewardListPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Ranks.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(LeagueListElem, Component, SelectFrame, SelectBullet, Title, TimeRemain, OnClick)
DESCRIBE(LeagueListPopup, TavroPopup, SelectedLeague, ExpireTime, Context, NoElemWarning, RewardInfoButton, Prefab, OnShowReward,
         OnOk)

static const GameData::LeagueScheduleInfoSpec *ScheduleOf(const DBLeague &league)
{
	// Null when the league's Uid has no schedule. That is logged here, and the callers must check
	// for it before they use the description.
	const auto *schedule = GameDataManager::GetData<GameData::LeagueScheduleInfoSpec>(league.Uid());
	if(!schedule)
		TavroLog::LogError("Fail to get LeagueScheduleInfoSpec for Uid {0}", league.Uid());
	return schedule;
}

void LeagueListElem::Invalidate(Record<DBLeague> league, OnChosen callback)
{
	const auto *schedule = ScheduleOf(*league);
	const uint64_t end = league->EndTimestamp();
	// The overload for captions clears the league, the callback and the remaining time, so all
	// three have to be set after this call.
	if(schedule)
		Invalidate(schedule->Desc(), {});
	_league = std::move(league);
	_callback = std::move(callback);
	if(schedule)
		TimeRemain.If([=](RemainTime &time) { time.Invalidate(end); });
}

void LeagueListElem::Invalidate(const std::string &caption, OnChosen callback)
{
	_league = nullptr;
	_callback = std::move(callback);
	Title.If([&](TavroText &title) { title.SetText(caption); });
	// A new row starts unmarked; OnLeagueSelect marks the chosen one when the list is complete.
	SetSelect(false);
	TimeRemain.If([](RemainTime &time) { time.Invalidate(0); });
}

void LeagueListElem::SetSelect(bool on)
{
	for(const auto &mark : {SelectFrame, SelectBullet})
		mark.If([=](TavroImage &image) { image.Show(on); });
}

void LeagueListPopup::Invalidate(const std::string &prevLeagueId, Callback<const std::string &> callback)
{
	_callback = std::move(callback);
	SetActive(NoElemWarning, false);
	SetActive(Prefab, false);
	InvalidateLeagueList(prevLeagueId);
}

void LeagueListPopup::InvalidateLeagueList(const std::string &prevLeagueId)
{
	// The old rows are moved out first, so _list no longer refers to them while they are
	// destroyed.
	for(const auto &[id, row] : std::exchange(_list, {}))
		row.If([](LeagueListElem &present) { present.Owner().DestroyNow(); });
	if(!Prefab || !Context)
		return;
	const auto addRow = [this](const std::string &id, const auto &what) {
		const Ref<LeagueListElem> row = Clone(Prefab, Context.Get());
		row->Invalidate(what, {this, [this](const std::string &leagueId) { OnLeagueSelect(leagueId); }});
		// The prefab itself is hidden in Invalidate, so each clone is switched on explicitly.
		row->Owner().SetActive(true);
		_list[id] = row;
	};
	const auto &leagues = UserManager::Instance()->Leagues;
	for(const auto &league : leagues)
		if(IsRunning(*league))
			addRow(league->Dbid(), league);
	const auto *start = GameDataManager::GetConfig("config.server.start.date");
	// Without a configured start date the main server is not offered.
	if(start && TavroTime::UtcNowULong() > start->Value().TimeValue())
		addRow("", TextDataManager::GetText("lang.league.server.main"));
	// The league that was chosen before may have ended.
	OnLeagueSelect(_list.contains(prevLeagueId) ? prevLeagueId : "");
}

void LeagueListPopup::OnLeagueSelect(const std::string &leagueId)
{
	const auto mark = [this](const std::string &id, bool on) {
		const auto row = _list.find(id);
		if(row == _list.end())
			return false;
		row->second.If([=](LeagueListElem &present) { present.SetSelect(on); });
		return true;
	};
	// An id without a row is ignored, as after a rebuild that dropped the league. If the same row
	// is chosen again, it is switched off here and on again below.
	mark(_selectedLeague, false);
	if(!mark(leagueId, true))
		return;
	_selectedLeague = leagueId;
	// The main server has no DBLeague to ask, so its name comes from the text table and its end
	// time is passed as 0.
	if(leagueId.empty())
		return ShowChoice(TextDataManager::GetText("lang.league.server.main"), 0);
	const auto league = UserManager::Instance()->GetLeague(leagueId);
	if(const auto *schedule = league ? ScheduleOf(*league) : nullptr)
		ShowChoice(schedule->Desc(), league->EndTimestamp());
}

void LeagueListPopup::ShowChoice(const std::string &name, uint64_t endTimestamp)
{
	SelectedLeague.If([&](FitToChildText &text) { text.SetText(name); });
	ExpireTime.If([=](RemainTime &time) { time.Invalidate(endTimestamp); });
	// Goes by _selectedLeague, which must therefore be set before ShowChoice is called. The main
	// server gets no reward button.
	SetActive(RewardInfoButton, !_selectedLeague.empty());
}

void LeagueListPopup::OnShowReward()
{
	PopUp<LeagueRewardInfoPopup>(_selectedLeague);
}

void LeagueListPopup::OnOk()
{
	_callback(_selectedLeague);
	Close();
}

} // namespace Tavro
