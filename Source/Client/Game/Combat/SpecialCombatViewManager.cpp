#include "SpecialCombatViewManager.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/TestFight.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/Device/Device.h"
#include "Utils/TavroTime.h"

namespace Tavro {

void SpecialCombatViewManager::Describe(Description &d)
{
	CombatViewManager::Describe(d);
}

void SpecialCombatViewManager::Init()
{
	CombatViewManager::Init();
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::DungeonChallenge);
	_around.HideNavigation().HideTopBar();
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetFov(16, 19); });
}

// ---- A fight that can't go on

/// The join may be refused before or after this scene is loaded.
void SpecialCombatViewManager::OnFrame(float)
{
	if(Dm().Proxy() && Dm().Proxy()->IsJoinRefused && !std::exchange(_isRefusalTold, true))
		AskToLeave(true);
	// Without a connection nobody says when to ask for the result.
	if(IsRunning && CombatResult != DungeonState::None && !Dm().IsConnected() && Device::Get().IsNetworkReachable)
		RewardComplete();
}

void SpecialCombatViewManager::ConnectToCombatServer()
{
	// The result of a decided fight comes from the game server.
	if(!Dm().DisableAutoReconnect && !_isFinished && !AwaitsResult())
		AskToLeave(false);
}

void SpecialCombatViewManager::AskToLeave(bool isRefused)
{
	if(_question || _hasLeft)
		return;
	// The loading screen may still wait for a party that will never come.
	if(TavroSceneManager &scenes = TavroSceneManager::Instance(); scenes.IsProgressViewerEnabled())
		scenes.ShowAddressableProgressViewer(10, true);
	const auto onAnswer = [=, this](MessagePopupResult answer) {
		_question = nullptr;
		if(!isRefused && Dm().IsConnected())
			return;
		if(answer == MessagePopupResult::No)
			SettingManager::RestartGame();
		else
			MoveToWorldmap();
	};
	_question = UIManager::Instance()->ShowMessageBoxWithLangKey(
	    "lang.network.fail", "lang.desc.network.combat.server.connect.popup", {this, onAnswer}, true);
}

// ---- The fight

/// A developer's fight has no reward to show, only this.
static void ToastResult(DungeonState result)
{
	UIManager::Instance()->ShowToastPopupWithLangKey(result == DungeonState::Win ? "lang.common.victory" : "lang.common.defeat");
}

void SpecialCombatViewManager::OnDungeonStateChanged(DungeonState current, DungeonState previous)
{
	if(current == DungeonState::StageCompleted)
		IsRunning = false;
	if(current == DungeonState::Win || current == DungeonState::Lose)
		LeaveQuestion.If([](MessagePopup &box) { ClosePopupOf(box); });
	// A test dungeon ends without passing `RewardCompleted`.
	if(current == DungeonState::Destroy && previous != DungeonState::RewardCompleted && TestFight::IsUnderWay())
		ToastResult(CombatResult);
	CombatViewManager::OnDungeonStateChanged(current, previous);
}

bool SpecialCombatViewManager::InitCharacters()
{
	// The server may not have answered yet; the loading screen waits with it.
	return Dm().SharedCharList() && CombatViewManager::InitCharacters();
}

void SpecialCombatViewManager::StandReady()
{
	ShowEnrageAlertView(false);
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.Invalidate(); });
	CombatModelView.If([](Tavro::CombatModelView &view) { view.InvalidateCharacterState(); });
	LoadDungeonBgScene(true);
	StartRoutine(CrtPostExploration(InitCharacters()));
}

Routine SpecialCombatViewManager::CrtPostExploration(bool hasCharacters)
{
	if(!hasCharacters) {
		InitCharacters();
		co_await NextFrame();
	}
	while(!IsDungeonBgReady())
		co_await NextFrame();
	OnBattlefieldReady();
}

void SpecialCombatViewManager::PlayResultVoice() const
{
	const int first = CombatResult == DungeonState::Win ? 8 : 10;
	SoundManager::Instance().PlayVoice(first, first + 1, true);
}

void SpecialCombatViewManager::RewardComplete()
{
	if(std::exchange(_isRewardComplete, true))
		return;
	if(!TestFight::IsUnderWay())
		return CombatViewManager::RewardComplete();
	ShowEnrageAlertView(false);
	ToastResult(CombatResult);
}

// ---- Leaving

bool SpecialCombatViewManager::AwaitsResult() const
{
	const auto isDecided = [](DungeonState state) { return state == DungeonState::Win || state == DungeonState::Lose; };
	// The result arrives a second before it is shown.
	const auto newest = Dm().LastLog(FightKind());
	return !_isFinished && (_isResultRefused || isDecided(Dm().State()) ||
	                        (newest && newest->SharedInstance && isDecided(newest->SharedInstance->State)));
}

void SpecialCombatViewManager::StopDungeon()
{
	if(_hasLeft)
		return;
	// Whoever gives up a fight that is already won would lose it.
	if(AwaitsResult()) {
		if(_isResultRefused)
			GetStageReward();
		return;
	}
	if(_isFinished || TestFight::IsUnderWay())
		OnStopped();
	else
		RequestStop();
}

void SpecialCombatViewManager::OnResultRefused(const char *mistake)
{
	TavroLog::LogError("{0}", mistake);
	if(std::exchange(_isResultRefused, true))
		MoveToWorldmap();
}

void SpecialCombatViewManager::OnStopped()
{
	IsRunning = false;
	CombatRecorder->FinishStage(TavroTime::UtcNowULong());
	MoveToWorldmap();
}

void SpecialCombatViewManager::MoveToWorldmap()
{
	if(std::exchange(_hasLeft, true))
		return;
	PutAway();
	Disable();
	CheckHideBossAppearance();
	AssetMaintenanceManager::Instance().CheckMaintainability();
	ReleaseCharacters();
	ReleaseMonsters();
	UnitReferenceManager::Instance().ClearAllUnitReferenceComponents();
	const UserManager &user = *UserManager::Instance();
	user.PlayStageBgm(user.AdventureAreaInfo());
	TavroSceneManager::Instance().ResetPrimarySceneRoot();
	Dm().SetMode(DungeonType::Adventure);
	TestFight::Leave();
	_around.Restore();
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.OnClickWorldButton(); });
}

} // namespace Tavro
