#include "TavroToggle.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Engine/UI/Input.h"
#include "Engine/UI/Interface.h"

namespace Tavro {

DESCRIBE(TavroToggle, Toggle, ButtonLabel, Target, CanBeOffOnClick, ForceUpdate, ExpandOnTouch, ExpandScale, ExpandTime,
         ExpandObject, Index, Id)

void TavroToggle::OnCreate()
{
	Toggle::OnCreate();
	_expand.Init(ExpandObject ? ExpandObject : Ref<Object>(Owner()));
}

void TavroToggle::OnDisable()
{
	Toggle::OnDisable();
	_expand.Release();
}

void TavroToggle::OnPointerDown(const PointerEvent &event)
{
	Toggle::OnPointerDown(event);
	if(ExpandOnTouch)
		_expand.Press(ExpandScale, ExpandTime);
}

void TavroToggle::OnPointerUp(const PointerEvent &event)
{
	Toggle::OnPointerUp(event);
	_expand.Release();
}

void TavroToggle::OnPointerExit(const PointerEvent &event)
{
	Toggle::OnPointerExit(event);
	_expand.Release();
}

void TavroToggle::OnPointerClick(const PointerEvent &event)
{
	if(!IsOn() || CanBeOffOnClick)
		Toggle::OnPointerClick(event);
}

void TavroToggle::OnFrame(float)
{
	if(!IsSelected() || !(Input::Get().DidKeyGoDown(SDLK_RETURN) || Input::Get().DidKeyGoDown(SDLK_KP_ENTER)))
		return;
	// Like a touch, the key does not reach a toggle below a popup or the wait indicator.
	const auto hits = Interface::Hits(Owner().ScreenArea().Center());
	if(!hits.empty() && hits[0]->Above<TavroToggle>().Get() == this)
		OnSubmit();
}

void TavroToggle::OnSubmit()
{
	if(CanBeUsed())
		SetIsOn(!IsOn());
}

void TavroToggle::SetIsOn(bool on)
{
	bool old = IsOn();
	Toggle::SetIsOn(on);
	if(IsOn() != old || !ForceUpdate)
		ShowTarget(IsOn());
}

void TavroToggle::ShowTarget(bool on)
{
	Ref<ITavroView> view = Target ? Target->Get<ITavroView>() : nullptr;
	if(!view)
		return SetActive(Target, on);
	if(!on)
		return view->Hide();
	view->Show();
	try {
		view->Invalidate();
	}
	catch(const NotImplemented &) {
		// Its screen fills it.
	}
}

void TavroToggle::SetLabelText(const std::string &text)
{
	ButtonLabel.If([&](TavroText &label) { label.SetText(text); });
}

void TavroToggle::SetLabelLangKey(Key key)
{
	ButtonLabel.If([&](TavroText &label) { label.SetLangKey(key); });
}

} // namespace Tavro
