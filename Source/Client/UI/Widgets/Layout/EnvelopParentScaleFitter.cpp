/*
 * Scales an interface object evenly from its laid-out size, and leaves it alone while a side is
 * empty.
 */
#include "EnvelopParentScaleFitter.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(EnvelopParentScaleFitter, Component)

void EnvelopParentScaleFitter::UpdateRatio()
{
	Layout::Need(Owner());
	Vec2 size = Owner().Area.Size();
	if(!Owner().IsInterface() || size.x <= 0 || size.y <= 0)
		return;
	// The larger ratio covers both sides: on a screen of 1080 by 1920, an object of 1080 by 960
	// gets 2, not 1.
	float scale = std::max(Layout::Screen.w / size.x, Layout::Screen.h / size.y);
	Owner().Scale = {scale, scale};
}

} // namespace Tavro
