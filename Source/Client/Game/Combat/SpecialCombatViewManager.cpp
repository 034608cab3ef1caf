#include "SpecialCombatViewManager.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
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

void SpecialCombatViewManager::Init()
{
	CombatViewManager::Init();
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::DungeonChallenge);
	_around.HideNavigation().HideTopBar();
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetFov(16, 19); });
}

// ---- A fight that can't go on

static bool IsJoinRefused()
{
	const auto &proxy = DungeonManager::Instance().Proxy();
	return proxy && proxy->IsJoinRefused;
}

/// The topmost one. Another may lie below it.
static Ref<ModalPopup> FindMessage()
{
	const UIManager::Stack *stack = UIManager::Instance()->TopModalStack();
	if(!stack)
		return {};
	// One that was just answered is still on its way out.
	const auto isOpen = [](const Ref<ModalPopup> &popup) {
		return popup && !popup->IsHiding() && popup->Owner().IsActive() && popup->Owner().Get<MessagePopup>();
	};
	const auto message = std::find_if(stack->rbegin(), stack->rend(), isOpen);
	return message == stack->rend() ? Ref<ModalPopup>() : *message;
}

bool SpecialCombatViewManager::IsSilent() const
{
	constexpr uint64_t limit = 10'000;
	const auto newest = Dm().LastLog(FightKind());
	return newest && ElapsedMs(TavroTime::UtcNowULong(), newest->CurTick) > limit;
}

void SpecialCombatViewManager::OnFrame(float)
{
	// While a boss enters, the result and every way out are hidden. The step that would end this may never come.
	if(IsOver() || IsSilent())
		CheckHideBossAppearance();
	if(_course != Course::Fighting || Dm().DisableAutoReconnect)
		return;
	// The join may be refused before or after this scene is loaded.
	if(IsJoinRefused())
		OfferWayOut();
	// Without a connection nobody says when to ask for the result. And whoever was offline at that moment asks later, once he has
	// read the message about it.
	else if(CombatResult != DungeonState::None && Device::Get().IsNetworkReachable && !FindMessage() &&
	        (!Dm().IsConnected() || IsSilent() || PreviousDungeonState() >= DungeonState::RewardCompleted))
		RewardComplete();
}

void SpecialCombatViewManager::ConnectToCombatServer()
{
	// The result of a decided fight comes from the game server.
	if(!IsUndecided() || Dm().DisableAutoReconnect)
		return;
	const Ref<ModalPopup> message = FindMessage();
	if(!message || message->Owner().Get<MessagePopup>() == _leaveQuestion)
		return OfferWayOut();
	// It is read first. The loading screen covers it, and may still wait for a fight that will not come.
	TavroSceneManager::Instance().EndLoadingScreen();
	message->OnClosed.Add({this, [this](ModalPopup &) { ConnectToCombatServer(); }});
}

void SpecialCombatViewManager::OfferWayOut()
{
	const auto onAnswer = [this](MessagePopupResult answer) {
		if(_course != Course::Fighting || (Dm().IsConnected() && !IsJoinRefused()))
			return;
		if(answer == MessagePopupResult::No)
			return SettingManager::RestartGame();
		// There was no fight.
		if(IsJoinRefused())
			return MoveToWorldmap();
		GiveUp();
	};
	if(const auto question =
	       UserManager::Instance()->AskAboutConnection("lang.desc.network.combat.server.connect.popup", {this, onAnswer}))
		std::exchange(_leaveQuestion, question).If([](MessagePopup &former) { ClosePopupOf(former); });
}

void SpecialCombatViewManager::GiveUp()
{
	// The server may have decided the fight since. It is asked only now, because the request reports the fight's end: until the
	// player left, the fight might have gone on.
	_course = Course::Asked;
	GetStageReward();
}

// ---- The fight

CombatViewManager::Step SpecialCombatViewManager::UpdateDungeonState()
{
	constexpr uint64_t farBehind = 20'000;
	Step step = CombatViewManager::UpdateDungeonState();
	if(!step || ElapsedMs(TavroTime::UtcNowULong(), step->CurTick) < farBehind)
		return step;
	// Each change of the state is shown, and every blow is recorded.
	const auto isSameState = [&](const Step &next) { return next && next->DungeonState == step->DungeonState; };
	while(isSameState(Dm().FirstLog(FightKind()))) {
		const Step next = CombatViewManager::UpdateDungeonState();
		if(!next)
			break;
		CombatRecorder->Update(std::exchange(step, next));
	}
	// Show who has fallen and who was summoned meanwhile.
	CombatModelView.If([](Tavro::CombatModelView &view) { view.LayDownTheDead(); });
	for(const SharedUnit *unit : Dm().SharedMonsterList())
		if(unit->IsLive())
			SummonMinions({unit->objectId}, false);
	return step;
}

