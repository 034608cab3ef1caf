#pragma once

#include "Client/UI/Widgets/Buttons/PressExpand.h"
#include "Client/UI/Widgets/Buttons/RedDotView.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Button.h"

namespace Tavro {

/// The button of the game. It grows under the finger, makes its sound, and can say why it is switched off.
class TavroButton : public Button {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnDisable() override;
	void OnPointerDown(const PointerEvent &event) override;
	void OnPointerUp(const PointerEvent &event) override;
	void OnPointerExit(const PointerEvent &event) override;
	void OnPointerClick(const PointerEvent &event) override;

	void SetLabelText(const std::string &text);
	void SetLabelLangKey(Key key);
	void SetFitToChildLabelText(const std::string &text);
	void Show(bool show) { Owner().SetActive(show); }
	void Show() { Show(true); }
	void Hide() { Show(false); }
	void ShowRedDot(bool visible);
	void SaveRedDotState();
	void SetButtonSprite(const SpriteAtlasInfo &info);
	/// Sets the image on the button's own object.
	void SetTargetSprite(const SpriteAtlasInfo &info);

	/// The hook that plays a sound by its key; the sound manager sets it.
	static void (*PlaySound)(const std::string &key);

	Ref<TavroImage> ButtonImage;
	Ref<TavroText> ButtonLabel;
	Ref<RedDotView> RedDot;
	/// The click sound. If empty, the button's name selects the confirm or the back sound. Silent when the template binds no
	/// click.
	std::string ClickSound;
	/// Raised by a click while the button is disabled, if `UseDisabledClick` is set.
	BoundEvent<> OnDisabledClick;
	bool UseDisabledClick = false;
	/// Disables the button after one click, until it is enabled again.
	bool DisabledAfterClick = false;
	bool UseTouchExpand = true;
	float ExpandScale = 1.15f, ExpandTime = .1f;
	/// Grows instead of the button.
	Ref<Object> ExpandObject;

	/// Free for the owner's use.
	int Index = 0;
	std::string Id;

private:
	PressExpand _expand;
};

} // namespace Tavro
