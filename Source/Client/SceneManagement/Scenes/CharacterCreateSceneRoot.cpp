#include "CharacterCreateSceneRoot.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Social/LeagueListPopup.h"
#include "Engine/Time/Tween.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Ranks.h"
#include "Utils/PlatformLog.h"
#include "Utils/Text.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(CharacterCreateSceneRoot, CharacterEntryRoot, CharacterView, CharacterViewAnimator, NickNameInput, CharacterChoiceView,
         CharacterCreateView, CharacterSlotRoot, CharacterSlots, CharacterCreateStage, BackToCharacterSelectButton,
         CharacterCreateButton, LeagueName, OnClickCharacterModel, OnClickBackButton, OnClickBackToCharacterSelectButton,
         OnClickPrevCharacterButton, OnClickNextCharacterButton, OnClickCharacterCreateButton, OnClickChangeLeague)

/// On the stage the classes stand in another order than in the data.
constexpr int LobbyIndexToCharacterIndex[] = {0, 2, 3, 1};

static int CharacterIndexAt(int lobbyIndex)
{
	return lobbyIndex >= 0 && lobbyIndex < int(std::size(LobbyIndexToCharacterIndex)) ? LobbyIndexToCharacterIndex[lobbyIndex]
	                                                                                  : 0;
}

static GameData::ClassType ClassOf(uint64_t characterUid)
{
	const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(characterUid);
	return info ? info->ClassType() : GameData::CT_None;
}

void CharacterCreateSceneRoot::InitScene()
{
	CharacterEntryRoot::InitScene();
	Instance = this;
	_lobbyIndex = 0;
	_characterSpecUids.clear();
	for(const auto *info : GameDataManager::GetDataList<GameData::CharacterInfoSpec>()) {
		std::string key = GameDataManager::GetStringByUid(info->Uid());
		std::ranges::transform(key, key.begin(), [](char c) { return ToLower(c); });
		if(!key.empty() && key.find(".npc.") == key.npos)
			_characterSpecUids.push_back(info->Uid());
	}
	CharacterCreateStage.If([this](Tavro::CharacterCreateStage &stage) {
		stage.Init({this, [this](const std::string &characterId) { OnCharacterCreateComplete(characterId); }});
	});
	InitCharacterSlots();
	Invalidate();
	SelectDefaultLeague();
}

int CharacterCreateSceneRoot::CharacterIndex() const
{
	return CharacterIndexAt(_lobbyIndex);
}

void CharacterCreateSceneRoot::InitCharacterSlots()
{
	int place = 0;
	for(const auto &slot : CharacterSlots)
		slot.If([&](UidCharacterView &card) {
			if(const uint64_t uid = UidAt(CharacterIndexAt(place++))) {
				card.BindUnit(uid, 1, 0);
				card.Show();
			}
			else {
				card.Clear();
				card.Hide();
			}
		});
}

// The two phases

void CharacterCreateSceneRoot::InvalidateLobbyPhase()
{
	CharacterChoiceView.If([](TavroView &view) { view.Show(); });
	CharacterCreateView.If([](TavroView &view) { view.Hide(); });
	CharacterSlotRoot.If([](CanvasGroup &cards) {
		cards.Owner().SetActive(true);
		cards.Alpha = 1;
		Tween::Cancel(cards);
		// Once invisible, they no longer take the taps on the heroes behind them.
		Tween::Value(cards, 1, 0, 1, [&cards](float alpha) { cards.Alpha = alpha; })
		    .SetDelay(5)
		    .OnComplete({&cards, [&cards] { cards.Owner().SetActive(false); }});
	});
	CharacterCreateStage.If([](Tavro::CharacterCreateStage &stage) { stage.ZoomOut(); });
	BackToCharacterSelectButton.If([](TavroButton &button) { button.Show(!UserManager::Instance()->Characters.empty()); });
}

void CharacterCreateSceneRoot::InvalidateCharacterPhase()
{
	if(const uint64_t uid = CurrentCharacterUid(); uid && CharacterView) {
		CharacterView->BindUnit(uid, 1, 0);
		CharacterView->Show();
		SoundManager::Instance().PlayVoice(ClassOf(uid), 1, 0, true);
	}
	CharacterChoiceView.If([](TavroView &view) { view.Hide(); });
	CharacterCreateView.If([](TavroView &view) { view.Show(); });
	CharacterSlotRoot.If([](CanvasGroup &cards) {
		Tween::Cancel(cards);
		cards.Owner().SetActive(false);
	});
	NickNameInput.If([](TextInput &input) { input.SetText(""); });
	CharacterCreateStage.If([this](Tavro::CharacterCreateStage &stage) { stage.ZoomIn(_lobbyIndex); });
}

void CharacterCreateSceneRoot::OnClickCharacterModel(int lobbyIndex)
{
	if(_phase != CreatePhase::Lobby || lobbyIndex < 0)
		return;
	_lobbyIndex = lobbyIndex;
	_phase = CreatePhase::Character;
	Invalidate();
}

void CharacterCreateSceneRoot::OnClickBackButton()
{
	if(_phase != CreatePhase::Character)
		return;
	_phase = CreatePhase::Lobby;
	Invalidate();
}

