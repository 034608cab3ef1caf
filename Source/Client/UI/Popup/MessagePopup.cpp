#include "MessagePopup.h"

#include "Engine/Objects/Switch.h"

namespace Tavro {

DESCRIBE(MessagePopup, Component, Title, SubTitle, Message, WarningMessage, TitlePlate, BtnClose, DualButtonSection,
         WarningSection, BtnDone, BtnDualNo, BtnDualYes, OnDone, OnYes, OnNo, OnClose)
DESCRIBE(SystemMessagePopup, MessagePopup)
DESCRIBE(TutorialConfirmPopup, MessagePopup)

/// A line without words takes no room.
static void ShowLine(const Ref<TavroText> &line, const std::string &text)
{
	line.If([&](TavroText &label) {
		label.SetText(text);
		label.Owner().SetActive(!text.empty());
	});
}

void MessagePopup::OnCreate()
{
	if(TextDataManager::Instance().LangDataReady)
		return;
	// The first dialogs speak before any text is loaded.
	const std::pair<Ref<TavroButton>, const char *> captions[] = {
	    {BtnDone, "lang.common.check"}, {BtnDualNo, "lang.common.no"}, {BtnDualYes, "lang.common.yes"}};
	for(const auto &[button, key] : captions)
		button.If([key = key](TavroButton &present) { present.SetLabelText(TextDataManager::GetStaticText(Key(key))); });
}

void MessagePopup::Fill(const std::string &title, const std::string &subTitle, const std::string &message,
                        MessagePopupCallback callback, bool forceToAnswer, bool isDual)
{
	ShowLine(Title, title);
	Switch(TitlePlate, !title.empty());
	ShowLine(SubTitle, subTitle);
	Switch(WarningSection, false);
	SetMessage(message);
	_callback = std::move(callback);
	IsForceToAnswer = forceToAnswer;
	BtnDone.If([=](TavroButton &button) { button.Show(!isDual); });
	Switch(DualButtonSection, isDual);
	Switch(BtnClose, !forceToAnswer);
}

void MessagePopup::InvalidateSingle(const std::string &title, const std::string &subTitle, const std::string &message,
                                    MessagePopupCallback callback, bool forceToAnswer)
{
	Fill(title, subTitle, message, std::move(callback), forceToAnswer, false);
}

void MessagePopup::InvalidateDual(const std::string &title, const std::string &subTitle, const std::string &message,
                                  MessagePopupCallback callback, bool forceToAnswer)
{
	Fill(title, subTitle, message, std::move(callback), forceToAnswer, true);
}

void MessagePopup::InvalidateWarning(const std::string &title, const std::string &subTitle, const std::string &message,
                                     const std::string &warning, MessagePopupCallback callback, bool forceToAnswer)
{
	InvalidateSingle(title, subTitle, message, std::move(callback), forceToAnswer);
	ShowWarning(warning);
}

void MessagePopup::InvalidateWarningDual(const std::string &title, const std::string &message, const std::string &warning,
                                         MessagePopupCallback callback, bool forceToAnswer)
{
	InvalidateDual(title, "", message, std::move(callback), forceToAnswer);
	ShowWarning(warning);
}

void MessagePopup::ShowWarning(const std::string &warning)
{
	Switch(WarningSection, true);
	WarningMessage.If([&](TavroText &label) { label.SetText(warning); });
}

void MessagePopup::Show(const std::string &title, const std::string &message, MessagePopupCallback callback)
{
	ShowLine(Title, title);
	Switch(TitlePlate, !title.empty());
	ShowLine(SubTitle, "");
	Switch(WarningSection, false);
	SetMessage(message);
	_callback = std::move(callback);
}

void MessagePopup::SetMessage(const std::string &message)
{
	Message.If([&](TavroText &label) {
		label.SetText(message);
		label.Show();
	});
}

void MessagePopup::SetDualButtonLabel(int index, const std::string &text)
{
	if(index == 0 || index == 1)
		(index ? BtnDualYes : BtnDualNo).If([&](TavroButton &button) { button.SetLabelText(text); });
}

void MessagePopup::OnClose()
{
	if(!IsForceToAnswer)
		Answer(MessagePopupResult::No);
}

void MessagePopup::Answer(MessagePopupResult result)
{
	// A box whose answer fails must not stay in the player's way.
	World::Guard(*this, "answer", [&] { _callback(result); });
	if(IsPresent())
		Owner().Get<ModalPopup>().If([](ModalPopup &modal) { modal.HandleClose(); });
}

} // namespace Tavro
