/*
 * Combines its grey and brightness with the inherited ones; a disabled control ignores the pressed
 * state.
 */
#include "Selectable.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Selectable, Widget, Interactable)

void Selectable::Prepare(Painter::Scope &scope)
{
	if(!Interactable) {
		scope->Grey = std::max(scope->Grey, .8f);
		scope->Brightness *= .75f;
	}
	else if(_isPressed)
		scope->Brightness *= 1.15f;
}

} // namespace Tavro
