#pragma once

#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Engine/Objects/Binding.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class Button;
class SubMenuButton;
class Toggle;

/// Gives the control on its object a name, by which code can press it as if the player had touched it.
class TavroShortCut : public Component {
public:
	void Describe(Description &d) override;

	virtual void Trigger();
	/// Registers it under its present tag.
	void Refresh();
	/// Tells the tutorial that the player pressed the control.
	void DispatchClickEvent();
	bool IsInteractable() const { return _interactable; }
	void SetInteractable(bool interactable);

	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override;

	std::string ShortcutTag;
	/// Scales the frame that the tutorial draws around the control.
	float HighlightWidthScale = 1, HighlightHeightScale = 1;
	/// The tutorial hears only of the player's own presses, not of those by code.
	bool EventOnManualClick = true;

private:
	Ref<Tavro::Button> _button;
	Ref<Toggle> _toggle;
	Ref<SubMenuButton> _subMenuButton;
	Ref<IShortCutTrigger> _shortCutTrigger;
	bool _dispatchClickEvent = true, _interactable = true;
};

/// A place for the tutorial's frame that is no control. A press runs the template's event, or presses another object.
class TavroTutorialShortCut : public TavroShortCut {
public:
	void Describe(Description &d) override;
	void OnCreate() override {}
	void Trigger() override;

	BoundEvent<> TriggerEvent;
	Ref<Object> LinkedShortCutTrigger;
};

} // namespace Tavro
