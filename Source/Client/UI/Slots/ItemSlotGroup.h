#pragma once

#include "Client/UI/Slots/ItemSlot.h"
#include "Client/UI/Widgets/Layout/Aligner.h"

namespace Tavro {

/// A few item slots in a row.
class ItemSlotGroup : public Aligner {
public:
	void Describe(Description &d) override;

	/// None outside the row.
	Ref<ItemSlot> GetItemSlot(int index) const;
	/// Experience, then gold; what there is none of is left out.
	void SetRewards(int goldDelta, int expDelta);

protected:
	void InitAlignee(int index, Object &item) override;
	void OnInitComplete() override;

private:
	std::vector<Ref<ItemSlot>> _slots;
};

} // namespace Tavro
