#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Engine/Time/Routine.h"

namespace Tavro {

/// What the player is told when he comes: one thing after the other. Each check says whether its popup was due, so that
/// whoever leads through them can wait for it to close.
class LoginPopups {
public:
	/// A season has begun, or ends soon.
	static bool CheckAndOpenMissionAlert();
	static bool CheckAndOpenLeagueReward();
	static bool CheckAndOpenRankingResultPopup();
	/// On the first visit of a day. The popup comes with the server's answer.
	static bool CheckAndOpenAttendancePopup(SceneType sceneType, bool forceOpen = false);
	/// The board, or the choice of a reward where there is no run.
	static void OnAttendanceInfo(SceneType sceneType);
	/// Both hide while a guide speaks.
	static Routine WaitForAttendancePopupCloseAvoidingGuide(SceneType sceneType);
};

} // namespace Tavro
