#pragma once

#include "Engine/UI/ToggleGroup.h"

namespace Tavro {

/// A toggle group with access by index, which may draw its chosen toggle larger. The template binds its toggles to it:
/// `changed="OnValueChanged"`.
class AdvancedToggleGroup : public ToggleGroup {
public:
	void Describe(Description &d) override;

	/// -1 while none is on.
	int SelectedIndex() const { return GetToggleIndex(FirstOn()); }
	void SetSelectedIndex(int index);
	int ToggleCount() const { return int(Toggles().size()); }
	Ref<Toggle> GetToggle(int index) const;
	int GetToggleIndex(Ref<Toggle> toggle) const;
	void OnValueChanged(bool isOn);
	void AdjustToggleScale();

	bool AdjustScale = false;
	float ScaleFactor = 1;
	Callback<int, Toggle &> OnToggled;
};

} // namespace Tavro
