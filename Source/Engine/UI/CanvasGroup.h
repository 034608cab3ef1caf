#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// Fades its object with everything below, or makes all of that deaf to touches. They end there all the same: nothing
/// behind is pressed through it.
class CanvasGroup : public Widget {
public:
	void Describe(Description &d) override;
	void Prepare(Painter::Scope &scope) override { scope->Alpha *= Alpha; }

	float Alpha = 1;
	bool Interactable = true;
};

} // namespace Tavro
