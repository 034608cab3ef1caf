#include "TerritorySceneRoot.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Archeology/ArcheologyLabPopup.h"
#include "Client/UI/Binding/HallOfBindingPopup.h"
#include "Client/UI/Draws/BlackSmithPopup.h"
#include "Client/UI/Draws/LaboratoryPopup.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Input/ScreenTouchManager.h"
#include "Client/UI/Missions/MissionPopup.h"
#include "Client/UI/Packages/LobbyShopMenu.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Rankings/LeagueRankingPopup.h"
#include "Client/UI/Rankings/LeagueRewardReceivePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Shop/ShopPopup.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/Territory/LobbySubMenu.h"
#include "Client/UI/Territory/TerritoryButton.h"
#include "Client/UI/Warehouse/WarehousePopup.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"
#include "Engine/Device/Device.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(TerritorySceneRoot, AdditiveSceneRoot, MapRoot, UIRoot, SubMenu, ShopMenu, CameraTransform, TouchManager, Greeting,
         Buildings, CamMax, GreetingTest, GreetingDuration, SnapDurationGreeting, SnapDurationDefault, ShowBuildingsAfter,
         SetExternalFocusLeft, OnButtonBlackSmith, OnButtonRefinery, OnButtonInn, OnButtonTrainingCamp, OnButtonSkillLab,
         OnButtonShop, OnButtonWarehouse, OnButtonArcheologyLab, OnHallOfBindingStone, OnButtonEcoLab)

// ---- Coming and going

void TerritorySceneRoot::InitScene()
{
	AdditiveSceneRoot::InitScene();
	Instance = this;
	Fill(SubMenu);
}

void TerritorySceneRoot::EnterScene()
{
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.ShowGnbVfx(Tavro::SceneType::Lobby); });
	AdditiveSceneRoot::EnterScene();
	TavroSceneManager::Instance().SetActiveScene(Tavro::SceneType::Lobby);
	SoundManager::Instance().PlayVoice(21, 23, true);
}

void TerritorySceneRoot::OnEnable()
{
	_isWideScreen = Layout::Screen.w / Layout::Screen.h > .5625f;
	_halfWidth = Layout::Screen.w / 2;
	SetActive(MapRoot, true);
	SetActive(UIRoot, true);
	SetActive(Greeting, false);
	TouchManager.If([this](ScreenTouchManager &touches) {
		touches.OnTouchEvent.Add(
		    {WhileEnabled(), [this](int id, Vec2 position, TouchPhase phase) { OnTouch(id, position, phase); }});
	});
	if(CameraTransform) {
		_camRotation = CameraTransform->LocalEuler();
		_camPosition = CameraTransform->LocalPosition();
	}
	_pauseSnap = false;
	_focusLeft = true;
	_moveAngle = 0;
	_touchId = NoTouch;
	CheckGreetingShown();
	if(GreetingTest && !Device::Get().IsPhone())
		_greetingShown = false;
	ShowTerritory();
	if(Device::Get().IsPhone())
		QornSDKManager::CheckBlacklist([](bool ok) { OnCheckBlacklist(ok); });
	// On the road and in town, the player may have earned new offers.
	Fill(ShopMenu);
	UserManager::Instance()->OnAchievementUpdated.Add({WhileEnabled(), [this] { Fill(ShopMenu); }});
}

void TerritorySceneRoot::OnDisable()
{
	SetActive(MapRoot, false);
	SetActive(UIRoot, false);
}

void TerritorySceneRoot::OnCheckBlacklist(bool ok)
{
	if(!ok)
		Device::Get().Quit();
}

void TerritorySceneRoot::CheckGreetingShown()
{
	CharacterSetting *setting = SettingManager::Instance().CharacterData();
	const std::string today = TavroTime::Now().ToString("yyyy:M:d");
	_greetingShown = !setting || setting->GetValue("TerritoryGreeting") == today;
	if(_greetingShown)
		return;
	setting->SetValue("TerritoryGreeting", today);
	setting->Flush();
}

void TerritorySceneRoot::ShowTerritory()
{
	Buildings.If([this](TerritoryBuildingList &signs) {
		if(_greetingShown)
			signs.Show();
		else
			signs.Hide();
	});
	_snapDuration = _greetingShown ? SnapDurationDefault : SnapDurationGreeting;
	MoveCameraToAngle(_greetingShown ? FarLeftAngle() : 0);
	StartRoutine(_greetingShown ? CheckMissionProcess() : GreetingSequence());
}

Routine TerritorySceneRoot::GreetingSequence()
{
	SetActive(Greeting, true);
	co_await Seconds(GreetingDuration);
	_greetingShown = true;
	co_await Seconds(SnapDurationGreeting + ShowBuildingsAfter);
	Buildings.If([](TerritoryBuildingList &signs) { signs.Show(); });
	co_await CheckMissionProcess();
}

Routine TerritorySceneRoot::CheckMissionProcess()
{
	UIManager &ui = *UIManager::Instance();
	co_await ui.WaitForGuidePopupClose(Tavro::SceneType::Lobby);
	if(UserManager::Instance()->GetGameLockInfo("game_lock.test.29") && ui.CheckAndOpenMissionAlert())
		co_await ui.WaitForPopupClose<MissionExpireAlertPopup>(Tavro::SceneType::Lobby);
	while(GuideManager::Instance().IsPlayingGuide())
		co_await NextFixedStep();
	UserManager::Instance()->ShowLatestConditionalPopup("");
}

