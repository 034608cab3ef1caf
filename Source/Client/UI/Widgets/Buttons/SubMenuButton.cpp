#include "SubMenuButton.h"

namespace Tavro {

DESCRIBE(SubMenuButton, Component, Caption, Button, RedDot, Icon, ApplyCustom, OnClick, OnDisabledClick, Interactable,
         OnButtonClick)

void SubMenuButton::OnButtonClick()
{
	(Interactable ? OnClick : OnDisabledClick).Fire(*this);
}

void SubMenuButton::ShowRedDot(bool show)
{
	RedDot.If([show](Image &dot) { dot.SetEnabled(show); });
}

void SubMenuButton::ApplyCustom()
{
	if(Button && !Icon.empty())
		Button->Owner().Get<Image>().If([this](Image &image) { image.Icon = Icon; });
}

} // namespace Tavro
