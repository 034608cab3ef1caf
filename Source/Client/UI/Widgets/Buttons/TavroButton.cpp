#include "TavroButton.h"

namespace Tavro {

DESCRIBE(TavroButton, Button, ButtonImage, ButtonLabel, RedDot, ClickSound, OnDisabledClick, UseDisabledClick, DisabledAfterClick,
         UseTouchExpand, ExpandScale, ExpandTime, ExpandObject, Index, Id)

void (*TavroButton::PlaySound)(const std::string &key) = nullptr;

void TavroButton::OnCreate()
{
	_expand.Init(ExpandObject ? ExpandObject : Ref<Object>(Owner()));
	if(ClickSound.empty()) {
		bool leads = Owner().Name.find("Close") == std::string::npos && Owner().Name.find("Back") == std::string::npos;
		ClickSound = leads ? "Snd_UI_Button_Touch_In" : "Snd_UI_Button_Touch_Out";
	}
}

void TavroButton::OnDisable()
{
	Button::OnDisable();
	_expand.Release();
}

void TavroButton::OnPointerDown(const PointerEvent &event)
{
	Button::OnPointerDown(event);
	if(UseTouchExpand)
		_expand.Press(ExpandScale, ExpandTime);
}

void TavroButton::OnPointerUp(const PointerEvent &event)
{
	Button::OnPointerUp(event);
	_expand.Release();
}

void TavroButton::OnPointerExit(const PointerEvent &event)
{
	Button::OnPointerExit(event);
	_expand.Release();
}

void TavroButton::OnPointerClick(const PointerEvent &event)
{
	if(!IsActiveAndEnabled())
		return;
	if(!Interactable) {
		if(UseDisabledClick)
			OnDisabledClick.Fire(*this);
		return;
	}
	if(Click.IsBound() && PlaySound)
		PlaySound(ClickSound);
	Button::OnPointerClick(event);
	if(DisabledAfterClick)
		Interactable = false;
}

void TavroButton::SetLabelText(const std::string &text)
{
	ButtonLabel.If([&](TavroText &label) { label.SetText(text); });
}

void TavroButton::SetLabelLangKey(Key key)
{
	ButtonLabel.If([&](TavroText &label) { label.SetLangKey(key); });
}

void TavroButton::SetFitToChildLabelText(const std::string &text)
{
	ButtonLabel.If([&](TavroText &label) { label.SetFitToChildLabelText(text); });
}

void TavroButton::ShowRedDot(bool visible)
{
	RedDot.If([&](RedDotView &dot) { dot.ShowRedDot(visible); });
}

void TavroButton::SaveRedDotState()
{
	RedDot.If([](RedDotView &dot) { dot.SaveState(); });
}

void TavroButton::SetButtonSprite(const SpriteAtlasInfo &info)
{
	ButtonImage.If([&](TavroImage &image) { image.SetSprite(info); });
}

void TavroButton::SetTargetSprite(const SpriteAtlasInfo &info)
{
	Owner().Get<TavroImage>().If([&](TavroImage &image) { image.SetSprite(info); });
}

} // namespace Tavro
