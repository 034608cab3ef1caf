/*
 * Links a rift stone entry to the cell that shows it, so that selecting the entry marks its slot
 * at once. The values to sort by are copied when the entry is made and do not follow later changes
 * of the record.
 */
#include "RiftStoneGridView.h"

#include "Client/UI/Slots/RiftStoneSlot.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(RiftStoneGridCell, Component, RiftStoneSlot)
DESCRIBE(RiftStoneGridView, RecyclingList, GridCellTemplate)

RiftStoneCellData::RiftStoneCellData(Record<DBRiftStone> stone, OnPick callback)
    : RiftStone(std::move(stone)), Callback(std::move(callback))
{
	// Without a record, grade, count and timestamp stay 0.
	if(!RiftStone)
		return;
	if(const auto *spec = GameDataManager::GetData<GameData::RiftStoneInfoSpec>(RiftStone->Uid()))
		Grade = spec->RiftGrade();
	Count = RiftStone->Count();
	Timestamp = RiftStone->Ct();
}

void RiftStoneCellData::SetSelected(bool selected)
{
	// Kept even while no cell shows the entry; `UpdateContent` applies it later.
	_isSelected = selected;
	if(Cell)
		Cell->RiftStoneSlot->Select(selected);
}

void RiftStoneGridCell::UpdateContent(const std::shared_ptr<RiftStoneCellData> &entry)
{
	// The former entry must not mark what stands here now.
	if(_data && _data->Cell.Get() == this)
		_data->Cell = nullptr;
	_data = entry;
	if(!entry || !RiftStoneSlot)
		return;
	RiftStoneSlot->Invalidate(entry->RiftStone, false, entry->Callback);
	RiftStoneSlot->Select(entry->IsSelected());
	entry->Cell = *this;
	// The entries with index 0 and 1 get a tag; a cell that shows a later one loses its tag.
	Tag(entry->ShortCutKey, entry->Index, 2);
}

void RiftStoneGridCell::Trigger()
{
	RiftStoneSlot.If([](BaseSlot &slot) { slot.Trigger(); });
}

} // namespace Tavro
