#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

class SubMenuButton;

/// The tray at the foot of the territory: the ways to everything that has no building. It can be folded away. Locks and
/// red dots are the business of its entries.
class LobbySubMenu : public Component {
public:
	void Describe(Description &d) override;
	/// Unfolds the tray when a short-cut path leads through one of its entries.
	void OnFixedStep() override;

	void Invalidate() { OnOpenSubMenu(); }
	void OnOpenSubMenu() { Unfold(true); }
	void OnCloseSubMenu() { Unfold(false); }

	void OnButtonSetting();
	void OnButtonMailbox();
	void OnButtonAchievement();
	void OnButtonMission();
	void OnClickFriendButton();
	void OnClickCollectionButton();
	void OnClickAttendanceButton();
	void OnEventButton();

	// While they are locked.
	void OnDisabledButtonSetting() { Refuse("lang.option.desc.button.block"); }
	void OnDisabledButtonMailbox() { Refuse("lang.mail.desc.button.block"); }
	void OnDisabledButtonAchievement() { Refuse("lang.achievement.desc.button.block"); }
	void OnDisabledButtonMission() { Refuse("lang.mission.desc.button.block"); }
	void OnClickDisabledFriendButton() { Refuse("lang.friend.desc.button.block"); }
	void OnClickDisabledCollectionButton() { Refuse("lang.collection.desc.button.block"); }
	void OnClickDisabledAttendanceButton() { Refuse("lang.attend.desc.button.block"); }
	void OnDisabledEventButton() { Refuse("lang.news.desc.button.block"); }

	Ref<Object> SubMenuOpen, SubMenuClosed;
	Ref<SubMenuButton> MailBoxButton, MissionButton, AchievementButton;

private:
	void Unfold(bool isOpen);
	static void Refuse(const char *noticeKey);
};

} // namespace Tavro
