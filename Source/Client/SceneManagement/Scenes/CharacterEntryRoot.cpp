#include "CharacterEntryRoot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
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
	const auto onSelect = [this](const Protocol::ResCharacterSelect &answer) {
		OnCharacterSelect(answer);
		// No errand: the wrapper tells an answer without a place to fight by its flag.
		const auto onStart = [this](const Protocol::ResAdventureStart &, bool success) { OnAdventureStart(success); };
		const auto onEnded = [this](bool isAnswered) {
			if(!isAnswered)
				OnAdventureStart(false);
		};
		UserManager::Instance()->AdventureStart(answer.Character().Dbid(), {this, onStart}, ConnectState::Connect,
		                                        {this, onEnded});
	};
	if(const auto reply =
	       _select.Begin<Protocol::ResCharacterSelect>(onSelect, [this] { FailStart("Fail to OnCharacterSelect"); }))
		UserManager::Instance()->CharacterSelect(characterId, *reply);
}

void CharacterEntryRoot::FailStart(const char *logLine)
{
	UIManager::Instance()->ShowWaitIndicator(false);
	TavroLog::LogError(std::string(logLine));
	OnStartFailed();
}

void CharacterEntryRoot::OnAdventureStart(bool success)
{
	WritePlatformLog(LogChannel::Info, "OnAdventureStart");
	if(success)
		UIManager::Instance()->ShowWaitIndicator(false);
	else
		FailStart("Fail to OnAdventureStart");
}

void CharacterEntryRoot::OnAdventureError()
{
	FailStart("Fail to OnAdventureStart");
	const auto answer = [this](MessagePopupResult result) {
		if(result == MessagePopupResult::Yes)
			OnRetry();
		else
			OnGiveUp();
	};
	// While another question is open, nothing is asked here: the scene's buttons lead on.
	UserManager::Instance()->AskToTryAgain("lang.desc.network.start.fail", {this, answer});
}

} // namespace Tavro
