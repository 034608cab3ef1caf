#pragma once

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"

namespace Tavro {

/// A button of the territory's menus. It takes clicks even when it is not interactable, and then raises `OnDisabledClick`.
class SubMenuButton : public Component {
public:
	void Describe(Description &d) override;

	/// The template binds the button's click to it.
	void OnButtonClick();
	void ShowRedDot(bool show);
	/// Puts `Icon`, when there is one, on the button's image.
	void ApplyCustom();

	Ref<Label> Caption;
	Ref<Tavro::Button> Button;
	Ref<Image> RedDot;
	/// A name from the icon pack.
	std::string Icon;
	std::string Name;
	BoundEvent<> OnClick, OnDisabledClick;
	bool Interactable = true;
};

} // namespace Tavro
