#include "UIManager.h"

#include "Client/UI/Currency/CurrencyMessagePopup.h"
#include "Client/UI/Mail/NoteWritePopup.h"
#include "Client/UI/Popup/HelpMessagePopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/SlotMessagePopup.h"
#include "Engine/Device/Device.h"

namespace Tavro {

template <class T> Ref<T> UIManager::OpenBox(std::string_view operation, std::initializer_list<std::string_view> words)
{
	Ref<T> box = OpenPopup<T>(UILayer::TopModalLayer);
	if(!box) {
		std::string line = "Failed to " + std::string(operation) + " : ";
		for(std::string_view word : words)
			line += std::string(&word == words.begin() ? "" : " / ") + std::string(word);
		TavroLog::LogError(line);
	}
	return box;
}

Ref<MessagePopup> UIManager::ShowMessageBox(const std::string &title, const std::string &message, MessagePopupCallback handler,
                                            bool forceToAnswer)
{
	Ref<MessagePopup> box = OpenBox<MessagePopup>("ShowMessageBox", {title, message});
	box.If([&](MessagePopup &popup) { popup.InvalidateDual(title, "", message, std::move(handler), forceToAnswer); });
	return box;
}

Ref<MessagePopup> UIManager::ShowMessageBoxWithLangKey(Key titleKey, Key messageKey, MessagePopupCallback handler,
                                                       bool forceToAnswer)
{
	Ref<MessagePopup> box = OpenBox<MessagePopup>("ShowMessageBoxWithLangKey", {titleKey.Text, messageKey.Text});
	box.If([&](MessagePopup &popup) {
		popup.InvalidateDual(TextDataManager::GetText(titleKey), "", TextDataManager::GetText(messageKey), std::move(handler),
		                     forceToAnswer);
	});
	return box;
}

Ref<MessagePopup> UIManager::ShowRetryPopup(const std::string &title, const std::string &message, MessagePopupCallback handler,
                                            bool forceToAnswer)
{
	Ref<MessagePopup> box = ShowMessageBox(title, message, std::move(handler), forceToAnswer);
	box.If([](MessagePopup &popup) { popup.SetDualButtonLabelKey(1, "lang.network.reconnect"); });
	return box;
}

void UIManager::ShowMessagePopup(const std::string &title, const std::string &message, const std::string &warning,
                                 MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopup", {title, message, warning}).If([&](MessagePopup &popup) {
		popup.InvalidateWarningDual(title, message, warning, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowDialogPopup(const std::string &title, const std::string &message, MessagePopupCallback handler,
                                bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopup", {title, message}).If([&](MessagePopup &popup) {
		popup.InvalidateSingle(title, "", message, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowDialogPopup(const std::string &title, const std::string &message, const std::string &warning,
                                MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopup", {title, message, warning}).If([&](MessagePopup &popup) {
		popup.InvalidateWarning(title, "", message, warning, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowDialogPopupWithLangKey(Key titleKey, Key messageKey, MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopupWithLangKey", {titleKey.Text, messageKey.Text}).If([&](MessagePopup &popup) {
		popup.InvalidateSingle(TextDataManager::GetText(titleKey), "", TextDataManager::GetText(messageKey), std::move(handler),
		                       forceToAnswer);
	});
}

void UIManager::ShowCurrencyMessagePopup(const std::string &title, const PriceList &currencies, const std::string &message,
                                         MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<CurrencyMessagePopup>("ShowMessagePopup", {title, message}).If([&](CurrencyMessagePopup &popup) {
		popup.InvalidateCurrencyDual(title, currencies, message, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowSlotMessageBox(const std::string &title, const PriceList &currencies, const std::string &message,
                                   const std::shared_ptr<GenericItemData> &slotData, MessagePopupCallback handler)
{
	OpenBox<SlotMessagePopup>("ShowSlotMessageBox", {title, message}).If([&](SlotMessagePopup &popup) {
		popup.InvalidateDual(title, "", &currencies, message, slotData, std::move(handler));
	});
}

void UIManager::ShowSlotDialogBox(const std::string &title, const PriceList &currencies, const std::string &message,
                                  const std::shared_ptr<GenericItemData> &slotData, MessagePopupCallback handler)
{
	OpenBox<SlotMessagePopup>("ShowSlotDialogBox", {title}).If([&](SlotMessagePopup &popup) {
		popup.InvalidateSingle(title, "", &currencies, message, slotData, std::move(handler));
	});
}

void UIManager::ShowNoteWritePopup(const std::string &characterId)
{
	OpenPopup<NoteWritePopup>().If([&](NoteWritePopup &popup) { popup.Invalidate(characterId, {}); });
}

void UIManager::ShowHelpPopup(const std::string &title, const std::string &message, const std::string &warning)
{
	OpenBox<HelpMessagePopup>("HelpMessagePopup", {title, message}).If([&](HelpMessagePopup &popup) {
		popup.Invalidate(title, message, warning);
	});
}

void UIManager::ShowExitPopup()
{
	ShowMessageBox(TextDataManager::GetText("lang.common.info.name", "Alerts"),
	               TextDataManager::GetText("lang.common.desc.exit.popup", "Are you sure you want to quit the game?"),
	               [](MessagePopupResult result) {
		               if(result == MessagePopupResult::Yes)
			               Device::Get().Quit();
	               });
}

} // namespace Tavro
