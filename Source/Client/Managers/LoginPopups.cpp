#include "LoginPopups.h"

#include "Client/Game/User/UserManager.h"
#include "Client/UI/Attendance/AttendancePopup.h"
#include "Client/UI/Attendance/AttendanceRewardSelectPopup.h"
#include "Client/UI/Missions/MissionPopup.h"
#include "Client/UI/Rankings/LeagueRewardReceivePopup.h"
#include "Client/UI/Rankings/RankingResultPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Attendance.h"

namespace Tavro {

bool LoginPopups::CheckAndOpenMissionAlert()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.NeedNewMissionAlert && !user.NeedMissionExpireAlert)
		return false;
	Fill(UIManager::Instance()->OpenPopup<MissionExpireAlertPopup>(UILayer::ModalLayer, SceneType::Lobby));
	return true;
}

bool LoginPopups::CheckAndOpenLeagueReward()
{
	return LeagueRewardReceivePopup::CheckAndOpen();
}

bool LoginPopups::CheckAndOpenRankingResultPopup()
{
	return RankingResultPopup::CheckAndOpen();
}

bool LoginPopups::CheckAndOpenAttendancePopup(SceneType sceneType, bool forceOpen)
{
	UserManager &user = *UserManager::Instance();
	if(!user.IsTodayNewConnect && !forceOpen)
		return false;
	user.AttendanceInfo({&user, [=](const auto &) { OnAttendanceInfo(sceneType); }});
	return true;
}

void LoginPopups::OnAttendanceInfo(SceneType sceneType)
{
	const UserManager &user = *UserManager::Instance();
	UIManager &ui = *UIManager::Instance();
	if(IsOver(user.Attendance.get()))
		Fill(ui.OpenPopup<AttendanceRewardSelectPopup>(UILayer::ModalLayer, sceneType, true), user.AttendanceSelectRewardInfoUid);
	else
		Fill(ui.OpenPopup<AttendancePopup>(UILayer::ModalLayer, sceneType, true));
}

Routine LoginPopups::WaitForAttendancePopupCloseAvoidingGuide(SceneType sceneType)
{
	UIManager &ui = *UIManager::Instance();
	for(bool isBusy = true; isBusy;) {
		co_await Seconds(.1f);
		const bool isGuideUp = ui.IsGuideViewPopupOpened(sceneType);
		const auto choice = ui.GetModalOpened<AttendanceRewardSelectPopup>(sceneType);
		const auto board = ui.GetModalOpened<AttendancePopup>(sceneType);
		SetActive(choice, !isGuideUp);
		SetActive(board, !isGuideUp);
		// Before each of them the server is asked, which may take longer than a glance.
		isBusy = isGuideUp || choice || board || NetworkManager::Instance().Busy;
	}
}

} // namespace Tavro
