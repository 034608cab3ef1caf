#pragma once

#include "Engine/Objects/Values.h"

#include <string>

namespace Tavro {

class Object;

/// A width or a height: units, as much as the content needs, or a share of what is left.
struct Length {
	enum Kind : uint8_t { Default, Units, Fit, Fill } kind = Default;
	float units = 0;

	Length() = default;
	Length(Kind kind) : kind(kind) {}
	Length(float units) : kind(Units), units(units) {}
	bool operator==(const Length &) const = default;
};
/// "120", "fit", "fill".
void ReadValue(Length &value, const std::string &text);

struct Edges {
	float top = 0, right = 0, bottom = 0, left = 0;

	bool operator==(const Edges &) const = default;
};
/// Parses one value (all sides), two (vertical, horizontal) or four (top, right, bottom, left).
void ReadValue(Edges &value, const std::string &text);

NAMED_ENUM(Dock, None = 0, Top = 1, Bottom = 2, Left = 3, Right = 4)

/// The part of the parent that an object is anchored to: a point, when both corners are the same, or a box that it fills.
struct Anchors {
	enum Kind : uint8_t { None, Side, Free, Cover } kind = None;
	/// Fractions of the parent's width and height.
	Vec2 min, max;

	Anchors() = default;
	Anchors(Vec2 point) : kind(Free), min(point), max(point) {}
	Anchors(Vec2 min, Vec2 max) : kind(Free), min(min), max(max) {}
	bool operator==(const Anchors &) const = default;
};
/// "top right", "center", "cover" (the whole parent, padding included), "0.5 1" (a point), "0 0 1 0.9" (a box).
void ReadValue(Anchors &value, const std::string &text);

/// How the layout places an object in its parent.
///   Dock      takes a strip off that side of what is left of the parent
///   At        lies over what is left: at a side, a corner or the center, inside it; with its pivot on a free point;
///             or filling a box. Rows, columns and grids leave such a child out of their order
///   neither   fills what is left
/// A width or height in units is always kept; where there is more room, the object is centred.
struct Placement {
	Tavro::Dock Dock = Tavro::Dock::None;
	Anchors At;
	Length Width, Height;
	Edges Margin, Padding;
	/// The pivot, in fractions of its own size: the point that is anchored, and the centre of scaling and rotation.
	Vec2 Pivot{.5f, .5f};
};

/// Gives every object below a canvas its area. Runs at the end of every frame, and never touches what belongs to
/// animation: offset, scale, turn and alpha.
class Layout {
public:
	/// The size that an object needs with its margin, when it may be this wide.
	static Vec2 Measure(Object &object, float width);
	/// Gives the object its area and places everything in it.
	static void Arrange(Object &object, Rect area);
	/// Whether a row, a column or a grid places this child: it is active, and has no place of its own.
	static bool IsOrdered(const Object &child);

	/// Lays out all canvases on the screen.
	static void Run();
	/// Lays out this object's canvas immediately, for code that needs sizes before the end of the frame.
	static void Now(const Object &object);
	/// Like `Now`, but only if the object has no area yet.
	static void Need(const Object &object);

	/// The virtual screen; no less than 1080 x 1920.
	static Rect Screen;
};

} // namespace Tavro