void SpecialCombatViewManager::OnDungeonStateChanged(DungeonState current, DungeonState previous)
{
	if(current == DungeonState::StageCompleted)
		IsRunning = false;
	if(current == DungeonState::Win || current == DungeonState::Lose)
		_leaveQuestion.If([](MessagePopup &box) { ClosePopupOf(box); });
	CombatViewManager::OnDungeonStateChanged(current, previous);
}

bool SpecialCombatViewManager::InitCharacters()
{
	// The server may not have answered yet; the loading screen waits with it.
	return Dm().SharedCharList() && CombatViewManager::InitCharacters();
}

void SpecialCombatViewManager::OnResumeWithConnection()
{
	// Everybody is still in his place. Placed anew, the fallen would rise after the end, when all are healed, and during the
	// fight they would take the places of those who were summoned later.
	CombatLogPlayer::Instance().HoldPerform = false;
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

// ---- Its end

bool SpecialCombatViewManager::IsUndecided() const
{
	const auto isDecided = [](DungeonState state) {
		return state >= DungeonState::Win && state <= DungeonState::RewardCompleted;
	};
	// The result arrives a second before it is shown.
	const auto newest = Dm().LastLog(FightKind());
	return _course == Course::Fighting && !isDecided(CombatResult) &&
	       !(newest && newest->SharedInstance && isDecided(newest->SharedInstance->State));
}

void SpecialCombatViewManager::RewardComplete()
{
	// A message is read first; `OnFrame` then goes on.
	if(_course != Course::Fighting || (CombatResult != DungeonState::None && FindMessage()))
		return;
	_course = Course::Asked;
	if(!TestFight::IsUnderWay())
		return CombatViewManager::RewardComplete();
	// A developer's fight has no reward to show.
	_course = Course::Over;
	ShowEnrageAlertView(false);
	UIManager::Instance()->ShowToastPopupWithLangKey(CombatResult == DungeonState::Win ? "lang.common.victory"
	                                                                                   : "lang.common.defeat");
}

void SpecialCombatViewManager::OnResult()
{
	_course = Course::Over;
	const int first = CombatResult == DungeonState::Win ? 8 : 10;
	SoundManager::Instance().PlayVoice(first, first + 1, true);
}

void SpecialCombatViewManager::OnResultRefused(const char *mistake)
{
	TavroLog::LogError("{0}", mistake);
	// The fight isn't decided yet: the server refuses nothing, but has no result either.
	if(IsGivenUp() && !FindMessage())
		return MoveToWorldmap();
	// Offline, the request was lost. It is sent again as soon as there is a network.
	if(!Device::Get().IsNetworkReachable) {
		_course = Course::Fighting;
		return;
	}
	if(_course == Course::Asked)
		_course = Course::Refused;
	// Whoever has read the refusal goes on as if he left.
	const auto goOn = [this, refused = _course](ModalPopup &) {
		if(_course == refused && !Dm().DisableAutoReconnect)
			StopDungeon();
	};
	FindMessage().If([&](ModalPopup &message) { message.OnClosed.Add({this, goOn}); });
}

void SpecialCombatViewManager::AskToLeave()
{
	if(!IsUndecided())
		return StopDungeon();
	// While a boss enters, the back key asks although the question is open.
	if(_leaveQuestion)
		return;
	// What was done to the world boss counts.
	const Key question =
	    FightKind() == DungeonType::WorldBoss ? Key("lang.worldboss.desc.exit.info") : Key("lang.instance.desc.dungeon.exit");
	const auto onAnswer = [this](MessagePopupResult answer) {
		if(answer == MessagePopupResult::Yes)
			StopDungeon();
	};
	_leaveQuestion = UIManager::Instance()->ShowMessageBoxWithLangKey("lang.common.exit", question, {this, onAnswer});
}

void SpecialCombatViewManager::StopDungeon()
{
	if(_course == Course::Refused) {
		_course = Course::Over;
		GetStageReward();
	}
	else if(_course == Course::Over)
		MoveToWorldmap();
	else if(TestFight::IsUnderWay())
		OnStopped();
	// Whoever gives up a fight that is already won would lose it, and on a silent line it may be.
	else if(IsUndecided() && IsSilent())
		GiveUp();
	else if(IsUndecided())
		RequestStop();
}

void SpecialCombatViewManager::OnStopped()
{
	// The fight may have been decided before the server heard of it.
	if(_course != Course::Fighting)
		return;
	IsRunning = false;
	CombatRecorder->FinishStage(TavroTime::UtcNowULong());
	MoveToWorldmap();
}

void SpecialCombatViewManager::MoveToWorldmap()
{
	if(std::exchange(_course, Course::Left) == Course::Left)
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
