/*
 * Collects the item slots of an aligned row and fills them with rewards. InitAlignee gathers and
 * clears the slots as the aligner hands them over, and OnInitComplete hides them until SetRewards
 * shows those it needs.
 */
#include "ItemSlotGroup.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(ItemSlotGroup, Aligner)

void ItemSlotGroup::InitAlignee(int, Object &item)
{
	item.Get<ItemSlot>().If([this](ItemSlot &slot) {
		slot.Clear();
		_slots.push_back(slot);
	});
}

void ItemSlotGroup::OnInitComplete()
{
	Aligner::OnInitComplete();
	for(const Ref<ItemSlot> &slot : _slots)
		slot.If([](ItemSlot &slot) { slot.Hide(); });
}

Ref<ItemSlot> ItemSlotGroup::GetItemSlot(int index) const
{
	return index >= 0 && size_t(index) < _slots.size() ? _slots[size_t(index)] : nullptr;
}

void ItemSlotGroup::SetRewards(int goldDelta, int expDelta)
{
	// Counts the slots taken so far, so gold moves up when there is no experience: with 0
	// experience and 50 gold, slot 0 shows the gold and the rest are hidden.
	int used = 0;
	if(expDelta > 0)
		GetItemSlot(used++).If([=](ItemSlot &slot) { slot.SetExp(uint64_t(expDelta)); });
	if(goldDelta > 0)
		GetItemSlot(used++).If([=](ItemSlot &slot) { slot.SetGold(uint64_t(goldDelta)); });
	for(int i = 0; i < int(_slots.size()); ++i)
		SetActive(GetItemSlot(i), i < used);
}

} // namespace Tavro
