#include "CharacterSelectSceneRoot.h"

#include "Client/Game/LobbyCharacterController.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/ConnectSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Character/CharacterDeletePopup.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/PlatformLog.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(CharacterSelectSceneRoot, CharacterEntryRoot, CurrentCharacterView, CharacterBackground, PartyAdventureProgress,
         CharacterViews, CharacterToggleGroup, CharacterCreateButton, CharacterStartButton, OnClickStartButton,
         OnClickNewCharacterButton, OnClickCharacterDeleteButton, HiddenBackKey, UseLocalGameData, OnLocalMode)

void CharacterSelectSceneRoot::InitScene()
{
	Instance = this;
	CharacterEntryRoot::InitScene();
	CharacterToggleGroup.If([this](TavroToggleGroup &group) {
		group.OnToggled = {this, [this](int, TavroToggle &toggle) { SelectCharacter(toggle.Id); }};
	});
	_serverSetting = ServerSetting::Load();
	UseLocalGameData.If([](Toggle &toggle) {
		toggle.SetIsOn(false);
		toggle.Owner().SetActive(false);
	});
	Invalidate();
	UIManager::Instance()->ShowWaitIndicator(false);
	ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Hide(); });
}

void CharacterSelectSceneRoot::Invalidate()
{
	InitCharacterViews();
	CharacterToggleGroup.If([this](TavroToggleGroup &group) { group.SetSelectedId(_currentCharacterId); });
}

void CharacterSelectSceneRoot::InitCharacterViews()
{
	const auto toggleAt = [this](int place) { return CharacterToggleGroup ? CharacterToggleGroup->GetToggle(place) : nullptr; };
	for(int i = 0; i < int(CharacterViews.size()); ++i) {
		GetCharacterView(i).If([](DbCharacterView &card) {
			card.Clear();
			card.Hide();
		});
		toggleAt(i).If([](TavroToggle &toggle) {
			toggle.Id.clear();
			toggle.Interactable = false;
		});
	}
	UserManager &user = *UserManager::Instance();
	if(user.Characters.empty())
		return;

	std::string preferred = user.GetLastOnlineCharacterId();
	if(preferred.empty() && user.User)
		preferred = user.User->CurrentCharacterId();
	const auto rank = [&](const Record<DBCharacter> &character) {
		return std::tuple(character->Dbid() != preferred, -character->Level(), character->Dbid());
	};
	std::ranges::sort(user.Characters, {}, rank);

	_currentCharacterId.clear();
	for(int i = 0; i < int(user.Characters.size()); ++i)
		GetCharacterView(i).If([&](DbCharacterView &card) {
			const std::string &dbId = user.Characters[size_t(i)]->Dbid();
			// The preferred one is the first, if it is there at all.
			if(_currentCharacterId.empty())
				_currentCharacterId = dbId;
			card.BindUnit(dbId);
			card.Show();
			toggleAt(i).If([&](TavroToggle &toggle) {
				toggle.Id = dbId;
				toggle.Interactable = true;
			});
		});
	CharacterCreateButton.If(
	    [&](TavroButton &button) { button.Show(int(user.Characters.size()) < TavroConfig::MaxCharacterCount()); });
}

Ref<DbCharacterView> CharacterSelectSceneRoot::GetCharacterView(int index) const
{
	return index >= 0 && size_t(index) < CharacterViews.size() ? CharacterViews[size_t(index)] : nullptr;
}

void CharacterSelectSceneRoot::SelectCharacter(const std::string &dbId)
{
	if(dbId.empty())
		return TavroLog::LogError("SelectCharacter - {0}", dbId);
	_currentCharacterId = dbId;
	if(!CurrentCharacterView)
		return;
	CurrentCharacterView->BindUnit(dbId);
	CharacterBackground.If([this](Tavro::CharacterBackground &stage) {
		stage.UpdateCharacterModel(CurrentCharacterView->Uid, CurrentCharacterView->Grade(),
		                           [](Object &model) { model.Require<LobbyCharacterController>().PlayCharacterSelect(); });
	});
	PartyAdventureProgress.If([&](Tavro::PartyAdventureProgress &progress) {
		progress.Invalidate(UserManager::Instance()->GetCharacterParty(dbId).get());
	});
}

void CharacterSelectSceneRoot::ApplyModelOffsetChange()
{
	CharacterBackground.If([](Tavro::CharacterBackground &stage) { stage.ApplyOffsets(); });
}

// Start, creation and deletion

void CharacterSelectSceneRoot::OnClickStartButton()
{
	CharacterStartButton.If([](TavroButton &button) { button.Interactable = false; });
	UIManager::Instance()->ShowWaitIndicator(true);
	SoundManager::Instance().PlaySound("Snd_UI_Button_StartGame");
	StartCharacter(_currentCharacterId);
}

void CharacterSelectSceneRoot::OnCharacterSelect(const Protocol::ResCharacterSelect &answer)
{
	WritePlatformLog(LogChannel::Info, "OnCharacterSelect");
	SoundManager &sounds = SoundManager::Instance();
	sounds.AddDontDestroyOnLoad(sounds.PlayVoice(answer.Character().Uid(), 3, 0, true));
}

void CharacterSelectSceneRoot::OnStartFailed()
{
	CharacterStartButton.If([](TavroButton &button) { button.Interactable = true; });
}

void CharacterSelectSceneRoot::OnClickNewCharacterButton()
{
	TavroSceneManager::Instance().LoadScene(Tavro::SceneType::CharacterCreate, Scene::Single);
}

void CharacterSelectSceneRoot::OnLocalMode(bool isOn)
{
	if(_serverSetting)
		_serverSetting->UseLocalGameData = isOn;
}

void CharacterSelectSceneRoot::HiddenBackKey()
{
	SettingManager::RestartGame();
}

void CharacterSelectSceneRoot::OnClickCharacterDeleteButton()
{
	UIManager::Instance()->OpenPopup<CharacterDeletePopup>().If([this](CharacterDeletePopup &popup) {
		popup.ShowDeletePopup({this, [this] { OnCharacterDelete(); }});
	});
}

void CharacterSelectSceneRoot::OnCharacterDelete()
{
	Protocol::ReqCharacterDelete request;
	request.SetCharacterId(_currentCharacterId);
	WritePlatformLog(LogChannel::Info, "ReqCharacterDelete : " + _currentCharacterId);
	const auto onDeleted = [this](const Protocol::ResCharacterDelete &) {
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.toast.character.delete");
		if(UserManager::Instance()->Characters.empty())
			return OnClickNewCharacterButton();
		Invalidate();
		SelectCharacter(_currentCharacterId);
	};
	_delete.Send(request, onDeleted);
}

} // namespace Tavro
