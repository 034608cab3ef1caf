#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// The base class of interactive controls: lighter while pressed, grey while disabled.
class Selectable : public Widget, public PointerListener {
public:
	void Describe(Description &d) override;
	void Prepare(Painter::Scope &scope) override;
	void OnPointerDown(const PointerEvent &) override { _isPressed = true; }
	void OnPointerUp(const PointerEvent &) override { _isPressed = false; }
	void OnPointerEnter(const PointerEvent &) override { _isPressed = true; }
	void OnPointerExit(const PointerEvent &) override { _isPressed = false; }
	void OnDisable() override { _isPressed = false; }

	/// Gives it the keyboard focus.
	void Select() { EventSystem::Get().Select(Owner()); }
	bool IsSelected() const { return EventSystem::Get().Selected() == Ref<Object>(Owner()); }
	/// Whether a touch would do anything now.
	bool CanBeUsed() const { return Interactable && IsActiveAndEnabled(); }

	bool Interactable = true;

private:
	bool _isPressed = false;
};

} // namespace Tavro
