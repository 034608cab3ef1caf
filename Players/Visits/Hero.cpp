/*
 * Visits the hero's own screens: equipment and skills, then talents and rank, and the collection
 * in town. The first two begin with a hero from ArriveSeasoned, while the collection starts from a
 * plain arrival and enters its building.
 */
#include "Players/Visits/Hero.h"

#include "Players/Visits/Town.h"

namespace Tavro {

VISIT(Hero)
{
	ArriveSeasoned(player);
	player.Look("hero");
	// Taps a fixed place on the screen instead of a named control, so a changed layout can make it
	// miss.
	player.TapAt({540, 1150});
	player.Tap("DetailButton");
	player.Look("stats");
	player.ClosePopups();
	player.Tap("ActiveSkillsButton");
	player.Look("skills");
	player.ClosePopups();
	player.Tap("PassiveSkillsButton");
	player.Look("passives");
	player.Tap("CloseButton");
	player.Tap("EquipSlot", 4);
	player.Look("cloak");
	// Changes the slot while the choice for the previous one is still open.
	player.Tap("EquipSlot", 1);
	player.Look("weapon");
	player.Tap("Equip");
	player.Look("another-weapon");
	player.Tap("EquipButton");
	player.Tap("ExitButton");
	player.Run(2);

	player.Tap("WardrobeButton");
	player.Look("wardrobe");
	player.Tap("Equip");
	player.Look("compared");
}

VISIT(Growth)
{
	ArriveSeasoned(player);
	player.Tap("GrowthButton");
	player.Tap("StatCard", 1);
	player.Look("talents", 1.5f);
	player.Tap("StatCard");
	player.Look("picked", 1.5f);
	player.Tap("ResetButton");
	player.Look("taking-back");
	player.Tap("CloseButton");

	player.Tap("TabUpgrade");
	player.Look("rank");
	player.Tap("UpgradeButton");
	// Three looks in a row without a tap catch successive stages of the same ascent; the touch
	// below ends it.
	player.Look("gathering-light", 1.8f);
	player.Look("new-looks", 2);
	player.Look("risen", 3.8f);
	player.Tap("TouchScreenButton");
	player.Look("habits");
	player.Tap("StatCard");
	player.Tap("LearnButton");
	player.Look("next-rank", 2.5f);
	player.Tap("ResetButton");
	player.Look("forgetting");
}

VISIT(Collection)
{
	player.Arrive();
	EnterFacility(player, "CollectionButton");
	player.Look("skills");
	player.Tap("EquipTab");
	player.Tap("RewardButton");
	player.Look("equipment", 3);
	player.Tap("Slot");
	player.Look("a-piece");
	player.Tap("CloseButton");
	// Lets the closed popup disappear before the next button is tapped.
	player.Run(.3f);
	player.Tap("StatInfoButton");
	player.Look("a-set");
	player.Tap("CloseButton");
	player.Tap("StatBonusButton");
	player.Look("all-sets");
	player.Tap("CloseButton");
	player.Tap("RelicTab");
	player.Tap("RewardSection");
	player.Look("relics");
}

} // namespace Tavro
