#include "CombatViewManager.h"

#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CameraRotator.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/CombatBgSceneRoot.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/Alerts/CombatProgressInfoView.h"
#include "Client/UI/Combat/Alerts/EnrageAlertView.h"
#include "Client/UI/Combat/CombatBanner.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Client/UI/Combat/PartyView.h"
#include "Client/UI/Combat/Records/CombatLogViewerPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Text/TavroLangHelper.h"
#include "Engine/Time/TavroGameHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(CombatViewManager, Component, TestShowUiGo, TestShowDungeonBg, TestShowDungeonBgShadows, TestShowVolume, TestBloom)

static std::string NameOf(DungeonState state)
{
	return NamesOf<DungeonState>().NameOf(int(state));
}

// ---- Setting up

void CombatViewManager::Init()
{
	Instance = this;
	IsRunning = false;
	if(const Ref<StageCamera> camera = StageCamera::Main())
		CameraRay = camera->Owner().Get<Tavro::CameraRay>();
	const Ref<Canvas> ownCanvas = Owner().Below<Canvas>();
	InitUiView(ownCanvas ? Ref<Object>(ownCanvas->Owner())
	                     : ResourceManager::Instance()->Instantiate(UiViewKey(), false, Owner()));
	const Ref<Tavro::CombatModelView> ownModels = Owner().Below<Tavro::CombatModelView>();
	InitModelView(ownModels ? Ref<Object>(ownModels->Owner())
	                        : ResourceManager::Instance()->Instantiate(ModelViewKey(), false, Owner()));
	TavroSceneManager::Instance().ShowAddressableProgressViewer(10, false);
}

bool CombatViewManager::InitUiView(Ref<Object> uiCanvasGo)
{
	if(!uiCanvasGo) {
		TavroLog::LogError("InitUiView() is failed. : ");
		return false;
	}
	RootCanvas = uiCanvasGo->Below<Canvas>();
	EnrageAlertView = uiCanvasGo->Below<Tavro::EnrageAlertView>(true);
	CombatBanner = uiCanvasGo->Below<Tavro::CombatBanner>(true);
	CombatInteractionView = uiCanvasGo->Below<Tavro::CombatInteractionView>(true);
	CombatHpView = uiCanvasGo->Below<Tavro::CombatHpView>(true);
	CombatProgressInfoView = uiCanvasGo->Below<Tavro::CombatProgressInfoView>(true);
	PartyView = uiCanvasGo->Below<Tavro::PartyView>(true);
	CombatHpView.If([](Tavro::CombatHpView &bars) {
		bars.ReleaseCharacters();
		bars.ReleaseMonsters();
	});
	CombatProgressInfoView.If([](Tavro::CombatProgressInfoView &view) { view.Init(); });
	CombatBanner.If([](Tavro::CombatBanner &banner) { banner.HideBanner(BannerAnimationType::None, 0); });
	ShowEnrageAlertView(false);
	UpdatePartyView({});
	_isUiViewReady = true;
	if(const Ref<UserManager> user = UserManager::Instance()) {
		_onMembers = user->OnMemberInfoUpdated.Add(
		    {this, [this](const MemberInfoList &, const MemberInfoList &newOnes) { UpdatePartyView(newOnes); }});
		_onUnit = user->OnPartyUnitUpdate.Add(
		    {this, [this](const std::string &joined, const std::string &left) { OnPartyUnitUpdate(joined, left); }});
	}
	return true;
}

void CombatViewManager::InitModelView(Ref<Object> modelViewGo)
{
	if(!modelViewGo)
		return;
	CombatModelView = modelViewGo->Below<Tavro::CombatModelView>();
	CombatModelView.If([this](Tavro::CombatModelView &view) {
		view.Init();
		CameraRay.If([&](Tavro::CameraRay &camera) { camera.SetUnitTransformCache(view); });
	});
	_isModelViewReady = true;
	LoadDungeonBgScene(true);
}

void CombatViewManager::OnDestroy()
{
	if(Instance.Get() == this)
		Instance = nullptr;
	CombatRecorder->Clear();
	if(UserManager::IsLoaded()) {
		UserManager::Instance()->OnMemberInfoUpdated.Remove(_onMembers);
		UserManager::Instance()->OnPartyUnitUpdate.Remove(_onUnit);
	}
}

