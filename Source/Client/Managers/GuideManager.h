#pragma once

#include "Utils/Callback.h"
#include "Utils/EnumNames.h"
#include "Utils/Singleton.h"

#include <string>

namespace Tavro {

namespace GameData {
class GameLockInfoSpec;
}

/// What the game tells the tutorial. The names stand in game data.
NAMED_ENUM(GuideEventType, Unknown = 0, Click = 1, UiOpen = 2, UiClose = 3, SceneChange = 4, GetCombatReward = 5, EnterExploration = 6, EnterStage = 7,
           HaveNewMail = 8, WorldmapOpenComplete = 9, UiInvalidate = 10, GuideFinished = 11, ChallengeFinished = 12, GameLockUnlocking = 13,
           CombatViewReady = 14)

/// Hears from all screens what the player does and where he is, and knows which features are still locked.
class GuideManager : public Singleton<GuideManager> {
public:
	/// Whether a guide started.
	bool DispatchGuideEvent(GuideEventType type, const std::vector<std::string> &arguments = {});
	Event<GuideEventType, const std::vector<std::string> &> OnGuideEvent;

	/// The record that locks the short-cut with this tag; none when it is always open.
	static const GameData::GameLockInfoSpec *GetGameLockInfo(const std::string &shortCutTag);
};

} // namespace Tavro
