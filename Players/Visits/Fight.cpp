/*
 * Looks at combat itself: an ordinary fight that turns into the boss's, and one moment at several
 * graphic settings. The waits follow the dungeon manager's state, since the time until a fight
 * begins is not fixed.
 */
#include "Client/Game/User/Settings/SettingManager.h"
#include "Players/Visits/Visit.h"

#include "Client/Game/Dungeon/DungeonManager.h"

namespace Tavro {

VISIT(Fight)
{
	const auto isFighting = [] { return DungeonManager::Instance().State() == DungeonState::InCombat; };
	player.Arrive();
	player.WaitUntil("a fight", isFighting);
	player.Look("melee", 4);
	player.Tap("StageInfoButton");
	player.Look("yield");
	player.Tap("ChallengeButton");
	player.WaitUntil("the boss", [] { return DungeonManager::Instance().IsChallenging(); });
	// The challenge is on before the boss can be fought, so the state is awaited once more.
	player.WaitUntil("his fight", isFighting);
	player.Look("boss", 3);
}

/// One moment of a fight at each graphic quality.
VISIT(GraphicQuality)
{
	player.Arrive();
	player.WaitUntil("a fight", [] { return DungeonManager::Instance().State() == DungeonState::InCombat; });
	player.Run(3);
	DeviceSetting &settings = SettingManager::Instance().DeviceData();
	// Counts down along with the names: high is 2, middle 1 and low 0. No time is played between
	// the pictures here, so that they can be compared.
	for(int level = 2; const char *name : {"high", "middle", "low"}) {
		settings.Resolution = level--;
		settings.Apply();
		player.Picture(name);
	}
	// The settings outlive the visit.
	settings.Resolution = 2;
	settings.Apply();
}

} // namespace Tavro
