/*
 * Runs the selection in a popup whose slots each stand for one choice. OnCreate numbers the slots,
 * Invalidate binds an item and has the subclass draw each choice, and OnSelectSlot enables the
 * receive button. Confirming hands the callback to the subclass's Report and closes.
 */
#include "ChoicePopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/BaseSlot.h"
#include "Client/UI/Slots/TavroEquipHelper.h"
#include "Rules/Rewards.h"

namespace Tavro {

DESCRIBE(ChoicePopup, TavroPopup, GuideText, ReceiveButton, OnClickRecieveButton, OnCloseButton)

void ChoicePopup::OnCreate()
{
	TavroPopup::OnCreate();
	_slots = Owner().AllBelow<BaseSlot>();
	for(int index = 0; const Ref<BaseSlot> &slot : _slots) {
		slot->SlotIndex = index++;
		slot->SetClickListener({this, [this](BaseSlot &clicked) { OnSelectSlot(clicked); }});
	}
}

void ChoicePopup::Invalidate(uint64_t itemUid, OnUse callback)
{
	// The reset comes before the lookup, so that an item without data or grade leaves nothing to
	// confirm.
	SetInteractable(ReceiveButton, false);
	_selectedIndex = -1;
	const auto *item = GameDataManager::GetData<GameData::ItemSpec>(itemUid);
	_gradeType = GetChoiceGrade(itemUid);
	if(!item || !_gradeType)
		return;
	SetTitleText(item->Name());
	_itemUid = itemUid;
	_callback = std::move(callback);
	for(const Ref<BaseSlot> &slot : _slots)
		Draw(*slot, slot->SlotIndex + 1, _gradeType);
}

void ChoicePopup::OnSelectSlot(BaseSlot &slot)
{
	if(!_itemUid)
		return;
	_selectedIndex = slot.SlotIndex;
	for(const Ref<BaseSlot> &one : _slots)
		one->SetSelected(one->SlotIndex == _selectedIndex);
	SetText(GuideText, GuideFor(_selectedIndex + 1, _gradeType));
	SetInteractable(ReceiveButton, true);
}

void ChoicePopup::OnClickRecieveButton()
{
	if(_selectedIndex < 0)
		return;
	// Slot index 0 is reported as choice 1. The exchange empties _callback, so it can be reported
	// only once per Invalidate.
	Report(std::exchange(_callback, {}), _itemUid, _selectedIndex + 1);
	Close();
}

} // namespace Tavro
