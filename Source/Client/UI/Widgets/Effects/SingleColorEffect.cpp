/*
 * Replaces the flat colour in the painter's state whenever the base applies the effect.
 */
#include "SingleColorEffect.h"

namespace Tavro {

DESCRIBE(SingleColorEffect, Widget, Colour)

void SingleColorEffect::Apply(Painter::State &state) const
{
	state.Flat = Colour;
}

} // namespace Tavro
