#include "Visit.h"

#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Loadout/CharacterActiveSkillPopup.h"

namespace Tavro {

VISIT(Loadout)
{
	player.Arrive();
	Open<CharacterActiveSkillPopup>();
	player.Look("skills");
	player.Tap("MasteryButton");
	player.Look("mastery");
	player.Tap("ElementsButton");
	player.Look("elements");
	player.PressBackKey();
	player.Tap("RelicSectionButton");
	player.Tap("SkillIconPrefab");
	player.Look("card");
	player.Tap("CloseCard");
	player.Tap("PresetButton");
	player.Look("presets");
}

} // namespace Tavro
