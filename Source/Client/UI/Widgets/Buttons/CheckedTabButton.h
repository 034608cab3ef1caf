#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/ToggleGroup.h"

namespace Tavro {

/// Stands beside a toggle and makes it a tab that can be ticked off.
class CheckedTabButton : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Invalidate(const std::string &caption, Callback<bool> callback);
	bool IsOn() const { return _tabButton && _tabButton->IsOn(); }
	void SetIsOn(bool on);
	void Select();
	/// The template binds the toggle's change to it.
	void OnTabButton(bool set) { _callback(set); }
	void Check(bool set);

	Ref<FitToChildText> Caption;
	Ref<Image> CheckMark;

private:
	Ref<Toggle> _tabButton;
	Callback<bool> _callback;
};

} // namespace Tavro