void CombatViewManager::UpdatePartyView(const MemberInfoList &)
{
	PartyView.If([](Tavro::PartyView &view) { view.Invalidate(); });
}

// ---- The battlefield

SceneType CombatViewManager::GetBgSceneType(const GameData::ArtAreaInfoSpec *areaInfoSpec) const
{
	return areaInfoSpec ? TavroSceneManager::GetBgSceneType(areaInfoSpec->AreaType()) : SceneType::CombatBgPlain;
}

void CombatViewManager::LoadDungeonBgScene(bool showLoading)
{
	const GameData::ArtAreaInfoSpec *area = GetAreaInfo();
	SceneType wanted = GetBgSceneType(area);
	if(wanted == SceneType::None || wanted == BgSceneType)
		return;
	BgSceneType = wanted;
	PlayStageBgm(area);
	// Areas without a scene of their own use the plain's.
	if(TavroSceneManager::GetSceneBuildIndex(wanted) < 0)
		wanted = SceneType::CombatBgPlain;
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	if(_combatBgSceneRoot) {
		if(_combatBgSceneRoot->SceneType() == wanted)
			return _combatBgSceneRoot->ApplySceneGraphicSetting();
		_dungeonBg = nullptr;
		scenes.UnLoadScene(_combatBgSceneRoot->SceneType());
		_combatBgSceneRoot = nullptr;
	}
	scenes.LoadScene(SceneType::PopupEnvironment, Scene::Additive);
	// In town nobody waits for the party's new chapter, and the loading screen would take the button that is being held.
	const bool isWatched = CombatSceneRoot::Instance && CombatSceneRoot::Instance->SceneType() == scenes.CurrentSceneType;
	scenes.LoadScene(wanted, Scene::Additive, showLoading && isWatched);
}

void CombatViewManager::OnLoadDungeonBgScene(Ref<CombatBgSceneRoot> dungeonBgSceneRoot)
{
	if(!dungeonBgSceneRoot)
		return;
	_combatBgSceneRoot = dungeonBgSceneRoot;
	_dungeonBg = dungeonBgSceneRoot->Bg();
}

// ---- Playback

void CombatViewManager::Run()
{
	if(std::exchange(IsRunning, true))
		return;
	if(!_executeCoroutine)
		_executeCoroutine = StartRoutine(Execute());
}

bool CombatViewManager::IsLoadingComplete() const
{
	return CombatModelView && !AddressableManager::Instance().IsLoadingAsset();
}

Routine CombatViewManager::Execute()
{
	// Guides need the scene around it, which is entered after this has begun.
	do
		co_await NextFrame();
	while(!IsAllViewsReady());
	PreExecute();
	CheckStartingInCombat();
	CombatLogPlayer::Instance().HoldPerform = false;
	GuideManager::Instance().DispatchGuideEvent(GuideEventType::CombatViewReady,
	                                            {NamesOf<Tavro::CombatViewType>().NameOf(int(CombatViewType()))});
	while(IsRunning) {
		uint64_t wait = 0;
		// A step that throws is logged, and the next one follows.
		if(IsLoadingComplete() && !Dm().IsPaused())
			World::Guard(*this, "a step of the fight", [&] { wait = ExecuteDungeonLogNode() / 2; });
		if(Dm().State() == DungeonState::Exploration && !CombatLogPlayer::Instance().IsCharacterMoving)
			co_await NextFrame();
		else
			co_await TavroGameHelper::WaitForMilliseconds(wait);
	}
}

uint64_t CombatViewManager::ExecuteDungeonLogNode()
{
	const Step step = UpdateDungeonState();
	if(!step)
		return 0;
	const DungeonState previous = PreviousDungeonState();
	if(step->DungeonState != previous)
		OnDungeonStateChanged(step->DungeonState, previous);
	// The snapshot may know the end before the step does.
	if(const auto &snapshot = step->SharedInstance;
	   snapshot && snapshot->State != step->DungeonState && CombatResult == DungeonState::None &&
	   (snapshot->State == DungeonState::Win || snapshot->State == DungeonState::Lose)) {
		CombatResult = snapshot->State;
		if(CombatResult == DungeonState::Win && CombatModelView)
			CombatModelView->CharactersVictory();
	}
	_prevResult = step;
	const uint64_t length = ApplyDungeonStateResult(step);
	CheckDmConnection(false);
	return length;
}

