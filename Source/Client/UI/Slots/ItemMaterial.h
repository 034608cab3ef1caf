#pragma once

#include "Client/UI/Slots/CommonItem.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class TavroImage;
class TavroText;

/// Something that a piece of work takes or gives: an item, or mythril. A click explains it.
class ItemMaterial : public Component {
public:
	void Describe(Description &d) override;

	// What the player has, and what is needed: in red when it is too little.
	void Invalidate(uint64_t itemUid, uint64_t count, uint64_t maxCount);
	void Invalidate(const Record<DBItem> &item, uint64_t maxCount);
	void InvalidateMythril(uint64_t count, uint64_t maxCount) { Invalidate(uint64_t(0), count, maxCount); }
	// A plain number.
	void Invalidate(uint64_t itemUid, uint64_t count);
	void InvalidateMythril(uint64_t count) { Invalidate(uint64_t(0), count); }
	void OnClick();

	Ref<TavroImage> Icon, Grade, GradePlus;
	Ref<TavroText> Count;

private:
	CommonItem _shown;
};

} // namespace Tavro
