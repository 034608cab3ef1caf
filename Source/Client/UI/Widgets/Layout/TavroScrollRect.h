#pragma once

#include "Engine/UI/ScrollArea.h"

namespace Tavro {

/// A scroll area that tells its screen when the player takes hold of it and lets go.
class TavroScrollRect : public ScrollArea {
public:
	void Describe(Description &d) override;
	void OnBeginDrag(const PointerEvent &event) override;
	void OnEndDrag(const PointerEvent &event) override;

	Callback<const PointerEvent &> BeginDragCallback, EndDragCallback;
};

} // namespace Tavro
