/*
 * Holds the tabs for friends, requests and search, and shows one page at a time. Opening it draws
 * the records already at hand and then requests the list; when the friend records change, the
 * count and the first two pages are filled again.
 */
#include "FriendListPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Social/FriendListPage.h"
#include "Client/UI/Social/FriendRequestPage.h"
#include "Client/UI/Social/FriendSearchPage.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(FriendListPopup, TavroPopup, FriendListPage, FriendRequestPage, FriendSearchPage, FriendCountText, OnTabList,
         OnTabRequest, OnTabSearch, OnClickHelpButton)

void FriendListPopup::OnEnable()
{
	// Tied to the time the popup is enabled, so a closed one doesn't react.
	UserManager::Instance()->OnFriendInfoUpdate.Add({WhileEnabled(), [this] { OnInvalidatePage(); }});
}

void FriendListPopup::Invalidate()
{
	OnTabList(true);
	OnInvalidatePage();
	InvalidatePage();
}

void FriendListPopup::InvalidatePage()
{
	// No errand: the pages follow the player's records, not this answer.
	UserManager::Instance()->RequestFriendList();
}

void FriendListPopup::OnInvalidatePage()
{
	SetText(FriendCountText, TavroString::Format("{0}/{1}", UserManager::Instance()->FriendList().size(),
	                                             GameDataManager::GetConfigNumber("config.friend.max", 0)));
	// Both are filled, whichever is shown. The search page is left out, or its results would be
	// lost with every change to the friends.
	Fill(FriendListPage);
	Fill(FriendRequestPage);
}

void FriendListPopup::ShowPage(const Ref<TavroView> &page)
{
	// The pages are switched first, so the chosen one is active when it is filled.
	for(const auto &one : std::initializer_list<Ref<TavroView>>{FriendListPage, FriendRequestPage, FriendSearchPage})
		SetActive(one, one == page);
	Fill(page);
}

void FriendListPopup::OnTabList(bool set)
{
	// Tabs also report being switched off; only the one switched on picks the page.
	if(set)
		ShowPage(FriendListPage);
}

void FriendListPopup::OnTabRequest(bool set)
{
	if(set)
		ShowPage(FriendRequestPage);
}

void FriendListPopup::OnTabSearch(bool set)
{
	// What was found stays until the player looks elsewhere.
	if(set && FriendSearchPage && FriendSearchPage->IsHidden())
		ShowPage(FriendSearchPage);
}

void FriendListPopup::OnClickHelpButton()
{
	ShowHelp("lang.friend.desc.info");
}

} // namespace Tavro
