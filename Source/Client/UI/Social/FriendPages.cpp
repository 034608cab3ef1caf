/*
 * Fills the pages for friends, friend requests and the search, each of which passes its rows to a
 * FriendScrollView. The first two draw from the user's records, while the search page shows what
 * the server's answers bring, be it suggestions or matches for a nickname. Requests go out through
 * errands, whose callbacks run when the answer is there. On the search page a delay limits how
 * often the refresh button asks for new suggestions, and a countdown keeps button and text in step
 * with it.
 */
#include "FriendPages.h"

#include "Client/UI/Social/SocialHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroTime.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(FriendListPage, TavroView, ScrollView, NoFriendGuide, PresentCountText, BatchProcessButton, OnClickBatchProcessButton,
         OnClickDisabledBatchProcessButton)
DESCRIBE(FriendRequestPage, TavroView, ScrollView, NoRequestGuide, AcceptAllButton, RejectAllButton, OnClickAcceptAllButton,
         OnClickRejectAllButton, OnClickDisabledAcceptAllButton, OnClickDisabledRejectAllButton)
DESCRIBE(FriendSearchPage, TavroView, FriendNickInput, ScrollView, SearchTextRemoveButton, RefreshButton, NoSearchResultGuide,
         NoSearchResultGuideText, RefreshGuideText, OnClickSearchButton, OnClickSearchTextRemoveButton, OnClickRefreshButton,
         OnClickDisabledRefreshButton, OnInputSearchText)

// ---- Friends

void FriendListPage::Invalidate()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	GenerateCells();
	// Without a current character the count shows as 0.
	SetLang(PresentCountText, "lang.friend.present.daily.limit", character ? character->PresentReceiveCount() : 0,
	        GameDataManager::GetConfigNumber("config.friend.present.max", 0));
}

void FriendListPage::GenerateCells()
{
	const auto friends = UserManager::Instance()->FriendList();
	// Drives both the button and its red dot: there must be someone to give to or a present to
	// collect.
	const bool isGiftable = std::ranges::any_of(
	    friends, [](const auto &info) { return CanSendPresent(info->Friend()) || HasPresent(info->Friend()); });
	SetInteractable(BatchProcessButton, isGiftable);
	BatchProcessButton.If([=](TavroButton &button) { button.ShowRedDot(isGiftable); });
	SetActive(NoFriendGuide, friends.empty());
	ScrollView.If([&](FriendScrollView &list) { list.UpdateData(friends, FriendDataType::List); });
}

void FriendListPage::OnClickBatchProcessButton()
{
	// The character's count comes with the same answer, before or after the friends.
	if(const auto reply = _present.Begin<ResFriendPresent>([this](const auto &) { Invalidate(); }))
		UserManager::Instance()->RequestFriendPresent(*reply);
}

void FriendListPage::OnClickDisabledBatchProcessButton()
{
	Toast("lang.toast.friend.gift.fail");
}

// ---- Requests

void FriendRequestPage::Invalidate()
{
	// The rows report their buttons through this callback, so it is set before they are built.
	ScrollView.If([this](FriendScrollView &list) {
		list.SetContextCallback({this, [this](FriendActionType action, const FriendData &row) { OnCellAction(action, row); }});
	});
	GenerateCells();
}

void FriendRequestPage::GenerateCells()
{
	const auto requests = UserManager::Instance()->FriendRequestList();
	SetActive(NoRequestGuide, requests.empty());
	SetInteractable(AcceptAllButton, !requests.empty());
	SetInteractable(RejectAllButton, !requests.empty());
	ScrollView.If([&](FriendScrollView &list) { list.UpdateData(requests, FriendDataType::Request); });
}

// An empty id stands for everyone in the list. Without a list, or with an empty one, nothing comes
// back, and the callers then send no request.
std::vector<std::string> FriendRequestPage::ThisOrAll(const std::string &characterId) const
{
	if(!characterId.empty())
		return {characterId};
	return ScrollView ? ScrollView->GetCharacterIds() : std::vector<std::string>();
}

void FriendRequestPage::RequestFriendAccept(const std::string &characterId)
{
	const auto ids = ThisOrAll(characterId);
	if(ids.empty())
		return;
	// The answer only brings the toast. The rows change when FriendListPopup fills the page again
	// after a change to the friend records.
	if(const auto reply = _reply.Begin<ResFriendAccept>([](const auto &) { Toast("lang.toast.friend.add.success"); }))
		UserManager::Instance()->RequestFriendAccept(ids, *reply);
}

void FriendRequestPage::RequestFriendDeny(const std::string &characterId)
{
	const auto ids = ThisOrAll(characterId);
	if(ids.empty())
		return;
	// Uses the same errand as accepting does.
	if(const auto reply = _reply.Begin<ResFriendDeny>([](const auto &) { Toast("lang.toast.friend.add.delete"); }))
		UserManager::Instance()->RequestFriendDeny(ids, *reply);
}

