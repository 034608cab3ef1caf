/*
 * Keeps toggles in joining order, passes over empty references, and switches the others off when
 * one goes on.
 */
#include "ToggleGroup.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(ToggleGroup, Component, AllowSwitchOff)

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const
{
	std::vector<Ref<Toggle>> all;
	std::ranges::copy_if(_toggles, std::back_inserter(all), [](const Ref<Toggle> &toggle) { return bool(toggle); });
	return all;
}

Ref<Toggle> ToggleGroup::FirstOn() const
{
	auto on = std::ranges::find_if(_toggles, [](const Ref<Toggle> &toggle) { return toggle && toggle->IsOn(); });
	return on == _toggles.end() ? Ref<Toggle>() : *on;
}

void ToggleGroup::SwitchOffOthers(const Toggle &on, bool notify)
{
	// Walks a copy, since a listener may change the group's list.
	for(const Ref<Toggle> &toggle : Toggles())
		if(toggle && toggle.Get() != &on && toggle->_isOn) {
			// Set directly, because `Toggle::Set` could refuse to switch off the group's first
			// active toggle.
			toggle->_isOn = false;
			toggle->ShowState();
			if(notify)
				toggle->Changed.Fire(*toggle, false);
		}
}

} // namespace Tavro