void CharacterCreateSceneRoot::OnClickBackToCharacterSelectButton()
{
	TavroSceneManager::Instance().LoadScene(Tavro::SceneType::CharacterSelect, Scene::Single);
}

void CharacterCreateSceneRoot::Step(int step, ParameterName trigger)
{
	const int count = CharacterSpecCount();
	if(!count)
		return;
	_lobbyIndex = (count + _lobbyIndex + step) % count;
	Invalidate();
	CharacterViewAnimator.If([=](Animator &animator) { animator.SetTrigger(trigger); });
}

// The league

void CharacterCreateSceneRoot::SelectDefaultLeague()
{
	const auto &leagues = UserManager::Instance()->Leagues;
	const auto running = std::ranges::find_if(leagues, [](const auto &league) { return IsRunning(*league); });
	OnLeagueChanged(running == leagues.end() ? "" : (*running)->Dbid());
}

void CharacterCreateSceneRoot::OnClickChangeLeague()
{
	UIManager::Instance()->OpenPopup<LeagueListPopup>().If([this](LeagueListPopup &popup) {
		popup.Invalidate(_currentLeague, {this, [this](const std::string &leagueId) { OnLeagueChanged(leagueId); }});
	});
}

void CharacterCreateSceneRoot::OnLeagueChanged(const std::string &leagueId)
{
	const auto league = leagueId.empty() ? nullptr : UserManager::Instance()->GetLeague(leagueId);
	if(!leagueId.empty() && !league)
		TavroLog::LogError("Fail to get league {0}", leagueId);
	const auto *schedule = league ? GameDataManager::GetData<GameData::LeagueScheduleInfoSpec>(league->Uid()) : nullptr;
	_currentLeague = schedule ? leagueId : "";
	LeagueName.If([=](TavroText &name) {
		name.SetText(schedule ? schedule->Desc() : TextDataManager::GetText("lang.league.server.main"));
	});
}

// Creation

void CharacterCreateSceneRoot::OnClickCharacterCreateButton()
{
	// A hero who was created but couldn't be started waits in the list; another try would create a second one.
	if(!_characterId.empty())
		return OnClickBackToCharacterSelectButton();
	const auto &user = UserManager::Instance()->User;
	if(!user || !user->CanSkipTutorial())
		return RequestCharacterNew(false);
	UIManager::Instance()->OpenPopup<TutorialConfirmPopup>().If([this](TutorialConfirmPopup &popup) {
		popup.SetMessagePopupCallback(
		    {this, [this](MessagePopupResult result) { RequestCharacterNew(result == MessagePopupResult::Yes); }});
	});
}

void CharacterCreateSceneRoot::EnableCreating(bool enable)
{
	CharacterCreateButton.If([=](TavroButton &button) { button.Interactable = enable; });
}

void CharacterCreateSceneRoot::RequestCharacterNew(bool skipTutorial)
{
	const uint64_t uid = CurrentCharacterUid();
	// Keyboards put a blank after a word.
	const std::string nickname = NickNameInput ? TavroString::Trim(NickNameInput->Text()) : "";
	if(nickname.empty())
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.error_code.er_wrong_len_char_name");
	if(!uid || nickname.empty())
		return TavroLog::LogError("CharacterNew - params are not valid. {0} / {1}", uid, nickname);
	const auto onAnswer = [this](const Protocol::ResCharacterNew &answer) { OnCharacterNew(answer); };
	const auto reply = _creation.Begin<Protocol::ResCharacterNew>(onAnswer, [this] {
		TavroLog::LogError("Fail to ResCharacterNew");
		EnableCreating(true);
	});
	if(!reply)
		return;
	const GameData::ClassType classType = ClassOf(uid);
	SoundManager &sounds = SoundManager::Instance();
	sounds.AddDontDestroyOnLoad(sounds.PlayVoice(classType, classType == GameData::CT_Warrior ? 3 : 2, 0, true));
	// The button stays off after the answer, while the new hero sets out.
	EnableCreating(false);
	// The league may have ended while the player was looking for a name.
	if(const auto league = UserManager::Instance()->GetLeague(_currentLeague); league && !IsRunning(*league))
		SelectDefaultLeague();
	UserManager::Instance()->CharacterNew(uid, _currentLeague, nickname, skipTutorial, *reply);
}

void CharacterCreateSceneRoot::OnCharacterNew(const Protocol::ResCharacterNew &answer)
{
	WritePlatformLog(LogChannel::Info, "ResCharacterNew");
	UserManager &user = *UserManager::Instance();
	for(const AnalyticEvent milestone : {AnalyticEvent::FirstCharacter, AnalyticEvent::SecondCharacter})
		if(!user.CheckAnalyticHappened(milestone)) {
			user.SendAnalyticEvent(milestone);
			break;
		}
	UIManager::Instance()->ShowWaitIndicator(true);
	CharacterCreateStage.If([&](Tavro::CharacterCreateStage &stage) { stage.OnCharacterCreate(answer.Character().Dbid()); });
}

void CharacterCreateSceneRoot::OnCharacterCreateComplete(const std::string &characterId)
{
	if(characterId.empty())
		return;
	_characterId = characterId;
	SoundManager::Instance().PlaySound("Snd_UI_Button_StartGame");
	StartCharacter(characterId);
}

} // namespace Tavro
