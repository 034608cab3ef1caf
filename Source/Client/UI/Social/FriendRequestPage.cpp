/*
 * Shows the friend requests held by UserManager and answers them, one at a time or all at once. A
 * tap in a row comes back through the list's callback to OnCellAction, while the two buttons for
 * everybody call the same request methods without an id. Both ways meet in ThisOrAll, which turns
 * the choice into the list of ids for a single request.
 */
#include "FriendRequestPage.h"

#include "Client/UI/Social/SocialHelper.h"
#include "Engine/UI/CanvasGroup.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(FriendRequestPage, TavroView, ScrollView, NoRequestGuide, AcceptAllButton, RejectAllButton, OnClickAcceptAllButton,
         OnClickRejectAllButton, OnClickDisabledAcceptAllButton, OnClickDisabledRejectAllButton)

void FriendRequestPage::Invalidate()
{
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
	ScrollView.If([&](FriendScrollView &list) {
		// Read before UpdateData replaces the rows. Going from 5 rows to 4 counts as an answered
		// request; an equal or greater number does not.
		const int before = list.DataCount();
		list.UpdateData(requests, FriendDataType::Request);
		// The next one has come to the place of the one who was answered.
		if(list.DataCount() < before)
			CanvasGroup::AwaitSight(list.Owner());
	});
}

std::vector<std::string> FriendRequestPage::ThisOrAll(const std::string &characterId) const
{
	// An empty id stands for everybody listed. The result is empty when there is nobody to answer,
	// and the callers then send nothing.
	if(!characterId.empty())
		return {characterId};
	return ScrollView ? ScrollView->GetCharacterIds() : std::vector<std::string>();
}

void FriendRequestPage::RequestFriendAccept(const std::string &characterId)
{
	const auto ids = ThisOrAll(characterId);
	if(ids.empty())
		return;
	if(const auto reply = _reply.Begin<ResFriendAccept>([](const auto &) { Toast("lang.toast.friend.add.success"); }))
		UserManager::Instance()->RequestFriendAccept(ids, *reply);
}

void FriendRequestPage::RequestFriendDeny(const std::string &characterId)
{
	const auto ids = ThisOrAll(characterId);
	if(ids.empty())
		return;
	if(const auto reply = _reply.Begin<ResFriendDeny>([](const auto &) { Toast("lang.toast.friend.add.delete"); }))
		UserManager::Instance()->RequestFriendDeny(ids, *reply);
}

void FriendRequestPage::OnCellAction(FriendActionType action, const FriendData &row)
{
	// ThisOrAll would take an empty id for "all", so without this check a tap on a row without an
	// id would answer every listed request.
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

} // namespace Tavro
