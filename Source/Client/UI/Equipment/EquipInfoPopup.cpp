/*
 * Shows one piece of equipment in a detail section, taken from an id, a record or a uid with a
 * level; a null record runs OnOk instead of showing anything.
 */
#include "EquipInfoPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Equipment/EquipDetailInfoSection.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(EquipInfoPopup, TavroPopup, EquipInfo, OnOk)

void EquipInfoPopup::Invalidate(const std::string &equipId)
{
	Invalidate(UserManager::Instance()->GetEquip(equipId));
}

void EquipInfoPopup::Invalidate(const Record<DBEquip> &equip)
{
	if(equip)
		Fill(EquipInfo, equip);
	else
		OnOk();
}

void EquipInfoPopup::Invalidate(uint64_t uid, uint32_t, uint32_t level)
{
	Fill(EquipInfo, uid, level);
}

} // namespace Tavro
