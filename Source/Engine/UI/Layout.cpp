/*
 * Sizes and places UI objects in two steps. Measure works from the children up and tells what an
 * object needs at a given width; Arrange works from the parent down and gives each child its part
 * of the area. Measures are kept by pass number and width, so Run and Now raise the number before
 * they arrange. A widget that places children takes over the ordered ones, while anchored children
 * are still placed here. The y axis points up: a rectangle's y is its lower edge.
 */
#include "Engine/UI/Layout.h"

#include "Engine/Objects/World.h"
#include "Engine/UI/Canvas.h"

#include <algorithm>

namespace Tavro {

Rect Layout::Screen{0, 0, 1080, 1920};

/// Measures are kept until the next pass.
static unsigned pass = 1;

void ReadValue(Length &value, const std::string &text)
{
	if(text == "fit" || text == "fill")
		value = text == "fit" ? Length::Fit : Length::Fill;
	else {
		float units;
		ReadValue(units, text);
		value = units;
	}
}

void ReadValue(Edges &value, const std::string &text)
{
	std::vector<float> n;
	ReadValue(n, text);
	if(n.size() != 1 && n.size() != 2 && n.size() != 4)
		Unreadable(text, "one, two or four numbers");
	// With a single number, n.back() is n[0] and all sides are equal. "10 20" gives 10 at the top
	// and bottom, 20 at the right and left.
	value = n.size() == 4 ? Edges{n[0], n[1], n[2], n[3]} : Edges{n[0], n.back(), n[0], n.back()};
}

void ReadValue(Anchors &value, const std::string &text)
{
	if(text == "cover" || text == "none") {
		value = {};
		value.kind = text == "cover" ? Anchors::Cover : Anchors::None;
		return;
	}
	if(text.find_first_of("0123456789") != std::string::npos) {
		std::vector<float> n;
		ReadValue(n, text);
		if(n.size() != 2 && n.size() != 4)
			Unreadable(text, "a point or a box");
		// With two numbers both corners are the same, which Arrange takes as a point; with four,
		// the last two are the upper right corner.
		value = {{n[0], n[1]}, {n[n.size() - 2], n.back()}};
		return;
	}
	// Each word sets one axis and the other stays in the middle: "top" gives (0.5, 1), "top right"
	// gives (1, 1).
	Vec2 point{.5f, .5f};
	for(const std::string &word : SplitWords(text))
		if(word == "left" || word == "right")
			point.x = word == "right";
		else if(word == "bottom" || word == "top")
			point.y = word == "top";
		else if(word != "center")
			Unreadable(text, "made of left, right, top, bottom, center");
	value = point;
	// Must follow the assignment, which makes the kind Free.
	value.kind = Anchors::Side;
}

static Rect Shrink(Rect r, const Edges &by)
{
	// Edges wider than the area leave a size of 0, not a negative one.
	return {r.x + by.left, r.y + by.bottom, std::max(0.f, r.w - by.left - by.right), std::max(0.f, r.h - by.top - by.bottom)};
}

bool Layout::IsOrdered(const Object &child)
{
	return child._active && child.At.kind == Anchors::None && !child._pose;
}

Vec2 Layout::Measure(Object &o, float width)
{
	// Only the last width is kept, so asking for another width in the same pass measures again.
	if(o._measuredIn == pass && o._measuredWidth == width)
		return o._measured;
	Vec2 frame{o.Padding.left + o.Padding.right, o.Padding.top + o.Padding.bottom};
	Vec2 margin{o.Margin.left + o.Margin.right, o.Margin.top + o.Margin.bottom};
	Vec2 need;
	// With both sizes in units the content does not matter, and neither widgets nor children are
	// asked.
	if(o.Width.kind != Length::Units || o.Height.kind != Length::Units) {
		// A width in units excludes the margin, but the width passed in includes it: 500 with
		// margins of 20 and paddings of 40 in total leaves 440.
		float inside = (o.Width.kind == Length::Units ? o.Width.units : width - margin.x) - frame.x;
		bool isPlaced = false;
		for(const auto &component : o._components)
			if(Widget *widget = component->AsWidget()) {
				Vec2 content;
				World::Guard(*widget, "Measure", [&] { content = widget->Measure(inside); });
				need = {std::max(need.x, content.x), std::max(need.y, content.y)};
				isPlaced |= widget->PlacesChildren();
			}
		// Strips add up along their own axis, and the largest need counts across it. A left strip
		// 100 wide followed by a child 200 wide needs 300.
		Vec2 strips;
		for(const auto &child : o._children)
			if(!isPlaced && child->_active && !child->_pose && child->At.kind != Anchors::Cover) {
				Vec2 size = Measure(*child, inside - strips.x);
				need = {std::max(need.x, strips.x + size.x), std::max(need.y, strips.y + size.y)};
				if(child->Dock == Dock::Left || child->Dock == Dock::Right)
					strips.x += size.x;
				if(child->Dock == Dock::Top || child->Dock == Dock::Bottom)
					strips.y += size.y;
			}
		need += frame;
	}
	if(o.Width.kind == Length::Units)
		need.x = o.Width.units;
	if(o.Height.kind == Length::Units)
		need.y = o.Height.units;
	o._measuredIn = pass;
	o._measuredWidth = width;
	// The margin is added last, so 120 units with 10 at each side take up 140.
	return o._measured = need + margin;
}

void Layout::Arrange(Object &o, Rect area)
{
	o.Area = Shrink(area, o.Margin);
	o._isPlaced = true;
	// What has a size of its own keeps it, in the middle of a larger place.
	if(o.Width.kind == Length::Units) {
		// In a place that is too small the shift is negative, and the object sticks out equally at
		// both sides.
		o.Area.x += (o.Area.w - o.Width.units) / 2;
		o.Area.w = o.Width.units;
	}
	if(o.Height.kind == Length::Units) {
		o.Area.y += (o.Area.h - o.Height.units) / 2;
		o.Area.h = o.Height.units;
	}
	if(o._children.empty())
		return;
	Rect rest = Shrink(o.Area, o.Padding);
	// Stays as it is while strips are cut from rest: free points and boxes refer to this area,
	// sides to what is left.
	const Rect whole = rest;
	bool isPlaced = false;
	for(const auto &component : o._components)
		if(Widget *widget = component->AsWidget(); widget && widget->PlacesChildren()) {
			World::Guard(*widget, "Arrange", [&] { widget->Arrange(rest); });
			isPlaced = true;
		}
	// The order of the children matters: one that fills gets what is left at its turn, and strips
	// docked after it do not make it smaller.
	for(const auto &child : o._children) {
		const Anchors &at = child->At;
		if(!child->_active || child->_pose || (isPlaced && at.kind == Anchors::None))
			continue;
		if(at.kind == Anchors::Cover) {
			Arrange(*child, o.Area);
			continue;
		}
		if(at.kind == Anchors::Free && at.min != at.max) {
			Vec2 low = whole.At(at.min), high = whole.At(at.max);
			Arrange(*child, {low.x, low.y, high.x - low.x, high.y - low.y});
			continue;
		}
		if(at.kind == Anchors::None && child->Dock == Dock::None) {
			Arrange(*child, rest);
			continue;
		}
		Vec2 size = Measure(*child, rest.w);
		Rect place = rest;
		if(at.kind != Anchors::None) {
			// Inside the side it keeps to; or with its pivot on the point.
			bool isFree = at.kind == Anchors::Free;
			if(!isFree)
				size = {child->Width.kind == Length::Fill ? rest.w : size.x,
				        child->Height.kind == Length::Fill ? rest.h : size.y};
			// For a side, the same fraction picks the point and the object's own share. At the
			// right of a space 300 wide, an object 100 wide begins at 300 - 100 = 200 and so ends
			// at the edge.
			Vec2 point = (isFree ? whole : rest).At(at.min), share = isFree ? child->Pivot : at.min;
			place = {point.x - size.x * share.x, point.y - size.y * share.y, size.x, size.y};
		}
		else if(child->Dock == Dock::Top || child->Dock == Dock::Bottom) {
			place.h = size.y;
			// Taken off before rest.Top() is read: with 100 left from y 0, a top strip of 30
			// leaves 70 and begins at y 70.
			rest.h -= size.y;
			if(child->Dock == Dock::Top)
				place.y = rest.Top();
			else
				rest.y += size.y;
		}
		else {
			place.w = size.x;
			rest.w -= size.x;
			if(child->Dock == Dock::Right)
				place.x = rest.Right();
			else
				rest.x += size.x;
		}
		Arrange(*child, place);
	}
}

void Layout::Run()
{
	++pass;
	for(Canvas *canvas : Canvas::Shown())
		Arrange(canvas->Owner(), Screen);
}

void Layout::Now(const Object &object)
{
	// The topmost ancestor with a widget is the layout's root.
	Object *sheet = nullptr;
	// The search ends below an object with a pose. If no widget is found, nothing is placed, and
	// Need will try again next time.
	for(Object *o = const_cast<Object *>(&object); o && !o->_pose; o = o->_parent)
		if(std::any_of(o->_components.begin(), o->_components.end(), [](const auto &c) { return c->AsWidget(); }))
			sheet = o;
	++pass;
	if(sheet)
		Arrange(*sheet, Screen);
}

void Layout::Need(const Object &object)
{
	// An area from an earlier pass is enough here, even if something has changed since.
	if(!object._isPlaced)
		Now(object);
}

} // namespace Tavro
