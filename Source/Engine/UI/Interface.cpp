/*
 * Walks the object trees of the shown canvases, either to paint them or to find what lies under a
 * point. Both walks skip a hidden object together with everything below it, and both go through
 * parents before children. Since later objects are painted over earlier ones, the hit list is
 * reversed at the end.
 */
#include "Interface.h"

#include "Engine/Objects/World.h"
#include "Engine/Rendering/Painter.h"
#include "Engine/UI/Canvas.h"

#include <algorithm>

namespace Tavro {

static bool IsHidden(const Object &object)
{
	// Enabled or not, one hiding widget is enough to hide the object.
	auto hides = [](const auto &component) {
		const Widget *widget = component->AsWidget();
		return widget && widget->IsHiding();
	};
	return !object.IsActiveSelf() || std::ranges::any_of(object.Components(), hides);
}

void Interface::Draw(Painter &painter)
{
	for(Canvas *canvas : Canvas::Shown())
		Draw(canvas->Owner(), painter);
}

void Interface::Draw(const Object &object, Painter &painter)
{
	if(object.Alpha <= 0 || IsHidden(object))
		return;
	Painter::Scope scope(painter);
	if(object.IsMoved())
		scope->Place = scope->Place * object.OwnTransform();
	scope->Alpha *= object.Alpha;

	// Each call is guarded on its own, widget by widget, and disabled widgets are left out.
	auto each = [&object](auto &&call) {
		for(const auto &component : object.Components())
			if(Widget *widget = component->AsWidget(); widget && component->IsEnabled())
				World::Guard(*widget, "Draw", [&] { call(*widget); });
	};
	each([&](Widget &widget) { widget.Prepare(scope); });
	each([&](Widget &widget) { widget.Draw(painter); });
	// Comes after the object's own drawing, so its changes to the scope reach only the children
	// and DrawOver.
	each([&](Widget &widget) { widget.PrepareContent(scope); });
	for(const auto &child : object.ChildrenInPlace())
		Draw(*child, painter);
	each([&](Widget &widget) { widget.DrawOver(painter); });
}

static void Pick(Object &object, Vec2 point, std::vector<Ref<Object>> &hits)
{
	if(IsHidden(object))
		return;
	if(object.IsMoved())
		point = object.OwnTransform().Inverse() * point;
	// One widget is enough to make the object solid, but all must be open for the children to be
	// tried. Without widgets the object is not hit itself and lets the point through.
	bool solid = false, open = true;
	for(const auto &component : object.Components())
		if(Widget *widget = component->AsWidget(); widget && component->IsEnabled()) {
			solid |= widget->IsSolid(point);
			open &= widget->IsOpen(point);
		}
	if(solid)
		hits.push_back(object);
	if(open)
		for(const auto &child : object.ChildrenInPlace())
			Pick(*child, point, hits);
}

std::vector<Ref<Object>> Interface::Hits(Vec2 point)
{
	std::vector<Ref<Object>> hits;
	for(Canvas *canvas : Canvas::Shown())
		Pick(canvas->Owner(), point, hits);
	std::ranges::reverse(hits);
	return hits;
}

} // namespace Tavro
