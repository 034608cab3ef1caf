#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class FriendListPage;
class FriendRequestPage;
class FriendSearchPage;

/// The player's friends, those who want to be, and the search for more. It follows the player's state while it is shown.
class FriendListPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// Opens on the friends tab and requests the list.
	void Invalidate() override;
	void InvalidatePage();
	void OnInvalidatePage();

	void OnTabList(bool set);
	void OnTabRequest(bool set);
	void OnTabSearch(bool set);
	void OnClickHelpButton();

	Ref<Tavro::FriendListPage> FriendListPage;
	Ref<Tavro::FriendRequestPage> FriendRequestPage;
	Ref<Tavro::FriendSearchPage> FriendSearchPage;
	Ref<TavroText> FriendCountText;

private:
	void ShowPage(const Ref<TavroView> &page);
};

} // namespace Tavro
