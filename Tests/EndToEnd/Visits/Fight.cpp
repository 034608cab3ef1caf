#include "EndToEnd/Visits/Visit.h"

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
	player.WaitUntil("his fight", isFighting);
	player.Look("boss", 3);
}

} // namespace Tavro
