#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"
#include "Engine/UI/ToggleGroup.h"

namespace Tavro {

/// Stands beside a toggle and makes it a tab that is chosen again when its screen comes back. Tabs with the same tag
/// belong together.
class TaggedTabButton : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override;

	/// Without a group it joins the one above it.
	void Invalidate(const std::string &caption, Ref<ToggleGroup> group, Callback<bool> callback);
	bool IsOn() const { return _tabButton && _tabButton->IsOn(); }
	void SetIsOn(bool on);
	void SetIsOnWithoutNotify(bool on);
	void Select();
	void ShowRedDot(bool show);
	void OnToggle(bool set);
	void DelayedOn();

	Ref<Label> Caption;
	Ref<Image> RedDot;
	std::string ToggleTag;

private:
	Ref<Toggle> _tabButton;
	Callback<bool> _callback;
	unsigned _listener = 0;
};

} // namespace Tavro
