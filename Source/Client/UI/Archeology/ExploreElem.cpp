/*
 * Shows explorations as rows with a countdown, along with the popups that confirm finishing one
 * early or acting on a whole list. Invalidate sets up a row from the state of its record, and
 * while the exploration runs, OnFixedStep refreshes time, price and buttons about once a second. A
 * row reports to its owner through the callback it was given and starts or collects nothing
 * itself. The popups likewise only call back and close.
 */
#include "ExploreElem.h"

#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/CanvasGroup.h"
#include "Rules/Archeology.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(ExploreElem, Component, Title, Desc, Tag, ExploreStatus, TextTimeLeft, Progress, ProgressFull, ExploreButton,
         ReceiveButton, CompleteButton, RewardIcon, OnExplore, OnReceive)
DESCRIBE(ExploreInstantCompletePopup, Component, Title, Grade, RewardIcon, Description, OkButton, OnCancel)
DESCRIBE(ExploreExploreAllPopup, Component, ListFrame, Content, Prefab, OnOk)

/// Shows the grade and reward of an exploration. Null when one of its records is missing.
static const GameData::ExplorationInfoSpec *ShowGoal(const DBExploration &explore, const Ref<GradeTag> &tag,
                                                     const Ref<RewardSlot> &reward)
{
	// Both records are looked up before anything is filled, so a failure leaves the tag and the
	// reward untouched. A result that isn't null also tells the caller that the grade exists.
	const auto *spec = GameDataManager::GetData<GameData::ExplorationInfoSpec>(explore.Uid());
	const auto *grade = GetGrade(explore);
	if(!spec) {
		TavroLog::LogError("Cannot get ExplorationInfoSpec for {0}", explore.Uid());
		return nullptr;
	}
	if(!grade) {
		TavroLog::LogError("Cannot get ExplorationGradeInfoSpec for archeology_grade.{0}", explore.Grade());
		return nullptr;
	}
	Fill(tag, grade->ExploreGrade());
	// Rift stones are shown from a uid and a count in the exploration itself; other rewards go
	// through GetRewardItem.
	if(!BringsRiftStones(explore))
		Fill(reward, GetRewardItem(explore));
	else if(reward)
		reward->InvalidateRift(explore.RiftStoneUid(), explore.RiftStoneCount());
	return spec;
}

// ---- The row

void ExploreElem::Invalidate(Record<DBExploration> explore, OnEvent callback)
{
	using enum ExplorationState;
	Exploration = std::move(explore);
	_callback = std::move(callback);
	if(!Exploration)
		TavroLog::LogError("explore data is null");
	const auto *spec = Exploration ? ShowGoal(*Exploration, Tag, RewardIcon) : nullptr;
	// A missing exploration or record counts as Done, which hides the row. Past the return below,
	// the spec and the grade can therefore be used without further checks.
	const ExplorationState state = spec ? GetState(*Exploration) : Done;
	_exploring = state == UnderWay;
	Owner().SetActive(state != Done);
	if(state == Done)
		return;

	SetText(Title, spec->Name());
	SetText(Desc, spec->Desc());
	SetLang(ExploreStatus, "lang.archeology.complete");
	SetActive(ExploreStatus, state == ToCollect);
	SetActive(ProgressFull, state == ToCollect);
	SetActive(TextTimeLeft, state == Ready || state == UnderWay);
	// Without a callback there is no one to tell of a press, so the row hides its buttons and only
	// displays.
	SetActive(ExploreButton, _callback && state == Ready);
	SetActive(ReceiveButton, _callback && state == ToCollect);
	SetActive(CompleteButton, _callback && state == UnderWay);
	// The price in gems comes to where "Explore" was.
	CompleteButton.If([](CurrencyButton &button) { CanvasGroup::AwaitSight(button.Owner()); });
	// The server may still report an expired exploration as running; the next timer tick handles that.
	if(_exploring)
		ShowCountdown();
	else
		ShowProgress(state == ToCollect, GetGrade(*Exploration)->ExploreMinuteTime() * uint64_t(60));
}

void ExploreElem::ShowProgress(float share, uint64_t secondsLeft)
{
	Progress.If([=](Slider &bar) { bar.SetValue(share); });
	SetText(TextTimeLeft, SecToString(secondsLeft));
}

