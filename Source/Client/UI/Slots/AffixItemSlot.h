#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"

namespace Tavro {

/// One of a dungeon's affixes. A tap explains it.
class AffixItemSlot : public Component {
public:
	void Describe(Description &d) override;

	/// Hides for an affix that the data does not know.
	void Invalidate(uint64_t affixUid);
	void OnClick();

	Ref<TavroImage> Icon;
	bool ShowTooltip = true;

private:
	uint64_t _uid = 0;
};

} // namespace Tavro
