/*
 * Compares the shapes of screen and reference by cross-multiplying, which needs no division; equal
 * shapes give 1.
 */
#include "TavroCanvasScaler.h"

namespace Tavro {

DESCRIBE(TavroCanvasScaler, Component, ReferenceResolution)

float TavroCanvasScaler::MatchWidthOrHeight() const
{
	Vec2 screen = Layout::Screen.Size();
	return screen.x * ReferenceResolution.y >= ReferenceResolution.x * screen.y;
}

} // namespace Tavro
