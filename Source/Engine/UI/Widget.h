#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class Painter;

/// A component that is seen, or that places the children of its object.
class Widget : public Component {
public:
	/// Draws itself into the area of its object, below the children.
	virtual void Draw(Painter &) {}
	/// Above the children.
	virtual void DrawOver(Painter &) {}
	/// The size that its content needs when it may be this wide.
	virtual Vec2 Measure(float) { return {}; }
	/// Whether it places the children of its object; then `Measure` counts them too.
	virtual bool PlacesChildren() const { return false; }
	virtual void Arrange(Rect) {}

	Widget *AsWidget() final { return this; }
};

} // namespace Tavro
