/*
 * Tracks the enabled canvases and works out which outermost ones to draw, and in what order. Shown
 * skips nested canvases and gives each other one a sort key: its Order, its scene's place, then
 * the sibling indices from the root down.
 */
#include "Engine/UI/Canvas.h"

#include "Engine/Objects/Object.h"
#include "Engine/Scenes/Scene.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Canvas, Widget, Order)

static auto &Enabled()
{
	static auto &enabled = *new std::vector<Canvas *>;
	return enabled;
}

void Canvas::OnEnable()
{
	Enabled().push_back(this);
}
void Canvas::OnDisable()
{
	std::erase(Enabled(), this);
}

std::vector<Canvas *> Canvas::Shown()
{
	std::vector<std::pair<std::vector<int>, Canvas *>> shown;
	for(Canvas *canvas : Enabled()) {
		Ref<Object> above = canvas->Owner().Parent();
		if(above && above->Above<Canvas>())
			continue;
		// The path of sibling indices from the root gives the tree order.
		std::vector<int> way;
		for(const Object *o = &canvas->Owner(); o; o = o->Parent().Get())
			way.push_back(o->Index());
		way.push_back(canvas->Owner().Scene()->Place());
		way.push_back(canvas->Order);
		// The way was gathered from the leaf up, with Order last. Reversed, Order decides first:
		// {0, 2, 5} sorts before {1, 0, 0}.
		std::reverse(way.begin(), way.end());
		shown.emplace_back(std::move(way), canvas);
	}
	std::sort(shown.begin(), shown.end());
	std::vector<Canvas *> all;
	for(const auto &one : shown)
		all.push_back(one.second);
	return all;
}

} // namespace Tavro
