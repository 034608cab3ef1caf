/*
 * Saves the painter's state, lets the derived effect change it for this object, and puts grey,
 * brightness and flat colour back before the content is drawn.
 */
#include "GraphicEffect.h"

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

void GraphicEffect::SetApplied(bool set)
{
	if(!Owner().Get<Image>() && !Owner().Get<Label>())
		return WritePlatformLog(LogChannel::Error, "Please attach component to a Graphical UI component");
	_isApplied = set;
}

void GraphicEffect::Prepare(Painter::Scope &scope)
{
	Painter::State &state = *scope.operator->();
	// Saved even without an active effect, because PrepareContent restores from it in either case.
	_before = state;
	if(_isApplied)
		Apply(state);
}

void GraphicEffect::PrepareContent(Painter::Scope &scope)
{
	scope->Grey = _before.Grey;
	scope->Brightness = _before.Brightness;
	scope->Flat = _before.Flat;
}

} // namespace Tavro
