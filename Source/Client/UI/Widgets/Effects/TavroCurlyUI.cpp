/*
 * Takes the label on its own object when UiGraphic is not set already.
 */
#include "TavroCurlyUI.h"

namespace Tavro {

DESCRIBE(TavroCurlyUI, Component, UiGraphic)

void TavroCurlyUI::OnCreate()
{
	if(!UiGraphic)
		UiGraphic = Owner().Get<Label>();
}

} // namespace Tavro
