#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// Fades its object and descendants, or makes them non-interactive. They still block touches to what lies behind.
class CanvasGroup : public Widget {
public:
	void Describe(Description &d) override;
	void Prepare(Painter::Scope &scope) override { scope->Alpha *= Alpha; }

	float Alpha = 1;
	bool Interactable = true;
};

} // namespace Tavro
