#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Painter.h"

namespace Tavro {

/// A component that is seen, or that places the children of its object.
class Widget : public Component {
public:
	/// Changes how its whole object is drawn, with everything below it: clip, colours, place.
	virtual void Prepare(Painter::Scope &) {}
	/// The same for what is below it alone.
	virtual void PrepareContent(Painter::Scope &) {}
	/// Draws itself into the area of its object, below the children.
	virtual void Draw(Painter &) {}
	/// Above the children.
	virtual void DrawOver(Painter &) {}
	/// The size that its content needs when it may be this wide.
	virtual Vec2 Measure(float) { return {}; }
	/// Whether it places the children of its object; then `Measure` counts them too.
	virtual bool PlacesChildren() const { return false; }
	virtual void Arrange(Rect) {}
	/// Whether a touch at this point ends here, instead of going through to what lies behind.
	virtual bool IsSolid(Vec2) const { return false; }
	/// Whether its object is neither drawn nor touched, with all below it.
	virtual bool IsHiding() const { return false; }
	/// Whether what is below its object can be seen, and touched, at this point.
	virtual bool IsOpen(Vec2) const { return true; }

	Widget *AsWidget() final { return this; }
};

} // namespace Tavro
