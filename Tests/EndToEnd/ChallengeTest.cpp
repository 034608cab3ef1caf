#include "Players/FirstSteps.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Combat/Results/AdventureAdvanceRewardPopup.h"
#include "Client/UI/Combat/Results/AdventureChallengePopup.h"

#include <gtest/gtest.h>

namespace Tavro {

/// With CHALLENGE_PICTURES=folder it leaves pictures there.
TEST(Challenge, TheBossIsLookedAtCalledAndBeaten)
{
	const char *pictures = std::getenv("CHALLENGE_PICTURES");
	AutoPlayer player(PackedWorld(), pictures ? pictures : "");
	PlayToFirstHero(player, "Hilde", "Hilde");
	const uint64_t first = UserManager::Instance()->PartyStageUid();
	UIManager &ui = *UIManager::Instance();

	player.WaitUntil(
	    "the greeting", [&] { return player.CanTap("SkipButton"); }, 30);
	player.DoubleTap("SkipButton");
	EXPECT_TRUE(GuideManager::Instance().IsCurrentGuide("guide_tutorial.welcome"));
	player.Tap("SkipButton");
	// Who has lost before hears of the first victory, too.
	UserManager::Instance()->SetEverBeenFailedForChallenge(true);
	player.Tap("BossInfoButton");
	player.WaitUntil("the boss", [&] { return ui.IsModalOpened<AdventureChallengePopup>(); });
	player.Run(1);
	player.Picture("boss");
	player.Tap("ChallengeNow");
	player.WaitUntil(
	    "the way on", [&] { return ui.IsModalOpened<AdventureAdvanceRewardPopup>(SceneType::Combat); }, 400);
	player.Run(1);
	player.Picture("way-on");
	EXPECT_NE(UserManager::Instance()->PartyStageUid(), first);
	player.Run(5);
	EXPECT_FALSE(ui.ModalOpened());
	EXPECT_TRUE(GuideManager::Instance().IsCurrentGuide("guide_tutorial.boss.lost.won"));
	player.Picture("and-on");
	for(const std::string &blemish : player.Blemishes)
		ADD_FAILURE() << blemish;

	// In the middle of the next fight the player starts anew.
	SettingManager::RestartGame();
	player.Tap("SurimakCI");
}

} // namespace Tavro
