/*
 * Fills a row of slots and reveals them one by one. UpdateContents fills each slot at once but
 * leaves showing it to a delayed tween kept in _reveals, which Clear cancels.
 */
#include "GenericItemSlotView.h"

namespace Tavro {

DESCRIBE(GenericItemSlotView, TavroView, Slots)

void GenericItemSlotView::Clear()
{
	// Pending reveals go first, or they would show slots that have just been emptied.
	for(const Tween &reveal : std::exchange(_reveals, {}))
		reveal.Cancel();
	for(const Ref<GenericItemSlot> &slot : Slots)
		slot.If([](GenericItemSlot &slot) {
			slot.Clear();
			slot.Hide();
		});
}

void GenericItemSlotView::OnCellClicked(const Callback<int, BaseSlot &> &callback)
{
	for(const Ref<GenericItemSlot> &slot : Slots)
		slot.If([&](GenericItemSlot &slot) {
			// SlotIndex is read at the click, so it is the one given by the latest UpdateContents.
			slot.SetClickListener({this, [callback](BaseSlot &clicked) { callback(clicked.SlotIndex, clicked); }});
		});
}

Ref<GenericItemSlot> GenericItemSlotView::GetSlot(int index) const
{
	return index >= 0 && size_t(index) < Slots.size() ? Slots[size_t(index)] : nullptr;
}

void GenericItemSlotView::UpdateContents(const std::vector<std::shared_ptr<GenericItemData>> &data)
{
	// The index advances only when a slot is filled, so null entries leave no gap: a, null, b land
	// in slots 0 and 1, shown after 0.5 and 0.7.
	int index = 0;
	for(const auto &datum : data)
		if(const Ref<GenericItemSlot> slot = datum ? GetSlot(index) : nullptr) {
			slot->SlotIndex = index;
			slot->SetItem(datum);
			_reveals.push_back(Tween::Call(*this, .5f + .2f * float(index++), {slot.Get(), [slot] { slot->Show(); }}));
		}
}

} // namespace Tavro
