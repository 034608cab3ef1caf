#pragma once

#include "Client/UI/Slots/AffixItemSlot.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Explains one of a dungeon's affixes.
class AffixTooltipPopup : public Component {
public:
	void Describe(Description &d) override;
	/// Closes for one that the data doesn't know.
	void Invalidate(uint64_t uid);

	Ref<AffixItemSlot> AffixItem;
	Ref<TavroText> Title, Desc;
};

} // namespace Tavro