uint64_t CombatViewManager::ApplyDungeonStateResult(const Step &result)
{
	if(!result)
		return 0;
	CombatRecorder->Update(result);
	const uint64_t time = result->CombatLogNode ? result->CombatLogNode->CurTick : 0;
	if(result->DungeonState == DungeonState::FinishStage)
		CombatRecorder->FinishStage(time);
	else if(result->DungeonState == DungeonState::EnterCombat)
		CombatRecorder->EnterCombat(time);
	else if(result->DungeonState == DungeonState::Exploration)
		InvalidatePointLights();
	if(result->DungeonState != DungeonState::InBossScene)
		CheckHideBossAppearance();
	return CombatLogPlayer::Instance().PerformDungeonLogNode(result, true);
}

void CombatViewManager::CheckDmConnection(bool force)
{
	const uint64_t now = TavroTime::UtcNowULong();
	if(!force && now - _dmConnectionTimestamp <= 10'000)
		return;
	_dmConnectionTimestamp = now;
	Dm().CheckConnection();
}

bool CombatViewManager::IsValidDungeonLogNode(const Step &currentLog, const Step &lastLog) const
{
	return currentLog && lastLog &&
	       (currentLog == lastLog || (currentLog->DungeonId() && currentLog->DungeonId() == lastLog->DungeonId()));
}

void CombatViewManager::PreExecute()
{
	const DungeonType kind = FightKind();
	const auto isCurrent = [&] { return IsValidDungeonLogNode(Dm().FirstLog(kind), Dm().LastLog(kind)); };
	if(!Dm().LastLog(kind) || isCurrent())
		return;
	while(Dm().UpdateState(kind) && !isCurrent() && Dm().LogCount(kind) > 0)
		;
	InitCharacters();
	InitMonsters();
}

void CombatViewManager::OnResumeWithConnection()
{
	CombatLogPlayer::Instance().HoldPerform = false;
	if(TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat)
		Enable();
}

// ---- What the states of the fight mean

void CombatViewManager::OnDungeonStateChanged(DungeonState current, DungeonState previous)
{
	_dungeonBg.If([=](DungeonBackground &ground) { ground.OnDungeonStateChanged(current, previous); });
	bool &isHeld = CombatLogPlayer::Instance().HoldPerform;
	switch(current) {
	case DungeonState::Exploration:
		return Exploration();
	case DungeonState::EnterStage:
		return EnterStage();
	case DungeonState::InBossScene:
		isHeld = false;
		return CombatModelView.If([](Tavro::CombatModelView &view) { view.CheckShowBossAppearance(); });
	case DungeonState::EnterCombat:
	case DungeonState::InCombat:
		isHeld = false;
		return EnterCombat();
	case DungeonState::FinishStage:
		ShowEnrageAlertView(false);
		isHeld = true;
		return;
	case DungeonState::Win:
		return Win();
	case DungeonState::Lose:
		return Lose();
	case DungeonState::RewardCompleted:
		return RewardComplete();
	case DungeonState::Destroy:
		IsRunning = false;
		return;
	default:
		return;
	}
}

void CombatViewManager::InitStage()
{
	if(!Dm().SharedStage())
		return TavroLog::LogError("SharedStage is null. <{0}>", NamesOf<DungeonType>().NameOf(int(Dm().CurDungeonType())));
	// The last stage's monsters may still be falling.
	if(_stageCompleteLocked && CombatModelView)
		CombatModelView->ReadyToEnterStage();
	CombatResult = DungeonState::None;
	StateLog += "  ** InitStage - [" + CurrentStageName() + "]";
	InitMonsters();
	// A changed party is rebuilt at the start of a stage.
	const auto *heroes = Dm().SharedCharList();
	if(heroes &&
	   std::ranges::any_of(*heroes, [](const SharedCharacter &hero) { return !UnitReference::GetUnitModelView(hero.objectId); }))
		InitCharacters();
	UpdateCombatStatus();
}

void CombatViewManager::EnterStage()
{
	InitStage();
	const std::string stageName = CurrentStageName();
	CombatProgressInfoView.If([&](Tavro::CombatProgressInfoView &view) { view.SetStageNameText(stageName); });
	CombatRecorder->EnterStage(CurrentStageUid());
	CombatModelView.If([](Tavro::CombatModelView &view) { view.CharactersStopForward(); });
	_cameraRotator.If([](CameraRotator &rotator) { rotator.EnableRotation = false; });
	_dungeonBg.If([](DungeonBackground &ground) { ground.Stop(); });
	GuideManager::Instance().DispatchGuideEvent(GuideEventType::EnterStage, {GameDataManager::GetStringByUid(CurrentStageUid())});
}

void CombatViewManager::EnterCombat()
{
	LookAtBattlefield();
	InvalidatePointLights();
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.Invalidate(); });
	CombatResult = DungeonState::None;
}

