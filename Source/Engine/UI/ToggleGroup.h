#pragma once

#include "Engine/UI/Toggle.h"

namespace Tavro {

/// A radio group: only one of the toggles below it is on.
class ToggleGroup : public Component {
public:
	void Describe(Description &d) override;

	/// In the order in which they joined: that of the tree.
	std::vector<Ref<Toggle>> Toggles() const;
	Ref<Toggle> FirstOn() const;

	/// Lets the player switch the active toggle off.
	bool AllowSwitchOff = false;

private:
	void SwitchOffOthers(const Toggle &on, bool notify);

	std::vector<Ref<Toggle>> _toggles;
	friend class Toggle;
};

} // namespace Tavro
