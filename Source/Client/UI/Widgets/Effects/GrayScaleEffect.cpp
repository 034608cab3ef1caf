/*
 * Combines with the state it finds: the stronger grey wins, while the brightness factors multiply.
 */
#include "GrayScaleEffect.h"

namespace Tavro {

DESCRIBE(GrayScaleEffect, Widget, EffectAmount, BrightnessAmount)

void GrayScaleEffect::Apply(Painter::State &state) const
{
	state.Grey = std::max(state.Grey, EffectAmount);
	state.Brightness *= BrightnessAmount;
}

} // namespace Tavro