void CombatViewManager::LookAtBattlefield()
{
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetCustomCameraFocusType(CameraFocusType::Battlefield); });
}

void CombatViewManager::InvalidatePointLights()
{
	if(_combatBgSceneRoot && CameraRay)
		_combatBgSceneRoot->InvalidatePointLights(CameraRay->FocusPosition());
}

void CombatViewManager::Exploration()
{
	ShowEnrageAlertView(false);
	LookAtBattlefield();
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.Invalidate(); });
	CombatModelView.If([](Tavro::CombatModelView &view) { view.InvalidateCharacterState(); });
	LoadDungeonBgScene(true);
	StartRoutine(Explore(InitCharacters()));
}

Routine CombatViewManager::Explore(bool hasCharacters)
{
	while(!hasCharacters) {
		co_await NextFrame();
		hasCharacters = InitCharacters();
	}
	while(!IsDungeonBgReady())
		co_await NextFrame();
	if(Dm().State() != DungeonState::Exploration)
		co_return;
	_cameraRotator.If([this](CameraRotator &rotator) { rotator.EnableRotation = UseCameraRotation(); });
	_dungeonBg->Move(.1f);
	if(!CombatModelView)
		co_return;
	CombatModelView->CharactersRunForward();
	while(Dm().State() == DungeonState::Exploration) {
		if(CombatModelView->AllCharactersRunningInPlace()) {
			PreExecute();
			co_return;
		}
		co_await NextFrame();
	}
}

bool CombatViewManager::InitCharacters()
{
	const auto *characters = Dm().SharedCharList();
	if(!characters || characters->empty()) {
		TavroLog::LogError("Dm.SharedCharList is null.");
		return false;
	}
	CombatModelView.If([=](Tavro::CombatModelView &view) { view.SetCharacterList(characters); });
	CombatHpView.If([=](Tavro::CombatHpView &bars) { bars.InitCharacterList(characters); });
	TavroSceneManager::Instance().EndLoadingScreen();
	return true;
}

void CombatViewManager::InitMonsters()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.SetMonsterList(Dm().SharedMonsterList(), false); });
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.InitMonsterList(Dm().SharedMonsterList()); });
}

void CombatViewManager::StageCompleted()
{
	if(!CombatModelView)
		return;
	_stageCompleteLocked = true;
	// Dead units scroll away with the ground.
	if(_dungeonBg)
		CombatModelView->TransitMonstersToBg(_dungeonBg->GetActiveDungeonBg());
	CombatModelView->CheckUnitAlive();
	const bool hasWon = CombatResult == DungeonState::Win;
	if(hasWon)
		CombatModelView->ProgressToExploration();
	else
		CombatModelView->DisappearMonsters();
	StartRoutine(CrtStageCompleted(hasWon));
}

Routine CombatViewManager::CrtStageCompleted(bool hasWon)
{
	while(CombatModelView &&
	      !(hasWon ? CombatModelView->IsExplorationProgressible() : CombatModelView->IsDisappearingMonstersComplete()))
		co_await NextFrame();
	// A new stage may have begun meanwhile; its monsters stay where they are.
	if(CombatModelView && Dm().State() != DungeonState::EnterStage && Dm().State() != DungeonState::InCombat)
		CombatModelView->ShiftMonsters();
	_stageCompleteLocked = false;
}

