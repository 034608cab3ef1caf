/*
 * Restarts two tweens for each part on every enabling, one for its size and one for its alpha.
 */
#include "TouchEffect.h"

#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(TouchEffect, Component, Ring, Spark)

static void Grow(Object &part, float from, float to, float seconds)
{
	// The last run left the part large and transparent.
	part.Scale = {from, from};
	part.Alpha = .9f;
	Tween::Scale(part, to, seconds).SetEase(Ease::OutCubic);
	Tween::Alpha(part, 0, seconds);
}

void TouchEffect::OnEnable()
{
	Ring.If([](Object &part) { Grow(part, .3f, 1, .35f); });
	Spark.If([](Object &part) { Grow(part, .5f, 1.2f, .5f); });
}

} // namespace Tavro
