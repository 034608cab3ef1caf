#include "EquipSlotChoicePopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/EquipSlot.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(EquipSlotChoicePopup, ChoicePopup)

void EquipSlotChoicePopup::Draw(BaseSlot &slot, int choice, EquipGradeType grade)
{
	if(auto *piece = dynamic_cast<EquipSlot *>(&slot)) {
		piece->InitSlotChoicePopupSlot(EquipType(choice));
		piece->SetGrade(grade);
	}
}

std::string EquipSlotChoicePopup::GuideFor(int choice, EquipGradeType grade) const
{
	return Lang("lang.warehouse.desc.choice.equip", TextDataManager::GetGradeText(grade),
	            TextDataManager::GetEquipTypeText(choice));
}

void EquipSlotChoicePopup::Report(const OnUse &callback, uint64_t itemUid, int choice) const
{
	callback(itemUid, false, itemUid, SAT_None, EquipType(choice));
}

} // namespace Tavro
