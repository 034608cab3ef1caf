/*
 * Walks through the archeology building tab by tab: expeditions first, then the study of antiques,
 * then the raising of relics. Each part starts from what the one before left on the screen, so the
 * taps cannot be reordered freely.
 */
#include "Players/Visits/Town.h"

namespace Tavro {

VISIT(Archeology)
{
	player.Arrive();
	EnterFacility(player, "ArcheologyButton");
	player.Tap("ExploreButton");
	player.Tap("CompleteButton");
	player.Look("home-for-gems");
	player.Tap("OkButton");
	player.Tap("ExploreButton");
	player.Look("explorers");
	player.Tap("ExploreAll");
	player.Look("send-all");
	player.Tap("OkButton");
	player.Tap("ReceiveAll");
	player.Look("brought", 1.5f);
	// Leaves what the last tap brought up, so that the tabs can be reached again.
	player.PressBackKey();

	player.Tap("TabResearch");
	player.Tap("FilterButton");
	player.Look("antiques");
	player.Tap("Prefab");
	player.Look("antique");
	player.Tap("StudyButton");
	player.Look("studied", 1.5f);
	player.PressBackKey();

	player.Tap("TabEnhance");
	player.Look("relics");
	player.Tap("Prefab", 2);
	player.Look("relic");
	player.Tap("CloseButton");
	player.Tap("AUtoEnhanceButton");
	player.Look("raise-all");
	player.Tap("Prefab");
	player.Look("relic-info");
	player.Tap("CloseButton");
	player.Tap("EnhanceButton");
	player.Look("raised", 1.5f);
}

} // namespace Tavro
