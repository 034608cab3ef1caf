#pragma once

#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Engine/Rendering/Bodies.h"

namespace Tavro {

/// The place where a fight happens, in a scene of its own beside that of the fight.
class CombatBgSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType BgSceneType = Tavro::SceneType::CombatBgPlain;
	Ref<DungeonBackground> DungeonBg;
	Ref<PlaceBody> Place;
	/// In degrees, from and to, one after the other: where the camera may look from while the party walks, and what it never
	/// sweeps over.
	std::vector<float> AllowedCameraAngles, BlockedCameraAngles;

	Tavro::SceneType SceneType() const override { return BgSceneType; }
	void InitScene() override;
	void EnterScene() override;
	void ExitScene() override;
	void ApplySceneGraphicSetting() override;

	Ref<DungeonBackground> Bg() const { return DungeonBg; }
	/// Everything else stands back while a boss enters.
	void SetBossAppearance(bool set);
};

} // namespace Tavro
