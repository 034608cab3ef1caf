/*
 * Keeps the data of a binding stone entry up to date and draws it in a recycled grid cell.
 * UpdateData derives the cached values from a record, and UpdateContent shows them. A click runs
 * from the slot through the cell's Trigger to the callback of the entry.
 */
#include "BindingStoneGridView.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/BindingStoneSlot.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro {

DESCRIBE(BindingStoneGridCell, Component, Slot, Name)
DESCRIBE(BindingStoneGridView, RecyclingList, GridCellTemplate)

BindingStoneData::BindingStoneData(int index, const Record<DBBindingStone> &stone, OnPick callback)
    : Index(index), _callback(std::move(callback))
{
	UpdateData(stone);
}

void BindingStoneData::UpdateData(const Record<DBBindingStone> &stone)
{
	if(!stone)
		return;
	// The record must be stored before CheckUpgradable runs, as that reads the member.
	BindingStone = stone;
	DbId = stone->Dbid();
	_gradeSpec = GetBindingStoneGrade(stone->Grade());
	LevelMax = BindingStoneSlot::IsMaxLevel(*stone);
	Upgradable = CheckUpgradable();
}

bool BindingStoneData::CheckUpgradable() const
{
	return BindingStone && CanPromote(*BindingStone);
}

bool BindingStoneData::IsNew(const DBBindingStone *stone)
{
	// The qualification is needed: a plain IsNew would find this member function instead of the
	// one in the namespace.
	return stone && Tavro::IsNew(*stone);
}

void BindingStoneData::DeleteNew()
{
	if(BindingStone)
		BindingStone->SetCountDelta(0);
}

void BindingStoneGridCell::Initialize()
{
	HearClicks(Slot);
}

void BindingStoneGridCell::UpdateContent(const std::shared_ptr<BindingStoneData> &entry)
{
	// Stored before the check, so that a cell recycled for a null entry no longer triggers its
	// former one.
	_data = entry;
	if(!entry || !entry->BindingStone)
		return Clear();
	Slot.If([&](BindingStoneSlot &slot) {
		slot.InvalidateCube(entry->BindingStone, {this, [this](const auto &) { Trigger(); }});
		slot.SetSelected(Shared->IsSelected(entry->DbId));
	});
	const auto *spec = GameDataManager::GetData<GameData::BindingStoneInfoSpec>(entry->Uid());
	SetText(Name, spec ? spec->Name() : "");
	Tag(entry->ShortCutKey, entry->Index);
}

void BindingStoneGridCell::Trigger()
{
	if(_data)
		_data->Trigger();
}

void BindingStoneGridCell::Clear()
{
	Slot.If([](BaseSlot &slot) { slot.Clear(); });
	SetText(Name, "");
}

} // namespace Tavro