void FriendRequestPage::OnCellAction(FriendActionType action, const FriendData &row)
{
	// A row without an id must stop here: passed on, the empty id would mean everyone, and one
	// click would accept or reject all requests.
	if(row.CharacterId().empty())
		return;
	if(action == FriendActionType::AcceptFriendRequest)
		RequestFriendAccept(row.CharacterId());
	else if(action == FriendActionType::RejectFriendRequest)
		RequestFriendDeny(row.CharacterId());
}

void FriendRequestPage::OnClickDisabledAcceptAllButton()
{
	Toast("lang.toast.friend.add.none");
}

// ---- The search

void FriendSearchPage::Invalidate()
{
	_refreshDelay = GameDataManager::GetConfigNumber("config.friend.reset.delay", 3000);
	// Names the whole delay until the suggestions arrive or fail; RefreshCountDown then puts in
	// what is really left. A negative setting counts as 0, since the cast would make it a huge
	// number.
	SetRefreshDelayText(uint64_t(std::max(_refreshDelay, 0)));
	CheckSearchTextInput();
	RequestFriendSuggest();
}

void FriendSearchPage::CheckSearchTextInput()
{
	// The button that empties the field is only there while the field has text.
	SetActive(SearchTextRemoveButton, FriendNickInput && !FriendNickInput->Text().empty());
}

void FriendSearchPage::RequestFriendSuggest()
{
	const auto show = [this](const ResFriendSuggest &answer) {
		GenerateCells(answer.FriendList(), true);
		RefreshCountDown();
	};
	// The countdown also runs after a failure, or the button and its text would stay as they were
	// before the request.
	if(const auto reply = _suggest.Begin<ResFriendSuggest>(show, [this] { RefreshCountDown(); }))
		UserManager::Instance()->RequestFriendSuggest(*reply);
}

void FriendSearchPage::RequestSearchFriend(const std::string &nickname)
{
	// An empty field sends nothing and leaves the rows as they are.
	if(nickname.empty())
		return;
	const auto show = [this](const ResFriendSearch &answer) { GenerateCells(answer.FriendList(), false); };
	if(const auto reply = _search.Begin<ResFriendSearch>(show))
		UserManager::Instance()->RequestFriendSearch(nickname, *reply);
}

// Suggestions and search results share the rows and the guide, so each answer replaces what the
// other had shown. The flag only picks the text for an empty result.
void FriendSearchPage::GenerateCells(const google::protobuf::RepeatedPtrField<FriendInfo> &list, bool suggest)
{
	RecordList<FriendInfo> found;
	// Each entry is copied into a record of its own, so the rows don't depend on the answer
	// staying alive.
	for(const FriendInfo &info : list)
		found.push_back(std::make_shared<FriendInfo>(info));
	SetActive(NoSearchResultGuide, found.empty());
	SetLang(NoSearchResultGuideText, suggest ? Key("lang.friend.recommend.none") : Key("lang.friend.desc.search.result.none"));
	ScrollView.If([&](FriendScrollView &rows) { rows.UpdateData(found, FriendDataType::Search); });
}

uint64_t FriendSearchPage::TimeToWait() const
{
	// The inner call gives the time since the last refresh, the outer one what remains of the
	// delay after it. With a delay of 3000 and a refresh 1200 ago, 1800 are left. 0 means that the
	// player may refresh.
	return ElapsedMs(uint64_t(std::max(_refreshDelay, 0)), ElapsedMs(TavroTime::UtcNowULong(), _lastRefreshTimestamp));
}

void FriendSearchPage::SetRefreshDelayText(uint64_t milliseconds)
{
	// Rounds up to whole seconds, so the text doesn't reach 0 while there is still time to wait:
	// 2001 gives 3 and 1 gives 1. With nothing left the text is empty.
	SetText(RefreshGuideText, milliseconds ? Lang("lang.friend.refresh.wait.time", (milliseconds + 999) / 1000) : "");
}

void FriendSearchPage::RefreshCountDown()
{
	const uint64_t left = TimeToWait();
	SetInteractable(RefreshButton, !left);
	SetRefreshDelayText(left);
	// Drops a call still pending before the next is planned. Otherwise each answer that arrives
	// during a countdown would start another one beside it.
	CancelInvoke(&FriendSearchPage::RefreshCountDown);
	// Calls itself again until nothing is left, and by then the button has been enabled.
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
	// With the search text gone, suggestions take the place of its results. This request neither
	// checks nor starts the refresh delay.
	RequestFriendSuggest();
}

void FriendSearchPage::OnClickRefreshButton()
{
	// The button is disabled only once RefreshCountDown runs, so a second click can come before
	// the answer does. It gets the toast and no request.
	if(TimeToWait())
		return OnClickDisabledRefreshButton();
	RequestFriendSuggest();
	// The delay counts from the click, not from the answer. Only this button sets the time, so
	// opening the page doesn't use up a refresh.
	_lastRefreshTimestamp = TavroTime::UtcNowULong();
}

void FriendSearchPage::OnClickDisabledRefreshButton()
{
	Toast("lang.toast.friend.reset.fail");
}

} // namespace Tavro