void CombatViewManager::Win()
{
	CombatResult = DungeonState::Win;
	StateLog += " / Win - <" + NameOf(CombatResult) + ">";
	CombatModelView.If([](Tavro::CombatModelView &view) { view.CharactersVictory(); });
}

void CombatViewManager::Lose()
{
	CombatResult = DungeonState::Lose;
	StateLog += " / Lose - <" + NameOf(CombatResult) + ">";
	ShowExitButton();
}

void CombatViewManager::RewardComplete()
{
	if(CombatResult == DungeonState::None) {
		CombatResult = DungeonState::RewardCompleted;
		TavroLog::LogError(StateLog + " / [RewardComplete - none combatResult]");
	}
	StateLog.clear();
	GetStageReward();
	ShowEnrageAlertView(false);
}

// ---- For the scene

void CombatViewManager::ShowUi()
{
	if(!_bossAppearance)
		RootCanvas.If([](Canvas &canvas) { canvas.SetEnabled(true); });
}

void CombatViewManager::HideUi()
{
	RootCanvas.If([](Canvas &canvas) { canvas.SetEnabled(false); });
}

void CombatViewManager::Enable()
{
	ShowUi();
	// The scene may be entered before the first snapshot; the walk to the first monsters then brings the heroes.
	if(const auto *heroes = Dm().SharedCharList(); heroes && !heroes->empty())
		InitCharacters();
	InitMonsters();
	CombatHpView.If([](Tavro::CombatHpView &bars) {
		bars.Refresh();
		bars.EnableTalk(true);
	});
	_combatBgSceneRoot.If([](CombatBgSceneRoot &root) { root.ActiveScene(true); });
}

void CombatViewManager::Disable()
{
	HideUi();
	CombatHpView.If([](Tavro::CombatHpView &bars) {
		bars.Refresh();
		bars.EnableTalk(false);
	});
	_combatBgSceneRoot.If([](CombatBgSceneRoot &root) { root.ActiveScene(false); });
}

void CombatViewManager::ApplicationResume()
{
	if(IsDmConnected())
		OnResumeWithConnection();
}

void CombatViewManager::ResetCombatViewManager()
{
	IsRunning = false;
	CombatLogPlayer::Instance().HoldPerform = true;
	ReleaseMonsters();
	ReleaseCharacters();
}

void CombatViewManager::ReleaseCharacters()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.ReleaseCharacters(); });
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.ReleaseCharacters(); });
}

void CombatViewManager::ReleaseMonsters()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.ReleaseMonsters(); });
	CombatHpView.If([](Tavro::CombatHpView &bars) { bars.ReleaseMonsters(); });
}

void CombatViewManager::SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions)
{
	// Some may be here already, if the game was in the background.
	std::vector<ObjectId> absent = minionIds;
	std::erase_if(absent, [](const ObjectId &minion) { return bool(UnitReference::GetUnitModelView(minion)); });
	CombatModelView.If([&](Tavro::CombatModelView &view) { view.SummonMinions(absent, isCharacterMinions); });
	CombatHpView.If([&](Tavro::CombatHpView &bars) { bars.SummonMinions(absent, isCharacterMinions); });
}

void CombatViewManager::ShowHpCanvas(bool show)
{
	CombatHpView.If([=](Tavro::CombatHpView &bars) { bars.ShowCanvas(show); });
}

void CombatViewManager::ShowEnrageAlertView(bool visible)
{
	EnrageAlertView.If([=](Tavro::EnrageAlertView &view) { view.TavroView::Show(visible); });
}

void CombatViewManager::ShowExitButton()
{
	CombatInteractionView.If([](Tavro::CombatInteractionView &view) { view.ShowExitButton(true); });
}

void CombatViewManager::UpdateCombatStatus()
{
	CombatHpView.If([](Tavro::CombatHpView &bars) {
		bars.InvalidateNow();
		bars.Refresh();
	});
}

