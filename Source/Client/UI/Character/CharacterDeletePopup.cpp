#include "CharacterDeletePopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "HttpConnection/PacketInfo.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(CharacterDeletePopup, Component, PrimaryMessage, SecondaryMessage, ConfirmInput, BtnDone, DualButtonSection, OnYes, OnNo,
         OnDone, OnClose)

void CharacterDeletePopup::ShowDeletePopup(Callback<> callback)
{
	if(UserManager::Instance()->CharacterDeleteResetTimestamp() >= TavroTime::UtcNowULong())
		return ShowTimeErrorPopup();
	_characterDeleteCallback = std::move(callback);
	InvalidateDual(TextDataManager::GetText("lang.character.delete.answer"),
	               TextDataManager::GetText("lang.character.delete.info"),
	               {this, [this](MessagePopupResult result) { OnProcessDelete(result); }});
	ConfirmInput.If([](TextInput &input) {
		input.Owner().SetActive(true);
		input.SetText("");
	});
}

void CharacterDeletePopup::ShowTimeErrorPopup()
{
	const uint64_t seconds = ElapsedMs(UserManager::Instance()->CharacterDeleteResetTimestamp(), TavroTime::UtcNowULong()) / 1000;
	InvalidateSingle(
	    TextDataManager::GetFormattedText("lang.character.desc.delete.info", seconds / 3600, seconds / 60 % 60, seconds % 60), "",
	    {});
}

void CharacterDeletePopup::ShowErrorPopup(ErrorCode code)
{
	using Protocol::ResponseInfo;
	std::string message;
	if(!TextDataManager::Instance().LangDataReady)
		message = NameOf(code);
	else if(const char *key = code == ResponseInfo::ER_CHARACTER_DELETE_PARTY  ? "lang.character.delete.party"
	                          : code == ResponseInfo::ER_CHARACTER_DELETE_MAIL ? "lang.character.delete.mail"
	                          : code == ResponseInfo::ER_CHARACTER_DELETE_TIME ? "lang.character.delete.time"
	                                                                           : nullptr)
		message = TextDataManager::GetText(key);
	InvalidateSingle(message, "", {});
}

void CharacterDeletePopup::InvalidateDual(const std::string &message, const std::string &subMessage,
                                          MessagePopupCallback callback)
{
	Fill(message, subMessage, std::move(callback), true);
}

void CharacterDeletePopup::InvalidateSingle(const std::string &message, const std::string &subMessage,
                                            MessagePopupCallback callback)
{
	Fill(message, subMessage, std::move(callback), false);
	SetActive(ConfirmInput, false);
}

void CharacterDeletePopup::Fill(const std::string &message, const std::string &subMessage, MessagePopupCallback callback,
                                bool isDual)
{
	for(const auto &[label, text] : {std::pair(PrimaryMessage, message), {SecondaryMessage, subMessage}})
		label.If([&text = text](FitToChildText &present) {
			present.Owner().SetActive(!text.empty());
			present.SetText(text);
		});
	_callback = std::move(callback);
	SetActive(DualButtonSection, isDual);
	SetActive(BtnDone, !isDual);
}

void CharacterDeletePopup::OnProcessDelete(MessagePopupResult result)
{
	if(result != MessagePopupResult::Yes)
		return;
	if(!ConfirmInput || ConfirmInput->Text() != TextDataManager::GetText("lang.common.delete.now")) {
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.character.delete.info");
		return;
	}
	OnClose();
	_characterDeleteCallback();
}

void CharacterDeletePopup::OnNo()
{
	_callback(MessagePopupResult::No);
	OnClose();
}

void CharacterDeletePopup::OnDone()
{
	_callback(MessagePopupResult::Ok);
	OnClose();
}

void CharacterDeletePopup::OnClose()
{
	Owner().Get<ModalPopup>().If([](ModalPopup &modal) { modal.Close(); });
}

} // namespace Tavro