bool ExploreElem::ShowCountdown()
{
	// The time is in milliseconds and only 0 means finished. With 400 left the text already reads
	// 00:00:00, but the row still counts as running.
	const uint64_t left = ElapsedMs(Exploration->EndTimestamp(), TavroTime::UtcNowULong());
	ShowProgress(left ? GetProgress(*Exploration) : 1, left / 1000);
	// The price is worked out again on each refresh and kept, so that the popup opened by the
	// button asks for the amount last shown.
	_currencies = GetInstantPrice(*Exploration);
	Fill(CompleteButton, "", _currencies, Callback<bool>(this, [this](bool yes) { OnComplete(yes); }));
	// The buttons swap as soon as the time is up, without waiting for the owner to refresh the
	// row.
	SetActive(CompleteButton, _callback && left);
	SetActive(ReceiveButton, _callback && !left);
	return !left;
}

void ExploreElem::OnFixedStep()
{
	// Time adds up only while an exploration runs. With a step of 0.25, every fourth call gets
	// past this line.
	if(!_exploring || (_elapse += GameTime::FixedStep) < 1)
		return;
	_elapse = 0;
	// The row stays in its running state here, so the event is raised again on each refresh until
	// Invalidate brings a new state.
	if(ShowCountdown())
		Raise(ExploreEvent::ItemFinished);
}

void ExploreElem::AddChildShortcutTag(const std::string &parentShortcutTag)
{
	if(ExploreButton)
		TavroUIExtension::AddShortCut<TavroShortCut>(ExploreButton->Owner(), parentShortcutTag + "_explorebutton");
	if(ReceiveButton)
		TavroUIExtension::AddShortCut<TavroShortCut>(ReceiveButton->Owner(), parentShortcutTag + "_receivebutton");
}

bool ExploreElem::CanExplore() const
{
	// Reads the state from the record at the time of the call, not from what the row last drew.
	return Exploration && GetState(*Exploration) == ExplorationState::Ready;
}

bool ExploreElem::CanReceive() const
{
	return Exploration && GetState(*Exploration) == ExplorationState::ToCollect;
}

void ExploreElem::OnComplete(bool yes)
{
	// The list may be rebuilt while the popup is open, so the callback must not depend on this row.
	const auto tell = std::make_shared<OnEvent>(_callback);
	// The lambda holds the shared copy of the callback and its own copy of the id, so confirming
	// needs nothing from the row.
	if(yes)
		PopUp<ExploreInstantCompletePopup>(*Exploration, _currencies, Callback<>(tell, [tell, id = Exploration->Dbid()] {
			(*tell)(id, ExploreEvent::InstantComplete);
		}));
}

std::string ExploreElem::SecToString(uint64_t sec)
{
	// 3725 seconds give 01:02:05. Hours aren't wrapped into days, so 90000 seconds give 25:00:00.
	return TavroString::Format("{0:00}:{1:00}:{2:00}", sec / 3600, sec / 60 % 60, sec % 60);
}

// ---- The popups

void ExploreInstantCompletePopup::Invalidate(const DBExploration &explore, const PriceList &currencies, Callback<> callback)
{
	_callback = std::move(callback);
	const auto *spec = ShowGoal(explore, Grade, RewardIcon);
	// Without its records the popup closes at once, and the callback isn't called.
	if(!spec)
		return OnCancel();
	SetText(Title, spec->Desc());
	Fill(Description, &currencies, Lang("lang.archeology.desc.complete.quick"));
	Fill(OkButton, Lang("lang.mission.success"), currencies, Callback<bool>(this, [this](bool use) { OnOk(use); }));
}

void ExploreInstantCompletePopup::OnOk(bool use)
{
	if(!use)
		return;
	// The callback belongs to this popup, so it has to run before the popup closes.
	_callback();
	ClosePopupOf(*this);
}

void ExploreInstantCompletePopup::OnCancel()
{
	ClosePopupOf(*this);
}

void ExploreExploreAllPopup::Invalidate(const RecordList<DBExploration> &explores, Callback<> callback)
{
	_callback = std::move(callback);
	_rows.Clear(Prefab);
	for(const auto &explore : explores)
		AddExplore(explore);
	if(!ListFrame || !Content)
		return;
	// The content's width is read below, so the layout has to be up to date first.
	Layout::Now(*ListFrame);
	// The height is measured at the width the content really has, as the two may depend on each
	// other.
	const float needed = Layout::Measure(*Content, Content->Area.w).y + ListFrame->Padding.top + ListFrame->Padding.bottom;
	// The frame shrinks to a short list but doesn't grow for a long one. Content of 300 with
	// padding of 20 above and below needs 340: a frame of 500 becomes 340, while one of 250 stays.
	ListFrame->Height = std::min(ListFrame->Height.units, needed);
}

void ExploreExploreAllPopup::AddExplore(const Record<DBExploration> &explore)
{
	// No callback is passed, so these rows show no buttons of their own.
	Fill(_rows.Add(Prefab, Content), explore);
}

void ExploreExploreAllPopup::OnOk()
{
	_callback();
	ClosePopupOf(*this);
}

} // namespace Tavro
