/*
 * Shows players found by nickname or suggested by the server, both in the same list. Opening the
 * page, clearing the text and refreshing ask for suggestions, the search button asks by name, and
 * either answer ends in GenerateCells. RefreshCountDown keeps the refresh button disabled and
 * calls itself again until TimeToWait is zero. Only a tap on refresh sets the time from which that
 * wait is counted.
 */
#include "FriendSearchPage.h"

#include "Client/UI/Social/SocialHelper.h"
#include "Engine/UI/CanvasGroup.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroTime.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(FriendSearchPage, TavroView, FriendNickInput, ScrollView, SearchTextRemoveButton, RefreshButton, NoSearchResultGuide,
         NoSearchResultGuideText, RefreshGuideText, OnClickSearchButton, OnClickSearchTextRemoveButton, OnClickRefreshButton,
         OnClickDisabledRefreshButton, OnInputSearchText)

void FriendSearchPage::Invalidate()
{
	_refreshDelay = GameDataManager::GetConfigNumber("config.friend.reset.delay", 3000);
	SetRefreshDelayText(uint64_t(std::max(_refreshDelay, 0)));
	CheckSearchTextInput();
	RequestFriendSuggest();
}

void FriendSearchPage::CheckSearchTextInput()
{
	SetActive(SearchTextRemoveButton, FriendNickInput && !FriendNickInput->Text().empty());
}

void FriendSearchPage::RequestFriendSuggest()
{
	const auto show = [this](const ResFriendSuggest &answer) {
		GenerateCells(answer.FriendList(), true);
		RefreshCountDown();
	};
	// The countdown also runs on failure, so the button and its text follow the wait even when no
	// list arrives.
	if(const auto reply = _suggest.Begin<ResFriendSuggest>(show, [this] { RefreshCountDown(); }))
		UserManager::Instance()->RequestFriendSuggest(*reply);
}

void FriendSearchPage::RequestSearchFriend(const std::string &nickname)
{
	if(nickname.empty())
		return;
	const auto show = [this](const ResFriendSearch &answer) { GenerateCells(answer.FriendList(), false); };
	if(const auto reply = _search.Begin<ResFriendSearch>(show))
		UserManager::Instance()->RequestFriendSearch(nickname, *reply);
}

void FriendSearchPage::GenerateCells(const google::protobuf::RepeatedPtrField<FriendInfo> &list, bool suggest)
{
	RecordList<FriendInfo> found;
	// Copied into shared records, so the rows don't depend on how long the answer lives.
	for(const FriendInfo &info : list)
		found.push_back(std::make_shared<FriendInfo>(info));
	SetActive(NoSearchResultGuide, found.empty());
	SetLang(NoSearchResultGuideText, suggest ? Key("lang.friend.recommend.none") : Key("lang.friend.desc.search.result.none"));
	ScrollView.If([&](FriendScrollView &rows) {
		rows.UpdateData(found, FriendDataType::Search);
		// Taps before the list came ask nobody in it.
		CanvasGroup::AwaitSight(rows.Owner());
	});
}

uint64_t FriendSearchPage::TimeToWait() const
{
	// The inner call gives the time since the last refresh, the outer one what is left of the
	// delay, not below zero. With a delay of 3000, 1200 ms after a refresh leaves 1800, and 5000
	// ms after it leaves 0.
	return ElapsedMs(uint64_t(std::max(_refreshDelay, 0)), ElapsedMs(TavroTime::UtcNowULong(), _lastRefreshTimestamp));
}

void FriendSearchPage::SetRefreshDelayText(uint64_t milliseconds)
{
	// Rounded up, so the last 800 ms still read as 1 second and not as 0.
	SetText(RefreshGuideText, milliseconds ? Lang("lang.friend.refresh.wait.time", (milliseconds + 999) / 1000) : "");
}

void FriendSearchPage::RefreshCountDown()
{
	const uint64_t left = TimeToWait();
	SetInteractable(RefreshButton, !left);
	SetRefreshDelayText(left);
	// Both an answer and the timer lead here; dropping the pending call keeps a second countdown
	// from running beside the first.
	CancelInvoke(&FriendSearchPage::RefreshCountDown);
	if(left)
		InvokeAfter(&FriendSearchPage::RefreshCountDown, 1);
}

void FriendSearchPage::OnClickSearchButton()
{
	if(FriendNickInput)
		RequestSearchFriend(FriendNickInput->Text());
}

void FriendSearchPage::OnClickSearchTextRemoveButton()
{
	SetText(FriendNickInput, "");
	RequestFriendSuggest();
}

void FriendSearchPage::OnClickRefreshButton()
{
	// The button is disabled only when the countdown runs, so a second tap can still arrive before
	// the answer does.
	if(TimeToWait())
		return OnClickDisabledRefreshButton();
	RequestFriendSuggest();
	// The wait counts from the tap, not from the answer: with a delay of 3000 and an answer after
	// 1000 ms, the countdown begins at 2000.
	_lastRefreshTimestamp = TavroTime::UtcNowULong();
}

void FriendSearchPage::OnClickDisabledRefreshButton()
{
	Toast("lang.toast.friend.reset.fail");
}

} // namespace Tavro
