#pragma once

#include "Client/UI/Popup/MessagePopupResult.h"
#include "Client/UI/Popup/ModalPopup.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Engine/UI/TextInput.h"

namespace Tavro::Protocol {
enum ResponseInfo_ErrorCode : int;
}

namespace Tavro {

/// Confirms the deletion of a character by having the player type a word. It also explains why a character cannot be deleted yet.
class CharacterDeletePopup : public Component {
public:
	void Describe(Description &d) override;

	/// The callback runs once the player has typed the word and pressed yes.
	void ShowDeletePopup(Callback<> callback);
	void ShowTimeErrorPopup();
	void ShowErrorPopup(Protocol::ResponseInfo_ErrorCode code);
	void InvalidateDual(const std::string &message, const std::string &subMessage, MessagePopupCallback callback);
	void InvalidateSingle(const std::string &message, const std::string &subMessage, MessagePopupCallback callback);

	void OnYes() { _callback(MessagePopupResult::Yes); }
	void OnNo();
	void OnDone();
	void OnClose();

	Ref<FitToChildText> PrimaryMessage, SecondaryMessage;
	Ref<TextInput> ConfirmInput;
	Ref<Object> BtnDone, DualButtonSection;

private:
	void OnProcessDelete(MessagePopupResult result);
	void Fill(const std::string &message, const std::string &subMessage, MessagePopupCallback callback, bool isDual);

	Callback<> _characterDeleteCallback;
	MessagePopupCallback _callback;
};

} // namespace Tavro
