/*
 * Holds what slots have in common: the button, the listeners, the cover, the selection and the
 * icon. A click that reaches OnClick is checked for availability and cover, then goes to the
 * listeners, and last may open the tooltip. Shown and ShowTooltip are virtual, so the base can
 * explain whatever a derived slot holds.
 */
#include "BaseSlot.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"

namespace Tavro {

DESCRIBE(BaseSlot, Component, Cover, SlotBg, Icon, SelectionImage, EnableDefaultTooltip, OnClick, OnPress, OnRelease)

void BaseSlot::OnCreate()
{
	_button = Owner().Below<Button>(true);
	_button.If([this](Button &button) {
		// SetInteractable may run before the button is found; the value it kept is applied here.
		button.Interactable = _interactable;
		if(!button.Click.IsBound())
			button.Click.Add({this, [this] { OnClick(); }});
	});
}

void BaseSlot::SetInteractable(bool interactable)
{
	_interactable = interactable;
	_button.If([=](Button &button) { button.Interactable = interactable; });
}

void BaseSlot::OnClick()
{
	// With the base IsAvailable this takes a negative SlotIndex and an empty SlotId, as the
	// default index 0 already counts as available.
	if(!IsAvailable())
		return;
	if(_isCovered) {
		if(!_coverToastPopupKey.empty())
			UIManager::Instance()->ShowToastPopupWithLangKey(_coverToastPopupKey);
		return;
	}
	// Listeners run first, so one that refills the slot makes the tooltip explain the new content.
	OnClickListeners(*this);
	if(EnableDefaultTooltip)
		ShowTooltip();
}

void BaseSlot::Press(bool pressed)
{
	if(IsAvailable() && !_isCovered)
		OnPressListeners(*this, pressed);
}

BaseSlot::ListenerToken BaseSlot::AddClickListener(Callback<BaseSlot &> listener)
{
	return listener ? OnClickListeners.Add(std::move(listener)) : 0;
}

BaseSlot::ListenerToken BaseSlot::AddPressListener(Callback<BaseSlot &, bool> listener)
{
	return listener ? OnPressListeners.Add(std::move(listener)) : 0;
}

void BaseSlot::SetClickListener(Callback<BaseSlot &> listener)
{
	ClearClickListener();
	AddClickListener(std::move(listener));
}

void BaseSlot::SetPressListener(Callback<BaseSlot &, bool> listener)
{
	ClearPressListener();
	AddPressListener(std::move(listener));
}

void BaseSlot::ClearAllListeners()
{
	ClearClickListener();
	ClearPressListener();
}

void BaseSlot::SetSelected(bool selected)
{
	_isSelected = selected;
	ShowSelectionImage(selected);
}

void BaseSlot::ShowSelectionImage(bool visible)
{
	SelectionImage.If([=](Image &image) { image.SetEnabled(visible); });
}

void BaseSlot::SetCovered(bool covered)
{
	_isCovered = covered;
	// The reason goes with the cover: covering again without a new key refuses clicks silently.
	if(!covered)
		_coverToastPopupKey.clear();
	Cover.If([=](SlotCover &cover) { cover.ShowCover(covered); });
}

void BaseSlot::SetCoverText(const std::string &text, Color color)
{
	Cover.If([&](SlotCover &cover) { cover.SetCoverText(text, color); });
}

void BaseSlot::SetIcon(const std::string &iconName)
{
	Icon.If([&](TavroImage &icon) { icon.SetIcon(iconName); });
}

void BaseSlot::SetIconColor(Color color)
{
	Icon.If([=](TavroImage &icon) { icon.Color = color; });
}

void BaseSlot::SetSprite(const SpriteAtlasInfo &sprite)
{
	Icon.If([&](TavroImage &icon) { icon.SetSprite(sprite); });
}

void BaseSlot::Clear()
{
	// Listeners, SlotIndex, SlotId and _isCovered stay, so a refill does not cut off whoever
	// listens.
	SetSelected(false);
	DataType = SlotDataType::None;
	SetIcon("");
	Cover.If([](SlotCover &cover) { cover.Clear(); });
}

void BaseSlot::Reset()
{
	SlotIndex = 0;
	SlotId.clear();
	ClearClickListener();
	Clear();
}

void BaseSlot::ShowTooltip()
{
	if(const CommonItem shown = Shown())
		UIManager::Instance()->OpenPopup<RewardDetailPopup>(Layer).If([&](RewardDetailPopup &popup) { popup.Invalidate(shown); });
}

} // namespace Tavro
