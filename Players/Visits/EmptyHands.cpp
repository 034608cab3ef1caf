/*
 * Shows how the screens look when the hero has nothing to put into them. The server's hero is
 * stripped before the client starts, and the visit then goes through his own screens and the
 * town's buildings, looking at each empty list or unaffordable offer.
 */
#include "Players/Visits/Town.h"

namespace Tavro {

/// Leaves the hero the four skills he fights with, and nothing else.
static void LeaveFourSkills(StandIn::Hero &hero)
{
	Protocol::ResCharacterSelect &state = hero.State;
	state.MutableEquips()->Clear();
	// Deletes from the fifth skill to the end: of 12 skills, 8 go. The hero must have at least
	// four, or the count would be negative.
	state.MutableSkills()->DeleteSubrange(4, state.Skills().size() - 4);
	state.MutableRelics()->Clear();
	state.MutableAntiques()->Clear();
	state.MutableBindingStones()->Clear();
	state.MutableItems()->Clear();
	DBSchema::DBCharacter &character = *state.MutableCharacter();
	// Clears the worn pieces by field name, so that none points to equipment deleted above. The
	// names must match the message's fields exactly, since the lookup gives null for an unknown
	// one.
	for(const char *worn : {"weaponId", "armorId", "helmetId", "cloakId", "gauntletId", "bootsId"})
		character.GetReflection()->ClearField(&character, character.GetDescriptor()->FindFieldByName(worn));
	character.SetCommonTalentPoint(0);
	character.SetExpertTalentPoint(0);
	character.MutableExpertTalents()->Clear();
	character.SetGold(0);
	character.SetMithril(0);
	character.SetBlueGem(0);
	character.SetRedGem(0);
	character.SetSoulStone(0);
}

VISIT(EmptyHands)
{
	// As a preparation this runs after the hero was endowed and before he is weighed, so it takes
	// away what Arrive has just given.
	player.Arrive(LeaveFourSkills);
	player.GoTo(SceneType::Character);
	player.Look("hero");
	player.Tap("EquipSlot", 1);
	player.Look("no-weapon");
	player.Tap("ExitButton");
	player.Tap("WardrobeButton");
	player.Look("wardrobe");
	player.PressBackKey();
	player.Tap("PassiveSkillsButton");
	player.Look("passives");
	player.PressBackKey();
	player.Tap("ActiveSkillsButton");
	player.Tap("SkillPrefab", 1);
	player.Look("no-other-skill");
	player.Tap("LeaveSkillChange");
	player.Tap("RelicSectionButton");
	player.Tap("RelicPrefab");
	player.Look("no-relic");
	player.ClosePopups();
	player.Tap("GrowthButton");
	player.Look("no-talent");
	player.Tap("TabUpgrade");
	player.Look("no-habit");
	player.PressBackKey();

	// From here on it is the town's turn; each building is entered directly from the one before.
	EnterFacility(player, "RefineryButton");
	player.Look("nothing-to-raise");
	player.Tap("SynthesisButton");
	player.Look("nothing-to-join");
	player.Tap("DecomposeButton");
	player.Look("nothing-to-take-apart");
	EnterFacility(player, "HallOfBindingButton");
	player.Look("unaffordable");
	player.Tap("CubeToggle");
	player.Look("no-stones");
	player.Tap("AllEffectsButton");
	player.Look("no-effects");
	EnterFacility(player, "SkillLabButton");
	player.Tap("ResetTab");
	player.Look("nothing-to-reset");
	EnterFacility(player, "ArcheologyButton");
	player.Tap("TabResearch");
	player.Look("no-antiques");
	player.Tap("TabEnhance");
	player.Look("no-relics");
	EnterFacility(player, "WarehouseButton");
	player.Look("warehouse");
}

} // namespace Tavro
