#include "CharacterEntryRoot.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Utils/PlatformLog.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(CharacterEntryRoot, PrimarySceneRoot)

void CharacterEntryRoot::InitScene()
{
	UserManager::Instance()->OnJoinAdventureFailed.Add({this, [this] { OnAdventureError(); }});
	SoundManager::Instance().PlayBgm("Snd_BGM_Title");
}

void CharacterEntryRoot::StartCharacter(const std::string &characterId)
{
	const Callback<bool> ended = {this, [this](bool isAnswered) {
		                              if(!isAnswered)
			                              OnAdventureStart(false);
	                              }};
	const auto onSelect = [this, ended](const Protocol::ResCharacterSelect &answer) {
		OnCharacterSelect(answer);
		UserManager::Instance()->AdventureStart(
		    answer.Character().Dbid(),
		    {this, [this](const Protocol::ResAdventureStart &, bool success) { OnAdventureStart(success); }},
		    ConnectState::Connect, ended);
	};
	UserManager::Instance()->CharacterSelect(characterId, {this, onSelect}, ended);
}

void CharacterEntryRoot::OnAdventureStart(bool success)
{
	WritePlatformLog(LogChannel::Info, "OnAdventureStart");
	UIManager::Instance()->ShowWaitIndicator(false);
	if(success)
		return;
	TavroLog::LogError("Fail to OnAdventureStart");
	OnStartFailed();
}

void CharacterEntryRoot::OnAdventureError()
{
	UIManager::Instance()->ShowWaitIndicator(false);
	TavroLog::LogError("Fail to OnAdventureStart");
	OnStartFailed();
	const auto answer = [this](MessagePopupResult result) { result == MessagePopupResult::Yes ? OnRetry() : OnGiveUp(); };
	UIManager::Instance()
	    ->ShowMessageBoxWithLangKey("lang.network.fail", "lang.desc.network.fail", {this, answer}, true)
	    .If([](MessagePopup &box) {
		    box.SetDualButtonLabelKey(0, "lang.common.cancel");
		    box.SetDualButtonLabelKey(1, "lang.common.check");
	    });
}

} // namespace Tavro
