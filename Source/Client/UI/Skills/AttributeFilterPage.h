#pragma once

#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The panel that filters a skill list by attribute. It closes after a choice.
class AttributeFilterPage : public TavroView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Toggle() { Show(IsHidden()); }
	void OnAttributeChanged(int selectedIndex, TavroToggle &toggle);

	/// The index of a toggle is its `SkillAttributeType`; the first one shows all skills.
	Ref<TavroToggleGroup> AttributeFilter;
	/// The label of the filter button, which names the current choice.
	Ref<TavroText> Chosen;
	Callback<int, TavroToggle &> OnChanged;
};

} // namespace Tavro
