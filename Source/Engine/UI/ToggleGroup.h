#pragma once

#include "Engine/UI/Toggle.h"

namespace Tavro {

/// Of the toggles below it one is on, and only one.
class ToggleGroup : public Component {
public:
	void Describe(Description &d) override;

	/// In the order in which they joined: that of the tree.
	std::vector<Ref<Toggle>> Toggles() const;
	Ref<Toggle> FirstOn() const;

	/// The one that is on may be switched off by hand.
	bool AllowSwitchOff = false;

private:
	void SwitchOffOthers(const Toggle &on, bool notify);

	std::vector<Ref<Toggle>> _toggles;
	friend class Toggle;
};

} // namespace Tavro
