#pragma once

#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The small panel that narrows a list of skills to one element. It closes at the choice.
class AttributeFilterPage : public TavroView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Toggle() { Show(IsHidden()); }
	void OnAttributeChanged(int selectedIndex, TavroToggle &toggle);

	/// The place of a toggle is its `SkillAttributeType`; the first stands for all.
	Ref<TavroToggleGroup> AttributeFilter;
	/// On the button that opens it: what was chosen last.
	Ref<TavroText> Chosen;
	Callback<int, TavroToggle &> OnChanged;
};

} // namespace Tavro
