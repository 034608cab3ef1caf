#pragma once

#include "Client/Game/Combat/CameraAndVolumeController.h"
#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/SceneManagement/SceneRoot.h"

namespace Tavro {

/// The size of the screen when it was last looked at.
struct ScreenInfo {
	/// It has changed since the time before.
	bool Dirty = false;
	int ScreenWidth = 0, ScreenHeight = 0, CanvasWidth = 0, CanvasHeight = 0;
};

/// The scene of the fight. It stays loaded below all screens of the lobby, and the fight in it goes on: coming and going
/// only shows and hides it. Other screens talk to the fight through it.
class CombatSceneRoot : public PrimarySceneRoot {
public:
	void Describe(Description &d) override;

	/// Of the scene that was set up last; none once that is gone.
	static inline Ref<CombatSceneRoot> Instance;

	Ref<Object> CombatViewManagerGo;
	Ref<Tavro::CameraAndVolumeController> CameraAndVolumeController;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::Combat; }
	void InitScene() override;
	void EnterScene() override;
	/// Ends what only a fight may have: the chosen speed, and a device that never sleeps.
	void ExitScene() override;
	/// A scene that takes this one's place doesn't leave it first.
	void OnDestroy() override;
	void ApplicationResume() override;
	void ConnectToCombatServer() override;
	void ResetSceneRoot() override;

	const Tavro::ScreenInfo &ScreenInfo() const { return _screenInfo; }
	/// None for a kind of fight that this scene doesn't show.
	Ref<Tavro::CombatViewManager> CombatViewManager() const { return _combatViewManager; }
	bool IsRunning() const { return _combatViewManager && _combatViewManager->IsRunning; }
	Ref<StageCamera> MainCamera() const { return CameraAndVolumeController ? CameraAndVolumeController->MainCamera : nullptr; }

	void StartDungeon();
	void StopDungeon();
	void MoveToWorldmap();
	void SetAllowedCameraAngles(const std::vector<Vec2> &allowedAngles, const std::vector<Vec2> &blockedAngles);
	void SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions);
	void GetRootCanvasSize(int &width, int &height) const;

	// Only of the adventure.
	void AdventureChallengeStart();
	void AdventureAutoHuntingStart(bool serialBoss);
	/// False when nothing was earned meanwhile.
	bool CheckAndOpenIdleAdventureRewardPopup();

protected:
	/// On its object.
	virtual Ref<Tavro::CombatViewManager> CreateCombatViewManager();
	Object &ViewManagerObject();

private:
	void UpdateScreen();
	void RunCombatController();

	Ref<Tavro::CombatViewManager> _combatViewManager;
	Tavro::ScreenInfo _screenInfo;
};

} // namespace Tavro
