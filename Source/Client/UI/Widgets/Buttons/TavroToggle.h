#pragma once

#include "Client/UI/Widgets/Buttons/PressExpand.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// The toggle of the game: a tab, when it has a page to show.
class TavroToggle : public Toggle {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnDisable() override;
	void OnPointerDown(const PointerEvent &event) override;
	void OnPointerUp(const PointerEvent &event) override;
	void OnPointerExit(const PointerEvent &event) override;
	void OnPointerClick(const PointerEvent &event) override;

	/// The return key submits the toggle that was touched last.
	void OnFrame(float) override;
	/// Toggles it, whatever `CanBeOffOnClick` says.
	void OnSubmit();
	/// Shows or hides the page, even when nothing changes: choosing the chosen tab again fills its page anew.
	void SetIsOn(bool on) override;
	void SetLabelText(const std::string &text);
	void SetLabelLangKey(Key key);
	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }

	Ref<TavroText> ButtonLabel;
	Ref<Object> Target;
	bool CanBeOffOnClick = true;
	/// Leaves the page alone when nothing changes.
	bool ForceUpdate = false;
	bool ExpandOnTouch = false;
	float ExpandScale = 1.15f, ExpandTime = .1f;
	Ref<Object> ExpandObject;

	/// Its place in its group, and a name to choose it by.
	int Index = 0;
	std::string Id;

private:
	void ShowTarget(bool on);

	PressExpand _expand;
};

} // namespace Tavro
