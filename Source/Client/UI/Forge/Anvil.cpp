#include "Anvil.h"

#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Equipment/EquipInfoPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

DESCRIBE(Anvil, Component, GuideText, OkButton, Blocker)

void Anvil::SetAnimator(Ref<Animator> animator)
{
	_animator = animator;
	Animate("Reset");
}

void Anvil::Animate(const char *trigger)
{
	_animator.If([=](Animator &animator) { animator.Trigger(trigger); });
}

void Anvil::ShowGuide(Key key)
{
	SetActive(GuideText, true);
	SetLang(GuideText, key);
	SetActive(OkButton, false);
	SetActive(Blocker, false);
}

void Anvil::ShowInfo(const Record<DBEquip> &equip)
{
	if(equip)
		PopUp<EquipInfoPopup>(equip);
}

} // namespace Tavro
