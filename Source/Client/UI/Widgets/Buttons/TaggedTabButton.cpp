#include "TaggedTabButton.h"

#include "Client/UI/Widgets/Buttons/ToggleReminder.h"

namespace Tavro {

DESCRIBE(TaggedTabButton, Component, Caption, RedDot, ToggleTag, DelayedOn)

void TaggedTabButton::OnCreate()
{
	_tabButton = Owner().Get<Toggle>();
	ShowRedDot(false);
}

void TaggedTabButton::OnEnable()
{
	_tabButton.If([this](Toggle &tab) { _listener = tab.Changed.Add({this, [this](bool set) { OnToggle(set); }}); });
	if(!ToggleTag.empty() && ToggleReminder::Instance()->CheckIfLast(ToggleTag, Owner().Name))
		InvokeAfter(&TaggedTabButton::DelayedOn, .1f);
}

void TaggedTabButton::OnDisable()
{
	_tabButton.If([this](Toggle &tab) { tab.Changed.Remove(_listener); });
}

void TaggedTabButton::Invalidate(const std::string &caption, Ref<ToggleGroup> group, Callback<bool> callback)
{
	Caption.If([&](Label &label) { label.SetText(caption); });
	_callback = std::move(callback);
	_tabButton.If([&](Toggle &tab) { tab.SetGroup(group ? group : Owner().Above<ToggleGroup>()); });
}

void TaggedTabButton::SetIsOn(bool on)
{
	_tabButton.If([on](Toggle &tab) { tab.SetIsOn(on); });
}

void TaggedTabButton::SetIsOnWithoutNotify(bool on)
{
	_tabButton.If([on](Toggle &tab) { tab.SetIsOnWithoutNotify(on); });
}

void TaggedTabButton::Select()
{
	_tabButton.If([](Toggle &tab) { tab.Select(); });
}

void TaggedTabButton::ShowRedDot(bool show)
{
	RedDot.If([show](Image &dot) { dot.SetEnabled(show); });
}

void TaggedTabButton::OnToggle(bool set)
{
	if(set && !ToggleTag.empty())
		ToggleReminder::Instance()->OnToggle(ToggleTag, Owner().Name);
	_callback(set);
}

void TaggedTabButton::DelayedOn()
{
	// Another may have been chosen meanwhile.
	if(ToggleReminder::Instance()->CheckIfLast(ToggleTag, Owner().Name))
		SetIsOn(true);
}

} // namespace Tavro
