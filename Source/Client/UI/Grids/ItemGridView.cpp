/*
 * Shows stacks of the player's bag. An entry holds an id and a spec but not the record, which is
 * looked up through `UserManager` at each use; a stack that is gone therefore counts 0 and clears
 * its cell. Filling a cell also marks the record as checked and uses up its count of new copies.
 */
#include "ItemGridView.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ItemSlot.h"
#include "Rules/Rewards.h"

namespace Tavro {

DESCRIBE(ItemGridCell, Component, ItemSlot, RedDot)
DESCRIBE(ItemGridView, RecyclingList, GridCellTemplate)

ItemData::ItemData(int index, std::string itemId, uint64_t itemUid)
    : Index(index), ItemId(std::move(itemId)), _spec(GameDataManager::GetData<GameData::ItemSpec>(itemUid))
{
}

Record<DBItem> ItemData::Item() const
{
	return UserManager::Instance()->GetItem(ItemId);
}

int64_t ItemData::Count() const
{
	const auto item = Item();
	return item ? item->Count() : 0;
}

GameData::ItemType ItemData::ItemType() const
{
	return _spec ? _spec->ItemType() : GameData::Item_None;
}

bool ItemData::CanCombine() const
{
	// The type test also guards `_spec`: without a spec the type is `Item_None`, so the pointer is
	// not followed.
	return ItemType() == GameData::Item_Fragment && HasEnoughFragments(*_spec, Count());
}

int ItemData::SortingIsItemType(const ItemData &x, const ItemData &y, GameData::ItemType itemType)
{
	// If only x has the type, 0 - 1 = -1 puts x first; if both or neither have it, the result is 0
	// and a further comparison must decide.
	return (y.ItemType() == itemType) - (x.ItemType() == itemType);
}

void ItemGridCell::Initialize()
{
	HearClicks(ItemSlot);
}

void ItemGridCell::UpdateContent(const std::shared_ptr<ItemData> &entry)
{
	const auto item = entry ? entry->Item() : nullptr;
	if(!item)
		return Clear();
	ItemSlot.If([&](Tavro::ItemSlot &slot) {
		slot.SetDbItem(item);
		slot.SetSelected(Shared->IsSelected(entry->ItemId));
		slot.SetCovered(false);
	});
	Tag(entry->ShortCutKey, entry->SortIndex);
	item->SetCheck(true);
	UpdateRedDot(*entry);
}

void ItemGridCell::UpdateRedDot(const ItemData &entry)
{
	const auto item = entry.Item();
	const bool isNew = item && item->CountDelta() > 0;
	Tavro::SetEnabled(RedDot, isNew || entry.CanCombine());
	if(!isNew)
		return;
	// Reset after the dot is set: the next update finds 0 and drops the dot, unless the fragments
	// can be combined.
	item->SetCountDelta(0);
	RedDotManager::Instance()->CheckWarehouse();
}

void ItemGridCell::Trigger()
{
	TellClick(ItemSlot);
}

void ItemGridCell::Clear()
{
	ItemSlot.If([](BaseSlot &slot) { slot.Clear(); });
	Tavro::SetEnabled(RedDot, false);
}

} // namespace Tavro
