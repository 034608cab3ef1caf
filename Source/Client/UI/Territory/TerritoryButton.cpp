/*
 * Keeps the signs of the territory over their places on the map and turns touches into clicks or
 * map movement. Enabling a sign fetches its short-cut, whose tag then selects the emblem, the red
 * dot and the message for a locked facility. Clicks go through OnButton, while drags are passed on
 * to the scene root with the phase of the touch. The building list shows or hides its signs
 * together.
 */
#include "TerritoryButton.h"

#include "Client/SceneManagement/Scenes/TerritorySceneRoot.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroLockedShortCut.h"
#include "Client/UI/Territory/FacilityInfo.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(TerritoryButton, Component, RedDot, Caption, NodeButton, Emblem, ButtonSection, LayerSection, Anchor, Click, OnButton)
DESCRIBE(TerritoryBuildingList, Component, Buildings)

void TerritoryButton::OnEnable()
{
	// Without a short-cut there is no tag to look up, so the emblem and red dot stay as they were.
	if(!(ShortCut = Owner().Get<TavroLockedShortCut>()))
		return;
	SetEmblem(ShortCut->ShortcutTag);
	RedDot.If([this](RedDotWidget &dot) { dot.SetEmblem(ShortCut->ShortcutTag); });
}

void TerritoryButton::OnLateFrame()
{
	if(Anchor && TerritorySceneRoot::Instance)
		Owner().SetPosition(TerritorySceneRoot::Instance->ToScreen(Anchor->Position()));
}

void TerritoryButton::Show(bool show)
{
	SetActive(ButtonSection, show);
	SetActive(LayerSection, show);
	Tavro::SetEnabled(NodeButton, show);
}

void TerritoryButton::SetEmblem(const std::string &tag)
{
	if(const FacilityInfo *facility = FacilityInfo::Find(tag))
		SetIcon(Emblem, facility->Emblem);
}

void TerritoryButton::OnButton()
{
	// A locked sign whose short-cut is absent, or whose tag FacilityInfo does not know, stays
	// silent.
	if(Interactable)
		Click.Fire(*this);
	else if(const FacilityInfo *facility = ShortCut ? FacilityInfo::Find(ShortCut->ShortcutTag) : nullptr)
		Toast(facility->BlockNotice);
}

void TerritoryButton::OnPointerClick(const PointerEvent &)
{
	if(TavroButton::PlaySound)
		TavroButton::PlaySound("Snd_UI_Button_Touch_In");
	OnButton();
	// Trigger calls OnButton directly, so the sound and this event belong to real pointer clicks
	// alone. Interactable is read again after Click has fired, so a handler that locks the sign
	// also holds back the event.
	if(Interactable && ShortCut)
		ShortCut->DispatchClickEvent();
}

void TerritoryButton::Swell(bool isPressed)
{
	ButtonSection.If([=](Object &sign) { Tween::Scale(sign, isPressed ? 1.2f : 1, .1f); });
}

static void TurnMap(int id, Vec2 position, TouchPhase phase)
{
	TerritorySceneRoot::Instance.If([=](TerritorySceneRoot &root) { root.OnTouch(id, position, phase); });
}

void TerritoryButton::OnBeginDrag(const PointerEvent &event)
{
	Swell(false);
	// The touch begins where the finger went down, not where the drag was noticed, so the map also
	// gets the distance covered in between.
	TurnMap(event.Id, event.Start, TouchPhase::Began);
}

void TerritoryButton::OnDrag(const PointerEvent &event)
{
	TurnMap(event.Id, event.Position, TouchPhase::Moved);
}

void TerritoryButton::OnEndDrag(const PointerEvent &event)
{
	TurnMap(event.Id, event.Position, TouchPhase::Ended);
}

void TerritoryBuildingList::ShowAll(bool show)
{
	for(const Ref<TerritoryButton> &building : Buildings)
		building.If([=](TerritoryButton &button) { button.Show(show); });
}

} // namespace Tavro
