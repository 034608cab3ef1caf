#include "CombatSceneRoot.h"

#include "Client/Game/Combat/AdventureCombatViewManager.h"
#include "Client/Game/Combat/CameraRotator.h"
#include "Client/Game/Combat/RiftCombatViewManager.h"
#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/Playback/TimeScaleManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Time/GameTime.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(CombatSceneRoot, PrimarySceneRoot, CombatViewManagerGo, CameraAndVolumeController)

void CombatSceneRoot::InitScene()
{
	Instance = this;
	StartDungeon();
}

// ---- The fight

void CombatSceneRoot::StartDungeon()
{
	if(IsRunning())
		return;
	WritePlatformLog(LogChannel::Warning, TavroString::Format("+++ CombatSceneRoot : {0}", float(GameTime::RealNow)));
	UpdateScreen();
	RunCombatController();
}

void CombatSceneRoot::UpdateScreen()
{
	const Painter &painter = Drawing::Get().Painter;
	const int width = int(painter.Width() * painter.Scale()), height = int(painter.Height() * painter.Scale());
	_screenInfo.Dirty = width != _screenInfo.ScreenWidth && height != _screenInfo.ScreenHeight;
	if(_screenInfo.Dirty)
		_screenInfo = {true, width, height, int(painter.Width()), int(painter.Height())};
}

void CombatSceneRoot::RunCombatController()
{
	if(!_combatViewManager)
		_combatViewManager = CreateCombatViewManager();
	if(!_combatViewManager)
		return;
	if(CameraAndVolumeController)
		_combatViewManager->SetCameraRotator(CameraAndVolumeController->Owner().Get<CameraRotator>());
	_combatViewManager->Run();
}

Object &CombatSceneRoot::ViewManagerObject()
{
	if(!CombatViewManagerGo)
		CombatViewManagerGo = Object::Make("CombatViewManager", &Owner());
	return *CombatViewManagerGo;
}

Ref<CombatViewManager> CombatSceneRoot::CreateCombatViewManager()
{
	Ref<Tavro::CombatViewManager> made;
	const DungeonType kind = DungeonManager::Instance().CurDungeonType();
	if(kind == DungeonType::Adventure)
		made = ViewManagerObject().Add<AdventureCombatViewManager>();
	else if(kind == DungeonType::Tutorial)
		made = ViewManagerObject().Add<TutorialCombatViewManager>();
	else if(kind == DungeonType::Instance || kind == DungeonType::Test)
		made = ViewManagerObject().Add<InstanceCombatViewManager>();
	else if(kind == DungeonType::Rift)
		made = ViewManagerObject().Add<RiftCombatViewManager>();
	if(made)
		made->Init();
	else
		TavroLog::LogError("Wrong DungeonType <{0}>", NamesOf<DungeonType>().NameOf(int(kind)));
	return made;
}

// ---- Coming and going

void CombatSceneRoot::EnterScene()
{
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.ShowGnbVfx(Tavro::SceneType::Combat); });
	_combatViewManager.If([](Tavro::CombatViewManager &manager) {
		manager.Enable();
		manager.CombatInteractionView.If([](CombatInteractionView &view) { view.InvalidateValue(); });
	});
	CameraAndVolumeController.If([](Tavro::CameraAndVolumeController &camera) { camera.Enable(); });
	SoundManager::Instance().SetMixerSnapshot("Combat");
	Device::Get().SetNeverSleeps(true);
	UserManager::Instance()->CheckCombatServerConnection();
}

void CombatSceneRoot::ExitScene()
{
	CameraAndVolumeController.If([](Tavro::CameraAndVolumeController &camera) { camera.Disable(); });
	_combatViewManager.If([](Tavro::CombatViewManager &manager) { manager.Disable(); });
	TimeScaleManager::Instance().Reset();
	SoundManager::Instance().SetMixerSnapshot("OutOfCombat");
	Device::Get().SetNeverSleeps(false);
}

void CombatSceneRoot::OnDestroy()
{
	TimeScaleManager::Instance().Reset();
	Device::Get().SetNeverSleeps(false);
}

void CombatSceneRoot::ApplicationResume()
{
	_combatViewManager.If([](Tavro::CombatViewManager &manager) { manager.ApplicationResume(); });
}

void CombatSceneRoot::ConnectToCombatServer()
{
	if(!DungeonManager::Instance().DisableAutoReconnect)
		_combatViewManager.If([](Tavro::CombatViewManager &manager) { manager.ConnectToCombatServer(); });
}

void CombatSceneRoot::ResetSceneRoot()
{
	_combatViewManager.If([](Tavro::CombatViewManager &manager) { manager.ResetCombatViewManager(); });
}

// ---- For others

void CombatSceneRoot::StopDungeon()
{
	_combatViewManager.If([](Tavro::CombatViewManager &manager) { manager.StopDungeon(); });
}
void CombatSceneRoot::MoveToWorldmap()
{
	_combatViewManager.If([](Tavro::CombatViewManager &manager) { manager.MoveToWorldmap(); });
}
void CombatSceneRoot::SetAllowedCameraAngles(const std::vector<Vec2> &allowedAngles, const std::vector<Vec2> &blockedAngles)
{
	_combatViewManager.If(
	    [&](Tavro::CombatViewManager &manager) { manager.SetAllowedCameraAngles(allowedAngles, blockedAngles); });
}
void CombatSceneRoot::SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions)
{
	_combatViewManager.If([&](Tavro::CombatViewManager &manager) { manager.SummonMinions(minionIds, isCharacterMinions); });
}

void CombatSceneRoot::GetRootCanvasSize(int &width, int &height) const
{
	width = _screenInfo.CanvasWidth;
	height = _screenInfo.CanvasHeight;
}

static Ref<AdventureCombatViewManager> Adventure(const CombatSceneRoot &root)
{
	return dynamic_cast<AdventureCombatViewManager *>(root.CombatViewManager().Get());
}

void CombatSceneRoot::AdventureChallengeStart()
{
	Adventure(*this).If([](AdventureCombatViewManager &manager) { manager.ChallengeStart(); });
}

void CombatSceneRoot::AdventureAutoHuntingStart(bool serialBoss)
{
	Adventure(*this).If([=](AdventureCombatViewManager &manager) { manager.AutoHuntingStart(serialBoss); });
}

bool CombatSceneRoot::CheckAndOpenIdleAdventureRewardPopup()
{
	const Ref<AdventureCombatViewManager> adventure = Adventure(*this);
	return adventure && adventure->CheckAndOpenIdleAdventureRewardPopup();
}

} // namespace Tavro
