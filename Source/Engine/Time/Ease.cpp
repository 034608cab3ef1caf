#include "Engine/Time/Ease.h"

#include <cmath>

namespace Tavro {

static float Bounce(float t)
{
	// A bounce: four arcs, each lower and shorter than the one before.
	static constexpr float arcs[][3] = {
	    {1 / 2.75f, 0, 0}, {2 / 2.75f, 1.5f / 2.75f, .75f}, {2.5f / 2.75f, 2.25f / 2.75f, .9375f}};
	for(auto [end, middle, low] : arcs)
		if(t < end)
			return 7.5625f * (t - middle) * (t - middle) + low;
	return 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + .984375f;
}

/// The ease-in of each family; ease-out and in-out are mirrored from it.
static float In(int family, float t)
{
	switch(family) {
	case 0:
		return t * t;
	case 1:
		return t * t * t;
	case 2:
		return t * t * t * t;
	case 3:
		return t * t * t * t * t;
	case 4:
		return 1 - std::cos(t * float(M_PI) / 2);
	case 5:
		return t <= 0 ? 0 : std::exp2(10 * (t - 1));
	case 6:
		return 1 - std::sqrt(1 - t * t);
	case 7:
		return 1 - Bounce(1 - t);
	default:
		return t * t * (2.70158f * t - 1.70158f);
	}
}

float Eased(Ease ease, float t)
{
	if(ease <= Ease::Linear || t <= 0 || t >= 1)
		return t;
	int number = int(ease) - int(Ease::OutQuad), family = number / 3, way = number % 3;
	// The first family lists its ease-out before its ease-in.
	if(family == 0 && way < 2)
		way = 1 - way;
	switch(way) {
	case 0:
		return In(family, t);
	case 1:
		return 1 - In(family, 1 - t);
	default:
		return t < .5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
	}
}

} // namespace Tavro
