#include "LoginPanel.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Engine/Device/Device.h"

#include <protocol.pb.h>

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(LoginPanel, Component, ManualUI, HackButton, Nickname, OnSignUp, OnSignIn, OnHackQornLogin)

void LoginPanel::OnCreate()
{
	ManualUI.If([](Object &form) { form.SetActive(false); });
}

void LoginPanel::OnEnable()
{
	Nickname.If([](TextInput &input) { input.SetText(SettingManager::Instance().Nickname()); });
}

void LoginPanel::OnStart()
{
	AssetMaintenanceManager::Instance().OnLogin();
	const bool isPhone = Device::Get().IsPhone();
	ManualUI.If([=](Object &form) { form.SetActive(!isPhone); });
	if(isPhone)
		return CheckQornUserExists();
	_serverSetting = ServerSetting::Load();
	HackButton.If([this](Object &button) { button.SetActive(_serverSetting && _serverSetting->TestQornLogin); });
}

// By the platform

void LoginPanel::CheckQornUserExists()
{
	if(QornSDKManager::playerId())
		return AskServerForUser();
	const auto goOn = [this](bool isOk) { isOk ? AskServerForUser() : AskForRetry(); };
	QornSDKManager::AutoSignIn({this, goOn});
}

void LoginPanel::AskForRetry()
{
	const auto answer = [this](MessagePopupResult result) {
		if(result == MessagePopupResult::Yes)
			CheckQornUserExists();
		else
			SettingManager::RestartGame();
	};
	UIManager::Instance()->ShowMessageBoxWithLangKey("lang.common.error", "lang.qorn.desc.login.retry", {this, answer}, true);
}

Callback<bool> LoginPanel::OrRetry()
{
	return {this, [this](bool isAnswered) {
		        if(!isAnswered && Device::Get().IsPhone())
			        AskForRetry();
	        }};
}

void LoginPanel::AskServerForUser()
{
	const auto goOn = [this](const ResUserExists &answer) { answer.Exists() ? SignInQorn() : SignUpQorn(); };
	UserManager::Instance()->CheckUserExists(QornSDKManager::playerId(), {this, goOn}, OrRetry());
}

void LoginPanel::SignUpQorn()
{
	UserManager::Instance()->SignUpQorn(QornSDKManager::playerId(), QornSDKManager::playerToken(),
	                                    {this, [this](const ResUserQornSignUp &) { SignInQorn(); }}, OrRetry());
}

void LoginPanel::SignInQorn()
{
	UserManager::Instance()->SignInQorn(QornSDKManager::playerId(), QornSDKManager::playerToken(), QornSDKManager::did(),
	                                    {this, [this](const ResUserQornSignIn &answer) { OnSignInComplete(answer); }}, OrRetry());
}

void LoginPanel::OnHackQornLogin()
{
	if(Device::Get().IsPhone() || !_serverSetting || !_serverSetting->TestQornLogin || _isSigningIn)
		return;
	UserManager::Instance()->SignInQorn(_serverSetting->PlayerId, _serverSetting->QornToken, _serverSetting->Did,
	                                    {this, [this](const ResUserQornSignIn &answer) { OnSignInComplete(answer); }});
}

// By name

std::string LoginPanel::AskForNickname() const
{
	const std::string name = Nickname ? Nickname->Text() : "";
	if(name.empty())
		UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.login.id");
	return name;
}

void LoginPanel::OnSignUp()
{
	if(Device::Get().IsPhone())
		return CheckQornUserExists();
	if(_isSigningIn)
		return;
	if(const std::string name = AskForNickname(); !name.empty())
		UserManager::Instance()->SignUp(name, {this, [this](const ResUserSignUp &) { OnSignIn(); }});
}

void LoginPanel::OnSignIn()
{
	if(Device::Get().IsPhone())
		return CheckQornUserExists();
	if(_isSigningIn)
		return;
	if(const std::string name = AskForNickname(); !name.empty())
		UserManager::Instance()->SignIn(name, {this, [this](const ResUserSignIn &answer) { OnSignInComplete(answer); }});
}

// Signed in

template <class Answer> void LoginPanel::OnSignInComplete(const Answer &answer)
{
	if(std::exchange(_isSigningIn, true))
		return;
	UserManager &user = *UserManager::Instance();
	user.UpdateUserSettingItems(answer.UserSettingItems());
	SettingManager::Instance().SetNickname(answer.User().Nickname());
	user.SetCharacterParties(answer.Parties());
	StartRoutine(SignInCompleteProc(!answer.Characters().empty()));
}

Routine LoginPanel::SignInCompleteProc(bool hasCharacters)
{
	UIManager::Instance()->ShowWaitIndicator(true);
	co_await QornSDKManager::ConnectMarket();
	UIManager::Instance()->ShowWaitIndicator(false);
	UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::LoginComplete);
	UIManager::Instance()->ShowWaitIndicator(true);
	co_await Seconds(1);
	UIManager::Instance()->ShowWaitIndicator(false);
	TavroSceneManager::Instance().LoadScene(hasCharacters ? SceneType::CharacterSelect : SceneType::CharacterCreate,
	                                        Scene::Single);
}

} // namespace Tavro
