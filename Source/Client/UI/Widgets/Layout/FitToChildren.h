#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// A frame that is as high as everything shown in it, one below the other. Screens ask for it after filling it; the
/// frames around it follow.
class FitToChildren : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate();

	/// Replaced by those of a column on the same object.
	float TopMargin = 0, BottomMargin = 0, Spacing = 0;
};

} // namespace Tavro
