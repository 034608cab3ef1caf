#include "TavroPopup.h"

#include "Client/Managers/UIManager.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(TavroPopup, Component, Title, SubTitle, CloseButton, BackCoverButton, PopupBodyButton, PopupBodyImage, Close,
         OnClickPopupBg, OnClickClose, OnClickBackCover)

void TavroPopup::OnCreate()
{
	Modal().If([this](ModalPopup &modal) {
		modal.OnShow.Add({this, [this] { OnShow(); }});
		modal.OnHide.Add({this, [this](const TavroType::FunctionNoParam &callback) { OnHide(callback); }});
	});
	RegisterPopupButtonEvents();
}

void TavroPopup::RegisterPopupButtonEvents()
{
	// A binding in the template replaces the popup's default handler.
	auto listen = [this](const Ref<TavroButton> &button, void (TavroPopup::*operation)()) {
		if(button && !button->Click.IsBound())
			button->Click.Add({this, [=, this] { (this->*operation)(); }});
	};
	CloseButton.If([](TavroButton &button) { button.ClickSound = "Snd_UI_Button_Touch_Out"; });
	listen(CloseButton, &TavroPopup::OnClickClose);
	listen(BackCoverButton, &TavroPopup::OnClickBackCover);
	listen(PopupBodyButton, &TavroPopup::OnClickPopupBg);
}

Ref<ModalPopup> TavroPopup::Modal() const
{
	return Owner().Get<ModalPopup>();
}

void TavroPopup::Open(UILayer layer)
{
	Layer = layer;
	if(Ref<ModalPopup> modal = Modal())
		modal->Open(layer);
	else
		Show();
}

void TavroPopup::Close()
{
	UIManager::DispatchPopupCloseEvent(*this);
	if(Ref<ModalPopup> modal = Modal())
		modal->Close();
	else
		Hide();
}

void TavroPopup::CloseAfter(float delay)
{
	CancelInvoke(&TavroPopup::Close);
	// In real time: nobody reads faster because the fight is faster.
	InvokeAfter(&TavroPopup::Close, delay * GameTime::Scale);
}

void TavroPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	callback();
	// Cleared before the call: the callback may keep this popup alive, which would be a cycle.
	std::exchange(_onCloseCallback, {})();
}

void TavroPopup::Invalidate()
{
	throw NotImplemented("Not implemented method <{0}.Invalidate()>", Owner().Name + " " + ClassName(typeid(*this)));
}

void TavroPopup::OnClickClose()
{
	if(!_blockCloseButton)
		Close();
}

void TavroPopup::OnClickBackCover()
{
	if(!_blockCloseButton)
		Close();
}

void TavroPopup::SetBlockCloseButton(bool block)
{
	_blockCloseButton = block;
	CloseButton.If([=](TavroButton &button) { button.Show(!block); });
}

bool TavroPopup::UseHandleClose() const
{
	Ref<ModalPopup> modal = Modal();
	return modal && modal->UseHandleClose;
}

void TavroPopup::SetUseHandleClose(bool use)
{
	if(Ref<ModalPopup> modal = Modal())
		modal->UseHandleClose = use;
	else
		TavroLog::LogError("Can't find a ModalPopup : {0}", Owner().Name);
}

void TavroPopup::SetTitleText(const std::string &text)
{
	Title.If([&](TavroText &title) { title.SetText(text); });
}

void TavroPopup::SetTitleLangKey(Key key)
{
	Title.If([&](TavroText &title) { title.SetLangKey(key); });
}

void TavroPopup::SetSubTitleText(const std::string &text)
{
	SubTitle.If([&](TavroText &title) { title.SetText(text); });
}

void TavroPopup::SetSubTitleLangKey(Key key)
{
	SubTitle.If([&](TavroText &title) { title.SetLangKey(key); });
}

void TavroPopup::SetHeight(int height)
{
	PopupBodyImage.If([=](TavroImage &image) { image.Owner().Height = float(height); });
}

} // namespace Tavro
