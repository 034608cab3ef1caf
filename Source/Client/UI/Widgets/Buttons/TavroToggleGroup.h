#pragma once

#include "Client/UI/Widgets/Buttons/TavroToggle.h"

namespace Tavro {

/// Toggles of which one is chosen, by its place or by its id. Until somebody chooses, none is.
class TavroToggleGroup : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Init(); }
	/// Runs once: at creation, or earlier when a toggle is chosen before.
	void Init();

	int SelectedIndex() const { return _selectedIndex; }
	void SetSelectedIndex(int index);
	std::string SelectedId() const;
	/// An unknown id changes nothing.
	void SetSelectedId(const std::string &id);
	int Count() const { return int(Toggles.size()); }
	Ref<TavroToggle> GetToggle(int index) const { return index >= 0 && index < Count() ? Toggles[index] : nullptr; }
	void SetToggleLabel(int index, const std::string &text);
	void SetToggleLabelKey(int index, Key key);
	void Invalidate();

	/// All toggles below the group, unless the template lists some.
	std::vector<Ref<TavroToggle>> Toggles;
	/// The chosen one is larger.
	bool AdjustScale = false;
	BoundEvent<int> Toggled;
	Callback<int, TavroToggle &> OnToggled;

private:
	void OnValueChanged(TavroToggle &toggle, bool isOn);

	int _selectedIndex = -1;
	bool _init = false;
};

} // namespace Tavro
