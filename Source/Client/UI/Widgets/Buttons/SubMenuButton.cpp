#include "SubMenuButton.h"

namespace Tavro {

DESCRIBE(SubMenuButton, Component, Caption, Button, RedDot, OnClick, OnDisabledClick, Interactable, OnButtonClick)

void SubMenuButton::OnButtonClick()
{
	(Interactable ? OnClick : OnDisabledClick).Fire(*this);
}

void SubMenuButton::ShowRedDot(bool show)
{
	RedDot.If([show](Image &dot) { dot.SetEnabled(show); });
}

} // namespace Tavro
