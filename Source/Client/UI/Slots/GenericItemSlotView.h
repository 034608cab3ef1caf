#pragma once

#include "Client/UI/Slots/GenericItemSlot.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

/// A few slots that appear one after the other.
class GenericItemSlotView : public TavroView {
public:
	void Describe(Description &d) override;

	/// Also keeps back the slots that have yet to appear.
	void Clear();
	void OnCellClicked(const Callback<int, BaseSlot &> &callback);
	Ref<GenericItemSlot> GetSlot(int index) const;
	/// Entries without a slot are left out.
	void UpdateContents(const std::vector<std::shared_ptr<GenericItemData>> &data);

	std::vector<Ref<GenericItemSlot>> Slots;

private:
	std::vector<Tween> _reveals;
};

} // namespace Tavro
