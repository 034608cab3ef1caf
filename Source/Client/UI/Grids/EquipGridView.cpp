/*
 * Binds equipment entries to reusable cells and keeps the two linked. `UpdateContent` cuts the
 * link of the former entry, fills the slot and links the new entry. From then on a setter on the
 * entry goes through `Mark` to the cell's `ShowMarks`, without a redraw of the grid.
 */
#include "EquipGridView.h"

#include "Client/UI/Slots/EquipItemSlot.h"
#include "Client/UI/Slots/TavroEquipHelper.h"

namespace Tavro {

DESCRIBE(EquipGridCell, Component, EquipSlot)
DESCRIBE(EquipGridView, RecyclingList, GridCellTemplate)

EquipCellData::EquipCellData(uint64_t uid, std::string tutorialId, OnPick callback)
    : Callback(std::move(callback)), _tutorialEquipUid(uid), _tutorialEquipDbid(std::move(tutorialId))
{
}

uint32_t EquipCellData::Level() const
{
	return Equip ? Equip->Level() : TavroEquipHelper::GetMaxLevel(_tutorialEquipUid);
}

uint32_t EquipCellData::Grade() const
{
	return Equip ? Equip->Grade() : uint32_t(TavroEquipHelper::GetGrade(_tutorialEquipUid));
}

void EquipCellData::Mark(bool &mark, bool set)
{
	mark = set;
	Cell.If([](EquipGridCell &cell) { cell.ShowMarks(); });
}

void EquipGridCell::UpdateContent(const std::shared_ptr<EquipCellData> &entry)
{
	// The former entry must not mark what stands here now.
	if(_data && _data->Cell.Get() == this)
		_data->Cell = nullptr;
	_data = entry;
	if(!entry || !EquipSlot)
		return;
	if(entry->IsTutorialEquip())
		EquipSlot->Invalidate(entry->Uid(), entry->Level(), entry->Grade(), entry->Dbid(), entry->Callback);
	else
		EquipSlot->Invalidate(entry->Equip, entry->Callback);
	// Linked only once the slot is known to exist, because `ShowMarks` uses `EquipSlot` and
	// `_data` unchecked.
	entry->Cell = *this;
	ShowMarks();
	if(entry->Equip)
		entry->Equip->SetCheck(true);
	// With a `ShortCutStart` of 3, the entries 3 and 4 get the places 0 and 1 and thus a tag;
	// entry 2 gives -1 and entry 5 gives 2, which both remove it.
	Tag(entry->ShortCutKey, entry->Index - entry->ShortCutStart, 2);
}

void EquipGridCell::ShowMarks()
{
	EquipSlot->SetDisabled(_data->Disabled());
	EquipSlot->SetChecked(_data->IsChecked());
	EquipSlot->Equip.If([this](Tavro::EquipSlot &slot) {
		slot.SetSelected(_data->IsSelected());
		if(_data->ShowUpgradeStatus())
			slot.ShowUpgradeStatus();
	});
}

void EquipGridCell::Trigger()
{
	EquipSlot.If([](EquipItemSlot &slot) { slot.Trigger(); });
}

} // namespace Tavro
