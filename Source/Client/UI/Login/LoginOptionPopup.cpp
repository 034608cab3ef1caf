#include "LoginOptionPopup.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Settings/LanguageSelectPopup.h"
#include "Client/UI/Settings/PreferencesPopup.h"
#include "HttpConnection/DownloadManager.h"

namespace Tavro {

DESCRIBE(LoginOptionPopup, TavroPopup, LogOutButton, OnPreference, OnChangeLanguage, OnQornHelp, OnResetData, OnLogOut)
DESCRIBE(ResetDataPopup, TavroPopup, OnReset)

static void Toast(std::string_view key)
{
	UIManager::Instance()->ShowToastPopupWithLangKey(key);
}

void LoginOptionPopup::Invalidate(Callback<bool> callback)
{
	_callback = std::move(callback);
	SetActive(LogOutButton, false);
}

void LoginOptionPopup::Finish(std::string_view toastKey, bool reset)
{
	Toast(toastKey);
	_callback(reset);
	Close();
}

void LoginOptionPopup::OnPreference()
{
	UIManager::Instance()->OpenPopup<PreferencesPopup>().If([](PreferencesPopup &popup) { popup.Invalidate(); });
}

void LoginOptionPopup::OnChangeLanguage()
{
	UIManager::Instance()->OpenPopup<LanguageSelectPopup>().If([this](LanguageSelectPopup &popup) {
		popup.Invalidate({this, [this] { Finish("lang.setting.desc.lang.change.success", true); }});
	});
}

void LoginOptionPopup::OnQornHelp()
{
	QornSDKManager::ShowInquiry([](bool success) {
		if(!success)
			Toast("lang.qorn.desc.login.fail");
	});
	Close();
}

void LoginOptionPopup::OnResetData()
{
	UIManager::Instance()->OpenPopup<ResetDataPopup>().If([this](ResetDataPopup &popup) {
		popup.Invalidate({this, [this](bool reset) { Finish("lang.login.reset.success.popup", reset); }});
	});
}

void LoginOptionPopup::OnLogOut()
{
	const auto onSignOut = [](bool success) {
		if(success)
			Toast("lang.title.logout");
		else
			UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.title.desc.logout.fail");
	};
	const auto answer = [this, onSignOut](MessagePopupResult result) {
		if(result != MessagePopupResult::Yes)
			return;
		QornSDKManager::SignOut(onSignOut);
		Close();
	};
	UIManager::Instance()->ShowMessageBoxWithLangKey("lang.title.option", "lang.option.logout.qorn", {this, answer});
}

void ResetDataPopup::OnReset()
{
	if(!_reset)
		_reset = StartRoutine(ResetProc());
}

Routine ResetDataPopup::ResetProc()
{
	// Closed before its end, the reset would leave the login with data that is gone.
	SetUseHandleClose(false);
	UIManager::Instance()->ShowWaitIndicator(true);
	co_await DownloadManager::Instance()->ResetDownloadFolder();
	SettingManager::Instance().Reset();
	QornSDKManager::ChangeLanguage(SettingManager::Instance().CurrentLanguage());
	UIManager::Instance()->ShowWaitIndicator(false);
	co_await NextFrame();
	_callback(true);
	co_await NextFrame();
	Close();
}

} // namespace Tavro
