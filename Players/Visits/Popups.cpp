/*
 * Opens popups straight from code, fills each with data from the arrived hero or from fixed
 * values, takes a picture and closes it before the next. The visit must arrive first, because the
 * equipment, the shared characters and the party's skills are all read from the client's managers.
 * Taps are used where a popup needs a choice made in it before its picture.
 */
#include "Players/Visits/Visit.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Equipment/EquipChangePopup.h"
#include "Client/UI/Equipment/EquipSynthesisPopup.h"
#include "Client/UI/Forge/ForgeButton.h"
#include "Client/UI/Forge/RefineryResultPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/AutoComposePopup.h"
#include "Client/UI/Skills/Loadout/SkillChangePopup.h"
#include "Client/UI/Skills/SkillInfoPopup.h"
#include "GameLogic/Log/Snapshots.h"
#include "Rules/Growth.h"

#include <protocol.pb.h>

namespace Tavro {

/// The popups that no screen opens.
VISIT(Popups)
{
	using namespace GameData;
	player.Arrive();
	// Closing right after the picture keeps one popup from lying under the next.
	const auto look = [&](const char *name) {
		player.Look(name);
		player.ClosePopups();
	};
	UIManager &ui = *UIManager::Instance();
	const UserManager &user = *UserManager::Instance();
	const Record<DBEquip> weapon = user.GetCurrentEquipForSlot(ET_Weapon);

	PopUp<EquipChangePopup>(ET_Weapon, nullptr);
	player.Tap("InventoryElem", 1);
	look("another-weapon");
	ui.OpenPopup<EquipSynthesisPopup>()->InvalidateSet(weapon, GameDataManager::GetData<EquipGradeSpec>("equip_grade.1"_uid), {});
	look("a-grade-higher");
	PopUp<RefineryResultPopup>(Lang("lang.skill.compose.success"), Lang("lang.equip.desc.reward.get"), weapon);
	look("off-the-workbench");

	Protocol::ResEquipGacha drawn;
	// Copies the pieces at indexes 0, 4, 8 and so on up to 36, so the hero must own at least 37.
	for(size_t i = 0; i < 10; ++i)
		*drawn.AddEquips() = *user.Equips[4 * i];
	PopUp<BlackSmithResultPopup>(drawn, nullptr);
	look("ten-pieces");

	const auto offers = PopUp<SmeltPopup>()->Owner().AllBelow<ForgeButton>();
	// The buttons step up two grades at a time: the first shows EGT_Uncommon, the second the grade
	// two above it.
	for(size_t i = 0; i < offers.size(); ++i)
		offers[i]->Invalidate(EquipGradeType(EGT_Uncommon + 2 * i), {});
	look("soul-forge");
	PopUp<ForgeConfirmPopup>(GetCrafting(EGT_Rare, 0), nullptr);
	look("to-be-forged");

	// Needs at least one character in the shared list, since the first is taken.
	ui.OpenPopup<SkillInfoPopup>()->Init({&DungeonManager::Instance().SharedCharList()->at(0)});
	look("a-fighter's-skills");
	PopUp<SkillChangePopup>(0, nullptr);
	player.Tap("InventoryElem", 4);
	look("another-skill");
	PopUp<AutoComposeSuccessPopup>(CombatSettingManager::Instance().GetAllPartySkills());
	look("joined");
}

} // namespace Tavro
