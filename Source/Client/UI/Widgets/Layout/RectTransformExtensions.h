#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Points and strips of the parent that an object can keep to.
enum class AnchorPresets {
	TopLeft,
	TopCenter,
	TopRight,
	MiddleLeft,
	MiddleCenter,
	MiddleRight,
	BottomLeft,
	BottomCenter,
	BottomRight,
	VertStretchLeft,
	VertStretchRight,
	VertStretchCenter,
	HorStretchTop,
	HorStretchMiddle,
	HorStretchBottom,
	StretchAll
};

/// The point of an object that lies there.
enum class PivotPresets {
	TopLeft,
	TopCenter,
	TopRight,
	MiddleLeft,
	MiddleCenter,
	MiddleRight,
	BottomLeft,
	BottomCenter,
	BottomRight
};

/// Places objects at fixed points of others. A number that is no preset changes nothing.
class RectTransformExtensions {
public:
	static void SetAnchoredPosition(Ref<Object> rect, AnchorPresets anchor, PivotPresets pivot, float posX, float posY);
	static void SetPivot(Object &rect, PivotPresets pivot);
	static void SetAnchor(Object &rect, AnchorPresets anchor, float posX, float posY);
	/// Places `rect` at a point of `target`, and makes it its child only if `setAsChild` is set.
	static void SetRelatedPosition(Ref<Object> rect, Ref<Object> target, AnchorPresets anchor, PivotPresets pivot, float posX,
	                               float posY, bool setAsChild = false);
};

} // namespace Tavro
