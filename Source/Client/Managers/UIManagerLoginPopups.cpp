#include "UIManager.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Attendance/AttendancePopup.h"
#include "Client/UI/Attendance/AttendanceRewardSelectPopup.h"
#include "Client/UI/Missions/MissionPopup.h"
#include "Client/UI/Rankings/LeagueRewardReceivePopup.h"
#include "Client/UI/Rankings/RankingResultPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Attendance.h"

namespace Tavro {

bool UIManager::CheckAndOpenMissionAlert()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.NeedNewMissionAlert && !user.NeedMissionExpireAlert)
		return false;
	Fill(OpenPopup<MissionExpireAlertPopup>(UILayer::ModalLayer, SceneType::Lobby));
	return true;
}

bool UIManager::CheckAndOpenLeagueReward()
{
	if(!UserManager::Instance()->HasLeagueReward())
		return false;
	Fill(OpenPopup<LeagueRewardReceivePopup>(UILayer::ModalLayer, SceneType::Combat));
	return true;
}

bool UIManager::CheckAndOpenRankingResultPopup()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.CurrentLeague || !user.MyRankParty)
		return false;
	const auto popup = OpenPopup<RankingResultPopup>(UILayer::ModalLayer, SceneType::Combat);
	if(!popup)
		return false;
	popup->Invalidate();
	popup->SetBlockCloseButton(true);
	return true;
}

bool UIManager::CheckAndOpenAttendancePopup(SceneType sceneType, bool forceOpen)
{
	UserManager &user = *UserManager::Instance();
	if(!user.IsTodayNewConnect && !forceOpen)
		return false;
	user.AttendanceInfo({this, [=, this](const auto &) { OnAttendanceInfo(sceneType); }});
	return true;
}

void UIManager::OnAttendanceInfo(SceneType sceneType)
{
	const UserManager &user = *UserManager::Instance();
	if(IsOver(user.Attendance.get()))
		Fill(OpenPopup<AttendanceRewardSelectPopup>(UILayer::ModalLayer, sceneType, true), user.AttendanceSelectRewardInfoUid);
	else
		Fill(OpenPopup<AttendancePopup>(UILayer::ModalLayer, sceneType, true));
}

Routine UIManager::WaitForAttendancePopupCloseAvoidingGuide(SceneType sceneType)
{
	for(bool isBusy = true; isBusy;) {
		co_await Seconds(.1f);
		const bool isGuideUp = IsGuideViewPopupOpened(sceneType);
		const auto choice = GetModalOpened<AttendanceRewardSelectPopup>(sceneType);
		const auto board = GetModalOpened<AttendancePopup>(sceneType);
		SetActive(choice, !isGuideUp);
		SetActive(board, !isGuideUp);
		// Before each of them the server is asked, which may take longer than a glance.
		isBusy = isGuideUp || choice || board || NetworkManager::Instance().Busy;
	}
}

} // namespace Tavro
