#include "TavroToggleGroup.h"

#include <utility>

namespace Tavro {

DESCRIBE(TavroToggleGroup, Component, Toggles, AdjustScale, Toggled)

static const float CHOSEN_SCALE = 1.2f;

void TavroToggleGroup::Init()
{
	if(std::exchange(_init, true))
		return;
	if(Toggles.empty())
		Toggles = Owner().AllBelow<TavroToggle>(true);
	for(int i = 0; i < Count(); ++i)
		Toggles[i].If([this, i](TavroToggle &toggle) {
			toggle.Index = i;
			toggle.CanBeOffOnClick = false;
			toggle.Changed.Add({this, [this, &toggle](bool isOn) { OnValueChanged(toggle, isOn); }});
		});
}

void TavroToggleGroup::SetSelectedIndex(int index)
{
	Init();
	_selectedIndex = index;
	Invalidate();
}

std::string TavroToggleGroup::SelectedId() const
{
	Ref<TavroToggle> toggle = GetToggle(_selectedIndex);
	return toggle ? toggle->Id : std::string();
}

void TavroToggleGroup::SetSelectedId(const std::string &id)
{
	Init();
	for(int i = 0; i < Count(); ++i)
		if(Toggles[i] && Toggles[i]->Id == id)
			return SetSelectedIndex(i);
}

void TavroToggleGroup::Invalidate()
{
	for(int i = 0; i < Count(); ++i)
		Toggles[i].If([this, i](TavroToggle &toggle) { toggle.SetIsOn(i == _selectedIndex); });
}

void TavroToggleGroup::OnValueChanged(TavroToggle &toggle, bool isOn)
{
	if(isOn) {
		SetSelectedIndex(toggle.Index);
		Toggled.Fire(*this, _selectedIndex);
		OnToggled(_selectedIndex, toggle);
	}
	if(AdjustScale)
		toggle.Owner().Scale = isOn ? Vec2{CHOSEN_SCALE, CHOSEN_SCALE} : Vec2{1, 1};
}

void TavroToggleGroup::SetToggleLabel(int index, const std::string &text)
{
	GetToggle(index).If([&](TavroToggle &toggle) { toggle.SetLabelText(text); });
}

void TavroToggleGroup::SetToggleLabelKey(int index, Key key)
{
	GetToggle(index).If([&](TavroToggle &toggle) { toggle.SetLabelLangKey(key); });
}

} // namespace Tavro
