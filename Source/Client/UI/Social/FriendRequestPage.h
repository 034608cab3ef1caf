/*
 * Declares the page of incoming friend requests, where leaving out the id turns the answer to one
 * person into an answer to all.
 */
#pragma once

#include "Client/UI/Social/FriendScrollView.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// Those who have asked to be friends.
class FriendRequestPage : public TavroView {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void GenerateCells();
	/// Without an id: all who are listed.
	void RequestFriendAccept(const std::string &characterId = {});
	void RequestFriendDeny(const std::string &characterId = {});
	void OnCellAction(FriendActionType action, const FriendData &row);

	void OnClickAcceptAllButton() { RequestFriendAccept(); }
	void OnClickRejectAllButton() { RequestFriendDeny(); }
	void OnClickDisabledAcceptAllButton();
	// Both buttons are disabled together, when there are no requests, so one message serves both.
	void OnClickDisabledRejectAllButton() { OnClickDisabledAcceptAllButton(); }

	Ref<FriendScrollView> ScrollView;
	Ref<Object> NoRequestGuide;
	Ref<TavroButton> AcceptAllButton, RejectAllButton;

private:
	std::vector<std::string> ThisOrAll(const std::string &characterId) const;

	// Accepting and rejecting share it; neither is sent when Begin gives no reply object.
	Errand _reply;
};

} // namespace Tavro
