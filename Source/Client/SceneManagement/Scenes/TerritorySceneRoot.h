#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Engine/UI/Input.h"

namespace Tavro {

class LobbyShopMenu;
class LobbySubMenu;
class ScreenTouchManager;
class TerritoryBuildingList;

/// The player's territory: a village around a fire, which he turns to its left or its right half. Each building leads to a
/// screen. Once a day it greets him first.
class TerritorySceneRoot : public AdditiveSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Lobby; }
	void InitScene() override;
	void EnterScene() override;
	void OnEnable() override;
	void OnDisable() override;
	void OnFixedStep() override;

	// The camera's yaw, in degrees.
	float FarLeftAngle() const { return _isWideScreen ? WideCamLeftAngle : CamLeftAngle; }
	float FarRightAngle() const { return _isWideScreen ? WideCamRightAngle : CamRightAngle; }
	float Angle() const { return _camRotation.y; }
	void MoveCameraToAngle(float angle);
	void OnTouch(int id, Vec2 position, TouchPhase phase);
	/// Lets the camera glide to that side.
	void SetExternalFocusLeft(bool left);
	/// The screen position of a point of the map.
	Vec2 ToScreen(Vec3 point) const;

	void OnButtonBlackSmith();
	void OnButtonRefinery();
	void OnButtonInn();
	void OnButtonTrainingCamp();
	void OnButtonSkillLab();
	void OnButtonShop();
	void OnButtonWarehouse();
	void OnButtonArcheologyLab();
	void OnHallOfBindingStone();
	void OnButtonEcoLab() {}

	Ref<Object> MapRoot, UIRoot;
	Ref<LobbySubMenu> SubMenu;
	Ref<LobbyShopMenu> ShopMenu;
	Ref<Object> CameraTransform;
	Ref<ScreenTouchManager> TouchManager;
	Ref<Object> Greeting;
	Ref<TerritoryBuildingList> Buildings;
	/// Degrees for a drag across half the screen.
	float CamMax = 19;
	/// Greets at every visit. Desktop only.
	bool GreetingTest = false;
	/// In seconds.
	float GreetingDuration = 2.5f, SnapDurationGreeting = .5f, SnapDurationDefault = .1f, ShowBuildingsAfter = 1.5f;
	static inline Ref<TerritorySceneRoot> Instance;

private:
	static constexpr float WideCamLeftAngle = -17.5f, WideCamRightAngle = 17.5f, CamLeftAngle = -19.306f, CamRightAngle = 19.306f;
	/// How far aside the camera stands when it rests, and how far a drag must turn it to change sides.
	static constexpr float CamLeftPos = 2.72f, SnapThreshold = 3;
	static constexpr int NoTouch = -1;

	void CheckGreetingShown();
	void ShowTerritory();
	Routine GreetingSequence();
	Routine CheckMissionProcess();
	void Release();
	static void OnCheckBlacklist(bool ok);

	float _snapDuration = .1f;
	int _touchId = NoTouch;
	/// Where the drag began, the yaw then, and how far it has turned.
	Vec2 _lastTouch;
	float _lastRotation = 0, _moveAngle = 0;
	float _halfWidth = 1;
	Vec3 _camPosition, _camRotation;
	bool _pauseSnap = false, _focusLeft = true, _isWideScreen = false, _greetingShown = false;
};

} // namespace Tavro
