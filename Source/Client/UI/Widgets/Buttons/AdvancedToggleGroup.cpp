#include "AdvancedToggleGroup.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(AdvancedToggleGroup, ToggleGroup, AdjustScale, ScaleFactor, OnValueChanged)

void AdvancedToggleGroup::SetSelectedIndex(int index)
{
	GetToggle(index).If([](Toggle &toggle) { toggle.SetIsOn(true); });
}

Ref<Toggle> AdvancedToggleGroup::GetToggle(int index) const
{
	auto toggles = Toggles();
	return index >= 0 && index < int(toggles.size()) ? toggles[index] : nullptr;
}

int AdvancedToggleGroup::GetToggleIndex(Ref<Toggle> toggle) const
{
	auto toggles = Toggles();
	auto found = std::ranges::find(toggles, toggle);
	return toggle && found != toggles.end() ? int(found - toggles.begin()) : -1;
}

void AdvancedToggleGroup::OnValueChanged(bool isOn)
{
	if(Ref<Toggle> on = FirstOn(); on && isOn)
		OnToggled(SelectedIndex(), *on);
	if(AdjustScale && !IsInvoking(&AdvancedToggleGroup::AdjustToggleScale))
		InvokeAfter(&AdvancedToggleGroup::AdjustToggleScale, 0);
}

void AdvancedToggleGroup::AdjustToggleScale()
{
	for(const Ref<Toggle> &toggle : Toggles())
		toggle->Owner().Scale = toggle->IsOn() ? Vec2{ScaleFactor, ScaleFactor} : Vec2{1, 1};
}

} // namespace Tavro
