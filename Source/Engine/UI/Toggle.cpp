/*
 * Switches between two states and keeps its group consistent. Clicks and setters meet in `Set`,
 * which refuses to switch off a group's active toggle unless the group allows it.
 */
#include "Toggle.h"

#include "Engine/UI/ToggleGroup.h"

namespace Tavro {

static const Registered<Toggle> registeredToggle("Toggle");

void Toggle::Describe(Description &d)
{
	using Self = Toggle;
	Selectable::Describe(d);
	d.Add("IsOn", *this, &Self::_isOn);
	FOR_EACH(DESCRIBE_MEMBER, Changed, On, Off)
}

void Toggle::OnCreate()
{
	if(!_group)
		SetGroup(Owner().Above<ToggleGroup>());
	ShowState();
}

void Toggle::SetGroup(Ref<ToggleGroup> group)
{
	// Leaves the old group before joining the new one, so that it is never listed in both.
	Ref<Toggle> self(*this);
	_group.If([&](ToggleGroup &old) { std::erase(old._toggles, self); });
	_group = group;
	_group.If([&](ToggleGroup &now) { now._toggles.push_back(self); });
}

void Toggle::OnPointerClick(const PointerEvent &)
{
	if(CanBeUsed())
		SetIsOn(!_isOn);
}

void Toggle::Set(bool on, bool notify)
{
	// Of a group, the one that is on stays on.
	if(on == _isOn ||
	   (!on && _group && !_group->AllowSwitchOff && _group->FirstOn() == Ref<Toggle>(*this) && IsActiveAndEnabled()))
		return;
	// The state is stored before any event, so listeners see the new one. The others' events come
	// before this toggle's own.
	_isOn = on;
	ShowState();
	if(on && _group)
		_group->SwitchOffOthers(*this, notify);
	if(notify)
		Changed.Fire(*this, on);
}

void Toggle::ShowState()
{
	On.If([this](Object &on) { on.SetActive(_isOn); });
	Off.If([this](Object &off) { off.SetActive(!_isOn); });
}

} // namespace Tavro
