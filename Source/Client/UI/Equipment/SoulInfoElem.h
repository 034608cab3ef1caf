#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class FitToChildren;
class Image;
class TavroText;

/// A soul skill with its level; dimmed while it is inactive.
class SoulInfoElem : public Component {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(uint64_t soulUid, int level, bool active);
	void SetActive(bool active);

	Ref<Image> TagBG;
	Ref<TavroText> Tag, Description;
	Ref<FitToChildren> Fit;
};

} // namespace Tavro
