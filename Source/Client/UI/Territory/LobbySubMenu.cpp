/*
 * Folds and unfolds the tray of the lobby and answers its buttons. Unfold switches two objects in
 * opposite directions, so the open tray and its folded form are not shown together. Most buttons
 * open a popup directly; attendance goes through UIManager, and the event button starts a routine
 * that runs on after the click. Locked entries end in Refuse, which shows a message and opens
 * nothing.
 */
#include "LobbySubMenu.h"

#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Collection/CollectionPopup.h"
#include "Client/UI/Mail/MailboxPopup.h"
#include "Client/UI/Missions/AchievementPopup.h"
#include "Client/UI/Missions/MissionPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Settings/GameSettingPopup.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Social/FriendListPopup.h"
#include "Client/UI/Widgets/Buttons/SubMenuButton.h"

namespace Tavro {

DESCRIBE(LobbySubMenu, Component, SubMenuOpen, SubMenuClosed, MailBoxButton, MissionButton, AchievementButton, OnOpenSubMenu,
         OnCloseSubMenu, OnButtonSetting, OnButtonMailbox, OnButtonAchievement, OnButtonMission, OnClickFriendButton,
         OnClickCollectionButton, OnClickAttendanceButton, OnEventButton, OnDisabledButtonSetting, OnDisabledButtonMailbox,
         OnDisabledButtonAchievement, OnDisabledButtonMission, OnClickDisabledFriendButton, OnClickDisabledCollectionButton,
         OnClickDisabledAttendanceButton, OnDisabledEventButton)

void LobbySubMenu::OnFixedStep()
{
	const auto paths = ShortCutManager::Instance();
	// An open tray ends the step here, so the search below runs only while the tray is folded and
	// a short-cut path is under way. If the player folds the tray while the path still waits for
	// one of its entries, the next step unfolds it again.
	if(!SubMenuOpen || SubMenuOpen->IsActiveSelf() || !paths || !paths->IsMoving())
		return;
	// The entries lie below an inactive object at this point, so the search has to reach hidden
	// ones. A second match would only set the same state again.
	for(const auto &entry : SubMenuOpen->AllBelow<TavroShortCut>(true))
		if(paths->IsWaitingFor(entry->ShortcutTag))
			Unfold(true);
}

void LobbySubMenu::Unfold(bool isOpen)
{
	SetActive(SubMenuOpen, isOpen);
	SetActive(SubMenuClosed, !isOpen);
}

void LobbySubMenu::Refuse(const char *noticeKey)
{
	Toast(noticeKey);
}

void LobbySubMenu::OnButtonSetting()
{
	PopUp<GameSettingPopup>();
}

void LobbySubMenu::OnButtonMailbox()
{
	PopUp<MailboxPopup>();
}

void LobbySubMenu::OnButtonAchievement()
{
	PopUp<AchievementPopup>();
}

void LobbySubMenu::OnButtonMission()
{
	PopUp<MissionPopup>();
}

void LobbySubMenu::OnClickFriendButton()
{
	PopUp<FriendListPopup>();
}

void LobbySubMenu::OnClickCollectionButton()
{
	PopUp<CollectionPopup>();
}

void LobbySubMenu::OnClickAttendanceButton()
{
	UIManager::Instance()->CheckAndOpenAttendancePopup(SceneType::Lobby, true);
}

void LobbySubMenu::OnEventButton()
{
	StartRoutine(QornSDKManager::ShowPromotionsEvent(true));
}

} // namespace Tavro
