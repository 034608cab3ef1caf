#include "LoginPanel.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Device/Device.h"

#include <protocol.pb.h>

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(LoginPanel, Component, ManualUI, HackButton, Nickname, OnSignUp, OnSignIn, OnHackQornLogin)

void LoginPanel::OnCreate()
{
	SetActive(ManualUI, false);
}

void LoginPanel::OnEnable()
{
	Nickname.If([](TextInput &input) { input.SetText(SettingManager::Instance().Nickname()); });
}

void LoginPanel::OnStart()
{
	AssetMaintenanceManager::Instance().OnLogin();
	const bool isPhone = Device::Get().IsPhone();
	SetActive(ManualUI, !isPhone);
	if(isPhone)
		return CheckQornUserExists();
	_serverSetting = ServerSetting::Load();
	SetActive(HackButton, _serverSetting && _serverSetting->TestQornLogin);
}

// By the platform

void LoginPanel::CheckQornUserExists()
{
	if(QornSDKManager::playerId())
		OnQornSignIn(true);
	else
		QornSDKManager::AutoSignIn({this, [this](bool isOk) { OnQornSignIn(isOk); }});
}

void LoginPanel::OnQornSignIn(bool isOk)
{
	if(!isOk)
		return AskForRetry();
	if(const auto reply = Begin<ResUserExists>([this](const auto &answer) { OnUserExistsComplete(answer); }))
		UserManager::Instance()->CheckUserExists(QornSDKManager::playerId(), *reply);
}

void LoginPanel::OnUserExistsComplete(const ResUserExists &answer)
{
	if(answer.Exists())
		SignInQorn();
	else
		SignUpQorn();
}

void LoginPanel::SignUpQorn()
{
	if(const auto reply = Begin<ResUserQornSignUp>([this](const auto &) { SignInQorn(); }))
		UserManager::Instance()->SignUpQorn(QornSDKManager::playerId(), QornSDKManager::playerToken(), *reply);
}

void LoginPanel::SignInQorn()
{
	if(const auto reply = Begin<ResUserQornSignIn>([this](const auto &answer) { OnSignInComplete(answer); }))
		UserManager::Instance()->SignInQorn(QornSDKManager::playerId(), QornSDKManager::playerToken(), QornSDKManager::did(),
		                                    *reply);
}

void LoginPanel::CheckBlacklist()
{
	QornSDKManager::CheckBlacklist({this, [this](bool ok) { OnCheckBlacklist(ok); }});
}

void LoginPanel::OnCheckBlacklist(bool ok)
{
	if(ok)
		SignInQorn();
	else
		Device::Get().Quit();
}

void LoginPanel::OnHackQornLogin()
{
	if(Device::Get().IsPhone() || !_serverSetting || !_serverSetting->TestQornLogin || _isSigningIn)
		return;
	if(const auto reply = Begin<ResUserQornSignIn>([this](const auto &answer) { OnSignInComplete(answer); }))
		UserManager::Instance()->SignInQorn(_serverSetting->PlayerId, _serverSetting->QornToken, _serverSetting->Did, *reply);
}

// When a step fails

void LoginPanel::OnNoAnswer()
{
	TavroLog::LogError("Invalid sign in response");
	if(Device::Get().IsPhone())
		StartRoutine(AskForRetryAfterDialogs());
}

Routine LoginPanel::AskForRetryAfterDialogs()
{
	// The error's own dialog is read first. One that restarts the client destroys this panel, and nothing is asked.
	do
		co_await NextFrame();
	while(UIManager::Instance()->TopModalStack() && !UIManager::Instance()->TopModalStack()->empty());
	AskForRetry();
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
	const std::string name = AskForNickname();
	if(name.empty())
		return;
	if(const auto reply = Begin<ResUserSignUp>([this](const auto &) { OnSignIn(); }))
		UserManager::Instance()->SignUp(name, *reply);
}

void LoginPanel::OnSignIn()
{
	if(Device::Get().IsPhone())
		return CheckQornUserExists();
	if(_isSigningIn)
		return;
	const std::string name = AskForNickname();
	if(name.empty())
		return;
	if(const auto reply = Begin<ResUserSignIn>([this](const auto &answer) { OnSignInComplete(answer); }))
		UserManager::Instance()->SignIn(name, *reply);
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
