#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

class BossAppearPopup;
class SceneGraphicSettings;

/// The entrance of a boss: a camera of its own, and a screen that has nothing else on it than who it is.
class BossAppearanceCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	Ref<StageCamera> AppearanceCamera;
	/// In force while the shot runs.
	Ref<Tavro::SceneGraphicSettings> SceneGraphicSettings;

	void Activate();
	void Deactivate();
	static bool IsAnyCombatScene();

private:
	void ApplySceneGraphicSetting();
	void ShowPopup();
	/// A moment later: first the beast, then its name.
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
