#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Painter.h"

namespace Tavro {

/// The base class of UI components that draw, or that lay out their object's children.
class Widget : public Component {
public:
	/// Changes the painter's state (clip, colours, transform) for the object and its descendants.
	virtual void Prepare(Painter::Scope &) {}
	/// Like `Prepare`, for the descendants only.
	virtual void PrepareContent(Painter::Scope &) {}
	/// Draws itself into the area of its object, below the children.
	virtual void Draw(Painter &) {}
	/// Draws on top of the children.
	virtual void DrawOver(Painter &) {}
	/// The size that its content needs when it may be this wide.
	virtual Vec2 Measure(float) { return {}; }
	/// Whether it places the children of its object; then `Measure` counts them too.
	virtual bool PlacesChildren() const { return false; }
	virtual void Arrange(Rect) {}
	/// Whether it blocks a touch at this point.
	virtual bool IsSolid(Vec2) const { return false; }
	/// Whether its object is neither drawn nor touched, with all below it.
	virtual bool IsHiding() const { return false; }
	/// Whether descendants are visible and touchable at this point, that is, not clipped.
	virtual bool IsOpen(Vec2) const { return true; }

	Widget *AsWidget() final { return this; }
};

} // namespace Tavro
