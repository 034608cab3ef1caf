#pragma once

#include "Engine/UI/Selectable.h"

namespace Tavro {

/// Makes its object clickable.
class Button : public Selectable {
public:
	void Describe(Description &d) override;
	void OnPointerClick(const PointerEvent &) override { Press(); }
	/// Clicks the button, unless it is disabled.
	void Press()
	{
		if(CanBeUsed())
			Click.Fire(*this);
	}

	BoundEvent<> Click;
};

} // namespace Tavro
