#include "UIManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/UI/Character/CharacterDeletePopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/WaitIndicator.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Device/Device.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/PlatformLog.h"
#include "Utils/Text.h"

namespace Tavro {

bool UIManager::IsWaiting() const
{
	return NetworkManager::Instance().Busy || (_waitIndicator && _waitIndicator->IsActive());
}

void UIManager::HideWaitIndicator()
{
	SetActive(_waitIndicator, false);
}

void UIManager::ShowWaitIndicator(bool show)
{
	if(!show && !NetworkManager::Instance().Busy)
		HideWaitIndicator();
	if(!show || BlockWaitIndicator)
		return;
	Ref<Object> root = GetRootCanvas(UILayer::TopNetworkLayer);
	if(!root)
		return WritePlatformLog(LogChannel::Error, "Cannot Get UI root canvas");
	if(_waitIndicator)
		_waitIndicator->SetActive(true);
	else
		_waitIndicator = ResourceManager::Instance()->Instantiate("UI/Common/WaitIndicator", false, root);
	if(!_waitIndicator)
		return WritePlatformLog(LogChannel::Error, "Cannot load wait indicator asset");
	_waitIndicator->Get<WaitIndicator>().If([](WaitIndicator &indicator) { indicator.Init(); });
	_waitIndicator->PlaceLast();
}

/// "lang.error_code.er_server_error" for ER_SERVER_ERROR; a number belongs to the word before it.
static Key ErrorKey(ErrorCode errorCode)
{
	static std::string key;
	key = "lang.error_code.";
	const std::string name = NameOf(errorCode);
	for(size_t i = 0; i < name.size(); ++i)
		if(name[i] != '_' || i + 1 == name.size() || !IsDigit(name[i + 1]))
			key += ToLower(name[i]);
	return key;
}

std::string UIManager::GetErrorText(ErrorCode errorCode)
{
	return TextDataManager::Instance().LangDataReady ? TextDataManager::GetText(ErrorKey(errorCode))
	                                                 : TextDataManager::GetStaticText("lang.error_code.er_server_error");
}

template <class Box> void UIManager::ShowError(const std::string &title, const std::string &message, bool restarts)
{
	const bool isTold =
	    _errorDialog && _errorDialog->IsActiveAndEnabled() && !_errorDialog->Owner().Get<ModalPopup>()->IsHiding();
	if(isTold && (_errorRestarts || !restarts))
		return;
	const Ref<Box> box = OpenPopup<Box>(UILayer::TopModalLayer);
	if(!box)
		return TavroLog::LogError("Can't show an error : {0} / {1}", title, message);
	box->InvalidateSingle(title, "", message,
	                      {this,
	                       [restarts](MessagePopupResult) {
		                       if(restarts)
			                       SettingManager::RestartGame();
	                       }},
	                      true);
	_errorDialog = box;
	_errorRestarts = restarts;
}

static void TellOfMissingNetwork()
{
	UserManager::Instance()->AskAboutConnection("lang.desc.network.reconnect.fail");
}

void UIManager::OnServerError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	// A purchase whose answer is lost may have been delivered. Only a new sign-in tells; until then it would be sold again.
	// Free goods can't be had twice.
	const auto *purchase = dynamic_cast<const Protocol::ReqPackageBuy *>(packetInfo.Packet.get());
	const bool isPaid = purchase && (purchase->Device() == "win32" || !purchase->PurchaseBypassInfo().empty());
	if(!Device::Get().IsNetworkReachable && !isPaid)
		return TellOfMissingNetwork();
	TavroLog::LogError("OnServerError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	ShowError<MessagePopup>(TextDataManager::GetText("lang.common.error"), TextDataManager::GetText(ErrorKey(errorCode)), true);
}

void UIManager::OnNetworkError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	if(!Device::Get().IsNetworkReachable)
		return TellOfMissingNetwork();
	TavroLog::LogError("OnNetworkError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	ShowError<MessagePopup>(TextDataManager::GetText("lang.common.info.name"), TextDataManager::GetText(ErrorKey(errorCode)),
	                        true);
}

void UIManager::OnTavroError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	using Protocol::ResponseInfo;
	TavroLog::LogError("OnTavroError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	if(errorCode == ResponseInfo::ER_NO_AUTH || errorCode == ResponseInfo::ER_AUTH_NOT_MATCH)
		ShowError<SystemMessagePopup>(TextDataManager::GetStaticText("lang.common.info.name"), GetErrorText(errorCode), true);
	else if(packetInfo.Options.WithoutMessage)
		return;
	else if(errorCode >= ResponseInfo::ER_FRIEND_COUNT_MAX && errorCode <= ResponseInfo::ER_FRIEND_ALREADY_REQUESTED)
		ShowToastPopup(TextDataManager::Instance().LangDataReady ? TextDataManager::GetText("lang.toast.friend.add.fail")
		                                                         : NameOf(errorCode));
	else if(errorCode >= ResponseInfo::ER_CHARACTER_DELETE_PARTY && errorCode <= ResponseInfo::ER_CHARACTER_DELETE_TIME)
		OpenPopup<CharacterDeletePopup>().If([=](CharacterDeletePopup &popup) { popup.ShowErrorPopup(errorCode); });
	else
		ShowError<MessagePopup>(TextDataManager::GetStaticText("lang.common.info.name"), GetErrorText(errorCode), false);
}

} // namespace Tavro
