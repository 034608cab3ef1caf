/*
 * Fetches a named player's party from the server and fights it on the device. Invalidate fills in
 * the stored name and keeps the callback; a click on start sends the request, and OnPvpCharacter
 * handles the answer. On success the name is saved and the popup closes, while a failure leaves it
 * open for another try. The start button stays off from the request until a failure, so a second
 * click can't send another request meanwhile.
 */
#include "TestPvpDungeonSettingPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/TestFight.h"
#include "Client/Tools/ToolPreferences.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/Net/Network.h"
#include "Engine/UI/TextInput.h"
#include "HttpConnection/NetworkSystem.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro {

DESCRIBE(TestPvpDungeonSettingPopup, TavroPopup, NicknameInput, StartButton, OnClickStartButton, OnCloseButton)

static std::string PreferenceKey()
{
	// The character's id is part of the key, so each character remembers its own opponent.
	return UserManager::Instance()->CharacterId + "_TestPvpDungeonSetting";
}

void TestPvpDungeonSettingPopup::Load()
{
	if(const std::string nickname = LoadToolPreference(PreferenceKey()); NicknameInput && !nickname.empty())
		NicknameInput->SetText(nickname);
}

void TestPvpDungeonSettingPopup::Save() const
{
	if(NicknameInput)
		SaveToolPreference(PreferenceKey(), NicknameInput->Text());
}

void TestPvpDungeonSettingPopup::Invalidate(Callback<const std::string &> pvpDungeonCallback)
{
	Load();
	_callback = std::move(pvpDungeonCallback);
}

void TestPvpDungeonSettingPopup::OnClickStartButton()
{
	if(!NicknameInput || NicknameInput->Text().empty())
		return ShowErrorMessage("A nickname is null.");
	EnableStartButton(false);
	const std::string address = NetworkSystem::Instance().ServerUrl() + "/webapi/cheat/getPvpCharacter";
	const nlohmann::json body = {{"characterNickname", NicknameInput->Text()}};
	Network::Get().Send(
	    {.Address = address, .Body = body.dump(), .Headers = {{"Content-Type", "application/json"}}, .TimeLimit = 30},
	    {this, [this, address](WebAnswer &answer) { OnPvpCharacter(address, answer); }});
}

void TestPvpDungeonSettingPopup::OnPvpCharacter(const std::string &address, const WebAnswer &answer)
{
	// Every failure after the request has to end here, or the button would stay off.
	const auto fail = [this](const std::string &message) {
		EnableStartButton(true);
		ShowErrorMessage(message);
	};
	if(!answer.IsSuccess())
		return fail("Fail to connect server (" + address + ")\n" + answer.Error);
	// Only 200 to 206 count as success: 206 goes on to the fight, 207 is reported as an error.
	if(answer.Status < 200 || answer.Status > 206)
		return fail("ServerError (" + address + ")\n" + answer.Error);
	_callback(answer.Body);
	// EnterArena throws when the fight can't be set up. Catching it here keeps the popup open with
	// the reason shown, and the name is saved only once a fight has started.
	try {
		TestFight::EnterArena(answer.Body);
	}
	catch(const std::exception &error) {
		return fail(error.what());
	}
	Save();
	Close();
}

void TestPvpDungeonSettingPopup::EnableStartButton(bool enabled)
{
	SetInteractable(StartButton, enabled);
}

void TestPvpDungeonSettingPopup::ShowErrorMessage(const std::string &errorMessage)
{
	UIManager::Instance()->ShowDialogPopup("", errorMessage);
	TavroLog::LogError("{0}", errorMessage);
}

void TestPvpDungeonSettingPopup::LoadPvpScene()
{
	TavroSceneManager::Instance().ResetPrimarySceneRoot();
	TavroSceneManager::Instance().LoadScene(SceneType::Arena, Scene::Single, true);
}

} // namespace Tavro
