#include "ItemSlotGroup.h"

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
	for(const Ref<ItemSlot> &slot : _slots)
		slot.If([&](ItemSlot &slot) {
			const int exp = std::exchange(expDelta, 0), gold = exp > 0 ? 0 : std::exchange(goldDelta, 0);
			if(exp > 0)
				slot.SetExp(uint64_t(exp));
			else if(gold > 0)
				slot.SetGold(uint64_t(gold));
			slot.Owner().SetActive(exp > 0 || gold > 0);
		});
}

} // namespace Tavro
