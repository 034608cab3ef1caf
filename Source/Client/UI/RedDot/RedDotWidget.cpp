/*
 * Lights a dot while one of its monitored tags reports a change, and can put it out when the
 * control beside it is used. OnCreate hooks into that button or toggle, OnEnable subscribes to
 * RedDotManager, and both updates and clicks end in ShowRedDot. The time of the last click is kept
 * in the widget alone and is handed to each status check, so that changes already seen can be told
 * from newer ones.
 */
#include "RedDotWidget.h"

#include "Client/UI/Screens/Fill.h"
#include "Utils/TavroTime.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(RedDotWidget, Component, RedDot, NotiElem, ClickToClear, MonitorTags)

/// The control that the dot belongs to: its parent, or a sibling.
template <class T> static Ref<T> FindControl(const Object &dot)
{
	Ref<Object> parent = dot.Parent();
	if(!parent)
		return {};
	// The parent itself wins over its children, and among these the first with such a control is
	// taken.
	if(Ref<T> own = parent->Get<T>())
		return own;
	for(const auto &child : parent->Children())
		if(Ref<T> beside = child->Get<T>())
			return beside;
	return {};
}

void RedDotWidget::OnCreate()
{
	// A toggle is looked for only when there is no button, so one press is never handled twice.
	if(Ref<Button> button = FindControl<Button>(Owner()))
		button->Click.Add({this, [this] { OnInteract(); }});
	else if(Ref<Toggle> toggle = FindControl<Toggle>(Owner()))
		toggle->Changed.Add({this, [this](bool) { OnInteract(); }});
	ShowRedDot(false);
}

void RedDotWidget::OnEnable()
{
	RedDotManager::Instance().If([this](RedDotManager &manager) {
		manager.OnStatusUpdate.Add({WhileEnabled(), [this](const RedDotManager::Statuses &) { UpdateTagStatus(); }});
	});
	// Updates are received only while enabled, so whatever changed in the meantime is fetched
	// here.
	UpdateTagStatus();
}

void RedDotWidget::UpdateTagStatus()
{
	// A dot without tags is switched by its screen.
	if(MonitorTags.empty())
		return;
	RedDotManager::Instance().If([this](const RedDotManager &manager) {
		ShowRedDot(std::ranges::any_of(MonitorTags, [&](RedDotTag tag) {
			// A tag for which the manager has no status counts as not set.
			const TagStatus *status = manager.GetStatus(tag);
			return status && status->Check(ClickToClear, _clickTimestamp);
		}));
	});
}

void RedDotWidget::OnInteract()
{
	// Also when the press has opened a screen that covers the dot.
	if(!ClickToClear)
		return;
	ShowRedDot(false);
	// Without this time the next status update would light the dot again for the same change.
	_clickTimestamp = TavroTime::UtcNowULong();
}

void RedDotWidget::MonitorTag(RedDotTag tag)
{
	// Replaces the whole list, then updates at once instead of waiting for the manager's next
	// notice.
	MonitorTags = {tag};
	UpdateTagStatus();
}

void RedDotWidget::ShowRedDot(bool show)
{
	RedDot.If([=](Image &dot) { dot.SetEnabled(show); });
	SetActive(NotiElem, show);
}

void RedDotWidget::SetEmblem(const std::string &shortcut)
{
	NotiElem.If([&](TerritoryNotiElm &marker) { marker.SetIcon(shortcut); });
}

} // namespace Tavro