// ---- The camera

void TerritorySceneRoot::MoveCameraToAngle(float angle)
{
	_camRotation.y = angle;
	_camPosition.x = angle * CamLeftPos / FarLeftAngle();
	CameraTransform.If([this](Object &camera) {
		camera.SetLocalEuler(_camRotation);
		camera.SetLocalPosition(_camPosition);
	});
}

Vec2 TerritorySceneRoot::ToScreen(Vec3 point) const
{
	const Ref<StageCamera> camera = CameraTransform ? CameraTransform->Get<StageCamera>() : nullptr;
	return camera ? camera->View(Layout::Screen).ToScreen(point).Flat() : Vec2();
}

void TerritorySceneRoot::OnTouch(int id, Vec2 position, TouchPhase phase)
{
	if(!_greetingShown)
		return;
	if(phase == TouchPhase::Began) {
		_pauseSnap = true;
		_touchId = id;
		_lastTouch = position;
		_lastRotation = Angle();
	}
	else if(phase == TouchPhase::Moved && id == _touchId) {
		_moveAngle = CamMax * (_lastTouch.x - position.x) / _halfWidth;
		MoveCameraToAngle(std::clamp(_lastRotation + _moveAngle, FarLeftAngle(), FarRightAngle()));
	}
	else if(phase == TouchPhase::Ended || phase == TouchPhase::Canceled)
		Release();
}

void TerritorySceneRoot::Release()
{
	_pauseSnap = false;
	_touchId = NoTouch;
	if(std::abs(_moveAngle) > SnapThreshold)
		_focusLeft = _moveAngle < 0;
}

void TerritorySceneRoot::SetExternalFocusLeft(bool left)
{
	_focusLeft = left;
	_pauseSnap = false;
	_moveAngle = 0;
}

void TerritorySceneRoot::OnFixedStep()
{
	// No event arrives for a touch that ends over the UI.
	if(_touchId != NoTouch && Input::Get().Touches().empty())
		Release();
	if(_pauseSnap || !_greetingShown)
		return;
	const float target = _focusLeft ? FarLeftAngle() : FarRightAngle(), way = target - Angle();
	_pauseSnap = std::abs(way) <= .1f;
	MoveCameraToAngle(_pauseSnap ? target
	                             : Angle() + way * GameTime::FixedStep / std::max(_snapDuration, float(GameTime::FixedStep)));
}

// ---- The buildings

/// The inventory is too full for another draw: offers to open the screen where room can be made.
static void AskToMakeRoom(Key message, Callback<> go)
{
	const auto onAnswer = [go](MessagePopupResult answer) {
		if(answer == MessagePopupResult::Yes)
			go();
	};
	const Ref<MessagePopup> box = UIManager::Instance()->ShowMessageBoxWithLangKey("lang.skill.equip.max", message);
	if(!box)
		return;
	box->SetMessagePopupCallback({box.Get(), onAnswer});
	box->SetDualButtonLabelKey(0, "lang.common.cancel");
	box->SetDualButtonLabelKey(1, "lang.common.movement");
}

void TerritorySceneRoot::OnButtonBlackSmith()
{
	if(!UserManager::Instance()->MaxEquipReached()) {
		PopUp<BlackSmithPopup, UILayer::LowerLayer>();
		return;
	}
	AskToMakeRoom("lang.equip.blacksmith.desc.max", [] {
		if(!UserManager::Instance()->GetGameLockInfo("game_lock.test.15"))
			return Toast("lang.mission.desc.content.notyet");
		PopUp<RefineryPopup, UILayer::LowerLayer>(RefineryType::Decompose);
	});
}

void TerritorySceneRoot::OnButtonRefinery()
{
	PopUp<RefineryPopup, UILayer::LowerLayer>(RefineryType::Enhance);
}

void TerritorySceneRoot::OnButtonInn()
{
	if(UserManager::Instance()->HasLeagueReward())
		PopUp<LeagueRewardReceivePopup>();
	else
		PopUp<LeagueRankingPopup>();
}

void TerritorySceneRoot::OnButtonTrainingCamp()
{
	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	if(!own || int64_t(own->SkillCount()) < TavroConfig::MaxSkillCount()) {
		PopUp<LaboratoryPopup, UILayer::LowerLayer>();
		return;
	}
	AskToMakeRoom("lang.skill.ancienttower.desc.max",
	              [] { ShortCutManager::Instance()->MoveTo("trainingcamp.trainingcamp_compose"); });
}

void TerritorySceneRoot::OnButtonSkillLab()
{
	PopUp<TrainingCampPopup, UILayer::LowerLayer>();
}

void TerritorySceneRoot::OnButtonShop()
{
	UIManager::Instance()->OpenPopup<ShopPopup>(UILayer::LowerLayer);
}

void TerritorySceneRoot::OnButtonWarehouse()
{
	PopUp<WarehousePopup>();
}

void TerritorySceneRoot::OnButtonArcheologyLab()
{
	PopUp<ArcheologyLabPopup>();
}

void TerritorySceneRoot::OnHallOfBindingStone()
{
	PopUp<HallOfBindingPopup, UILayer::LowerLayer>();
}

} // namespace Tavro
