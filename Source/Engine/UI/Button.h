#pragma once

#include "Engine/UI/Selectable.h"

namespace Tavro {

/// Makes its object something to press.
class Button : public Selectable {
public:
	void Describe(Description &d) override;
	void OnPointerClick(const PointerEvent &) override { Press(); }
	/// What a click does, unless it is switched off.
	void Press()
	{
		if(CanBeUsed())
			Click.Fire(*this);
	}

	BoundEvent<> Click;
};

} // namespace Tavro
