/*
 * Lets code press a UI control by its tag and tells the guide manager about presses. OnCreate
 * picks one control on the object and, unless that is an IShortCutTrigger, subscribes
 * DispatchClickEvent to it; enabling and disabling register and unregister the tag. Trigger then
 * fires the control's own events, so its normal handlers run, with the report to the guide muted
 * meanwhile if EventOnManualClick is set.
 */
#include "TavroShortCut.h"

#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/UI/Widgets/Buttons/LongPressHandler.h"
#include "Client/UI/Widgets/Buttons/SubMenuButton.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

DESCRIBE(TavroShortCut, Component, ShortcutTag, HighlightWidthScale, HighlightHeightScale, EventOnManualClick)
DESCRIBE(TavroTutorialShortCut, TavroShortCut, TriggerEvent, LinkedShortCutTrigger)

void TavroShortCut::OnCreate()
{
	const Object &owner = Owner();
	auto hear = [this](auto &event) { event.Add({this, [this] { DispatchClickEvent(); }}); };
	// The first control found wins and the other references stay null, so Trigger must test them
	// in a way that expects just one.
	if((_button = owner.Get<Button>()))
		hear(_button->Click);
	else if((_toggle = owner.Get<Toggle>()))
		_toggle->Changed.Add({this, [this](bool on) {
			                      if(on)
				                      DispatchClickEvent();
		                      }});
	else if((_subMenuButton = owner.Get<SubMenuButton>()))
		hear(_subMenuButton->OnClick);
	else
		_shortCutTrigger = owner.Get<IShortCutTrigger>();
}

void TavroShortCut::OnEnable()
{
	if(!ShortcutTag.empty())
		ShortCutManager::Instance().If([this](ShortCutManager &manager) { manager.RegisterShortCut(ShortcutTag, *this); });
}

void TavroShortCut::Refresh()
{
	// The qualified call skips overrides such as that of TavroLockedShortCut, so just the
	// registration is repeated.
	TavroShortCut::OnEnable();
}

void TavroShortCut::OnDisable()
{
	if(ShortCutManager::IsLoaded())
		ShortCutManager::Instance().If([this](ShortCutManager &manager) { manager.UnregisterShortCut(ShortcutTag, *this); });
}

void TavroShortCut::DispatchClickEvent()
{
	// The events that Trigger fires lead back here, which is why the flag mutes them here and not
	// at the subscription.
	if(_dispatchClickEvent)
		GuideManager::Instance().DispatchGuideEvent(GuideEventType::Click, {ShortcutTag});
}

void TavroShortCut::Trigger()
{
	// The old value is restored at the end, not simply true, so a Trigger nested in a click
	// handler leaves the outer one muted.
	const bool dispatch = _dispatchClickEvent;
	if(EventOnManualClick)
		_dispatchClickEvent = false;
	if(_button) {
		_button->Click.Fire(*_button);
		// A button that can be held gets its taps from its handler, not from `Click`.
		if(Ref<LongPressHandler> handler = Owner().Get<LongPressHandler>(); handler && handler->SupportLongClick)
			handler->OnClick.Fire(*handler);
	}
	else if(_toggle)
		_toggle->SetIsOn(true);
	else if(_subMenuButton)
		_subMenuButton->OnButtonClick();
	else if(_shortCutTrigger)
		_shortCutTrigger->Trigger();
	else
		TavroLog::LogError("A shortcut can't be Triggered : {0}", ShortcutTag);
	_dispatchClickEvent = dispatch;
}

void TavroShortCut::SetInteractable(bool interactable)
{
	_interactable = interactable;
	_button.If([=](Button &button) { button.Interactable = interactable; });
	_toggle.If([=](Toggle &toggle) { toggle.Interactable = interactable; });
	_subMenuButton.If([=](SubMenuButton &button) { button.Interactable = interactable; });
	_shortCutTrigger.If([=](IShortCutTrigger &trigger) { trigger.SetInteractable(interactable); });
}

void TavroTutorialShortCut::Trigger()
{
	// A bound event takes precedence over the linked object. Leaving here without a link also
	// keeps the code below from using a null reference.
	if(TriggerEvent.IsBound() || !LinkedShortCutTrigger)
		return TriggerEvent.Fire(*this);
	if(Ref<TavroShortCut> shortCut = LinkedShortCutTrigger->Get<TavroShortCut>())
		shortCut->Trigger();
	else if(Ref<IShortCutTrigger> trigger = LinkedShortCutTrigger->Get<IShortCutTrigger>())
		trigger->Trigger();
	else
		TavroLog::LogError("A linkedShortCutTrigger should be TavroShortCut or IShortCutTrigger : {0}", ShortcutTag);
}

} // namespace Tavro
