#pragma once

#include "Client/UI/Popup/MessagePopupResult.h"
#include "Client/UI/Popup/ModalPopup.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Rules/Prices.h"

namespace Tavro {

class CurrencyLabel;

/// A message box. It has one or two buttons, and a close button unless it must be answered; the callback gets the result, then
/// the box closes.
class MessagePopup : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void InvalidateSingle(const std::string &title, const std::string &subTitle, const std::string &message,
	                      MessagePopupCallback callback, bool forceToAnswer)
	{
		InvalidateSingle(title, subTitle, nullptr, message, std::move(callback), forceToAnswer);
	}
	void InvalidateDual(const std::string &title, const std::string &subTitle, const std::string &message,
	                    MessagePopupCallback callback, bool forceToAnswer)
	{
		InvalidateDual(title, subTitle, nullptr, message, std::move(callback), forceToAnswer);
	}
	// The same with the costs below the message, unless `currencies` is null.
	void InvalidateSingle(const std::string &title, const std::string &subTitle, const PriceList *currencies,
	                      const std::string &message, MessagePopupCallback callback, bool forceToAnswer);
	void InvalidateDual(const std::string &title, const std::string &subTitle, const PriceList *currencies,
	                    const std::string &message, MessagePopupCallback callback, bool forceToAnswer);
	/// With an additional warning line.
	void InvalidateWarning(const std::string &title, const std::string &subTitle, const std::string &message,
	                       const std::string &warning, MessagePopupCallback callback, bool forceToAnswer);
	void InvalidateWarningDual(const std::string &title, const std::string &message, const std::string &warning,
	                           MessagePopupCallback callback, bool forceToAnswer);
	/// Leaves the buttons as they are.
	void Show(const std::string &title, const std::string &message, MessagePopupCallback callback);
	virtual void SetMessage(const std::string &message, const PriceList *currencies = nullptr);
	void SetMessagePopupCallback(MessagePopupCallback callback) { _callback = std::move(callback); }
	/// 0: no, 1: yes.
	void SetDualButtonLabel(int index, const std::string &text);
	void SetDualButtonLabelKey(int index, Key key) { SetDualButtonLabel(index, TextDataManager::GetText(key)); }

	void OnDone() { Answer(MessagePopupResult::Ok); }
	void OnYes() { Answer(MessagePopupResult::Yes); }
	void OnNo() { Answer(MessagePopupResult::No); }
	void OnClose();

	/// True when the box can be closed only by answering.
	bool IsForceToAnswer = false;

	Ref<TavroText> Title, SubTitle, Message, WarningMessage;
	/// Shown in place of `Message` when there are costs.
	Ref<Tavro::CurrencyLabel> CurrencyLabel;
	/// The plate behind the title.
	Ref<Object> TitlePlate;
	Ref<Object> BtnClose, DualButtonSection, WarningSection;
	Ref<TavroButton> BtnDone, BtnDualNo, BtnDualYes;

private:
	void Fill(const std::string &title, const std::string &subTitle, const PriceList *currencies, const std::string &message,
	          MessagePopupCallback callback, bool forceToAnswer, bool isDual);
	void ShowWarning(const std::string &warning);
	void Answer(MessagePopupResult result);

	MessagePopupCallback _callback;
};

/// Tells that the session has ended.
class SystemMessagePopup : public MessagePopup {
public:
	void Describe(Description &d) override;
};

/// Asks a new player whether he wants to skip the tutorial.
class TutorialConfirmPopup : public MessagePopup {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
