#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

class BossAppearPopup;
class SceneGraphicSettings;

/// A boss's entrance: a dedicated camera, and a screen that shows only the boss's name.
class BossAppearanceCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	Ref<StageCamera> AppearanceCamera;
	/// Applied while the shot runs.
	Ref<Tavro::SceneGraphicSettings> SceneGraphicSettings;

	void Activate();
	void Deactivate();
	static bool IsAnyCombatScene();

private:
	void ApplySceneGraphicSetting();
	void ShowPopup();
	/// Fills the popup after a delay, so that the boss appears before its name.
	void InvalidatePopup();
	void HideGnb();
	void ShowGnb();
	void ShowOthers(bool show);
	void SetBossAppearance(bool set);

	Ref<BossAppearPopup> _popup;
	bool _isActivated = false, _isGnbHidden = false;
	SceneType _targetSceneType = SceneType::Combat;
};

} // namespace Tavro
