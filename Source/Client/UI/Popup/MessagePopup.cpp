#include "MessagePopup.h"

#include "Client/UI/Currency/CurrencyLabel.h"
#include "Client/UI/Screens/Fill.h"
#include "HttpConnection/AppVersionInfo.h"

namespace Tavro {

DESCRIBE(MessagePopup, Component, Title, SubTitle, Message, WarningMessage, CurrencyLabel, TitlePlate, BtnClose,
         DualButtonSection, WarningSection, BtnDone, BtnDualNo, BtnDualYes, OnDone, OnYes, OnNo, OnClose)
DESCRIBE(SystemMessagePopup, MessagePopup)
DESCRIBE(TutorialConfirmPopup, MessagePopup)

/// An empty line is hidden.
static void ShowLine(const Ref<TavroText> &line, const std::string &text)
{
	line.If([&](TavroText &label) {
		label.SetText(text);
		label.Owner().SetActive(!text.empty());
	});
}

/// Whoever is warned may lose something by a yes, so the button is red then.
static void SetWarned(MessagePopup &box, bool isWarned)
{
	SetActive(box.WarningSection, isWarned);
	box.BtnDualYes.If([=](TavroButton &yes) { yes.Owner().Get<TavroImage>()->Frame = isWarned ? "button.no" : "button.go"; });
}

void MessagePopup::OnCreate()
{
	if(TextDataManager::Instance().LangDataReady)
		return;
	// The first dialogs come before any text is loaded.
	const auto setCaption = [](const Ref<TavroButton> &button, Key key, const char *xarnText) {
		if(button)
			button->SetLabelText(AppVersionInfo::GetMode() == ServerMode::Xarn ? xarnText : TextDataManager::GetStaticText(key));
	};
	setCaption(BtnDone, "lang.common.check", "Done");
	setCaption(BtnDualNo, "lang.common.no", "No");
	setCaption(BtnDualYes, "lang.common.yes", "Yes");
}

void MessagePopup::Fill(const std::string &title, const std::string &subTitle, const PriceList *currencies,
                        const std::string &message, MessagePopupCallback callback, bool forceToAnswer, bool isDual)
{
	ShowLine(Title, title);
	SetActive(TitlePlate, !title.empty());
	ShowLine(SubTitle, subTitle);
	SetWarned(*this, false);
	SetMessage(message, currencies);
	_callback = std::move(callback);
	IsForceToAnswer = forceToAnswer;
	BtnDone.If([=](TavroButton &button) { button.Show(!isDual); });
	SetActive(DualButtonSection, isDual);
	SetActive(BtnClose, !forceToAnswer);
}

void MessagePopup::InvalidateSingle(const std::string &title, const std::string &subTitle, const PriceList *currencies,
                                    const std::string &message, MessagePopupCallback callback, bool forceToAnswer)
{
	Fill(title, subTitle, currencies, message, std::move(callback), forceToAnswer, false);
}

void MessagePopup::InvalidateDual(const std::string &title, const std::string &subTitle, const PriceList *currencies,
                                  const std::string &message, MessagePopupCallback callback, bool forceToAnswer)
{
	Fill(title, subTitle, currencies, message, std::move(callback), forceToAnswer, true);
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
	SetWarned(*this, true);
	WarningMessage.If([&](TavroText &label) { label.SetText(warning); });
}

void MessagePopup::Show(const std::string &title, const std::string &message, MessagePopupCallback callback)
{
	ShowLine(Title, title);
	SetActive(TitlePlate, !title.empty());
	ShowLine(SubTitle, "");
	SetWarned(*this, false);
	SetMessage(message);
	_callback = std::move(callback);
}

void MessagePopup::SetMessage(const std::string &message, const PriceList *currencies)
{
	const bool showsCosts = currencies && CurrencyLabel;
	SetActive(Message, !showsCosts);
	SetActive(CurrencyLabel, showsCosts);
	if(showsCosts)
		CurrencyLabel->Invalidate(message, *currencies);
	else
		SetText(Message, message);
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
	// Guarded, so that the box closes even if its callback throws.
	World::Guard(*this, "answer", [&] { _callback(result); });
	if(IsPresent())
		Owner().Get<ModalPopup>().If([](ModalPopup &modal) { modal.HandleClose(); });
}

} // namespace Tavro