void CombatViewManager::PlaySctGoldAndExp(int goldDelta, int expDelta, int levelDelta)
{
	if(const auto *characters = Dm().SharedCharList())
		for(const SharedCharacter &character : *characters)
			if(character.dbId == UserManager::Instance()->CharacterId)
				return UnitReference::GetUnitHpView(character.objectId).If([=](UnitHpView &bar) {
					bar.PlaySctGoldAndExp(goldDelta, expDelta, levelDelta);
				});
}

void CombatViewManager::CheckHideBossAppearance()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.CheckHideBossAppearance(); });
}

void CombatViewManager::SetBossAppearance(bool set)
{
	_bossAppearance = set;
	if(TavroSceneManager::Instance().IsAnyCombatScene()) {
		if(set)
			HideUi();
		else
			ShowUi();
		CameraRay.If([=](Tavro::CameraRay &camera) { camera.EnableCamera(!set); });
	}
	_combatBgSceneRoot.If([=](CombatBgSceneRoot &root) { root.SetBossAppearance(set); });
}

void CombatViewManager::SetCameraRotator(Ref<CameraRotator> cameraRotator)
{
	_cameraRotator = cameraRotator;
	_cameraRotator.If([](CameraRotator &rotator) { rotator.EnableRotation = false; });
}

void CombatViewManager::SetAllowedCameraAngles(const std::vector<Vec2> &allowedAngles, const std::vector<Vec2> &blockedAngles)
{
	_cameraRotator.If([&](CameraRotator &rotator) { rotator.SetAllowedCameraAngles(allowedAngles, blockedAngles); });
}

// ---- What others ask

uint64_t CombatViewManager::CurrentStageUid()
{
	if(const auto stage = Dm().SharedStage(); stage && stage->uid)
		_stageUid = stage->uid;
	return _stageUid;
}

uint64_t CombatViewManager::DungeonUid()
{
	if(const auto dungeon = Dm().Dungeon(); dungeon && dungeon->uid)
		_dungeonUid = dungeon->uid;
	return _dungeonUid;
}

std::string CombatViewManager::CurrentStageName()
{
	return TavroLangHelper::GetStageName(CurrentStageUid());
}

uint64_t CombatViewManager::GetBossUid(uint64_t stageUid)
{
	const auto first = [](const auto *stage) { return stage && !stage->BossUids().empty() ? stage->BossUids()[0] : 0; };
	const auto *adventure = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(stageUid);
	return adventure ? first(adventure) : first(GameDataManager::GetData<GameData::InstanceStageInfoSpec>(stageUid));
}

void CombatViewManager::OpenCombatLogViewerPopup()
{
	UIManager::Instance()->OpenPopup<CombatLogViewerPopup>().If(
	    [this](CombatLogViewerPopup &popup) { popup.Init(CombatRecorder); });
}

void CombatViewManager::OpenCombatRecordPopup()
{
	TavroLog::LogError("Can't open CombatRecordPopup : " + ClassName(typeid(*this)));
}

// ---- Switches for developers

void CombatViewManager::TestShowUiGo(bool visible)
{
	SetActive(RootCanvas, visible);
}

void CombatViewManager::TestShowDungeonBg(bool visible)
{
	_dungeonBg.If([=](DungeonBackground &ground) { ground.Show(visible); });
}

void CombatViewManager::TestShowDungeonBgShadows(bool visible)
{
	_dungeonBg.If([=](DungeonBackground &ground) { ground.ShowShadows(visible); });
}

void CombatViewManager::TestShowVolume(bool visible)
{
	for(const Ref<Volume> &volume : World::FindAll<Volume>(true))
		volume->SetEnabled(visible);
}

void CombatViewManager::TestBloom(int bloomQuality)
{
	if(bloomQuality < 0 || bloomQuality > 3)
		return;
	for(const Ref<Volume> &volume : World::FindAll<Volume>(true)) {
		volume->BloomOn = bloomQuality % 2 == 1;
		if(bloomQuality > 0)
			volume->BloomSkipIterations = bloomQuality == 1 ? 16 : bloomQuality == 2 ? 4 : 0;
	}
}

} // namespace Tavro
