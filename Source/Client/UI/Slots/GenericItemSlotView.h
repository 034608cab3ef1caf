#pragma once

#include "Client/UI/Slots/GenericItemSlot.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

/// A few places for things, which come one after the other.
class GenericItemSlotView : public TavroView {
public:
	void Describe(Description &d) override;

	/// Nothing comes any more, either.
	void Clear();
	void OnCellClicked(const Callback<int, BaseSlot &> &callback);
	Ref<GenericItemSlot> GetSlot(int index) const;
	/// As many as there are places for.
	void UpdateContents(const std::vector<std::shared_ptr<GenericItemData>> &data);

	std::vector<Ref<GenericItemSlot>> Slots;

private:
	std::vector<Tween> _reveals;
};

} // namespace Tavro
