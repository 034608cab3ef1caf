#include "CheckedTabButton.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(CheckedTabButton, Component, Caption, CheckMark, OnTabButton)

void CheckedTabButton::OnCreate()
{
	_tabButton = Owner().Get<Toggle>();
	Check(false);
}

void CheckedTabButton::Invalidate(const std::string &caption, Callback<bool> callback)
{
	Caption.If([&](FitToChildText &frame) { frame.SetText(caption); });
	_callback = std::move(callback);
	if(Ref<ToggleGroup> group = Owner().Above<ToggleGroup>(); group && _tabButton)
		_tabButton->SetGroup(group);
}

void CheckedTabButton::SetIsOn(bool on)
{
	_tabButton.If([on](Toggle &tab) { tab.SetIsOn(on); });
}

void CheckedTabButton::Select()
{
	_tabButton.If([](Toggle &tab) { tab.Select(); });
}

void CheckedTabButton::Check(bool set)
{
	SetActive(CheckMark, set);
}

} // namespace Tavro
