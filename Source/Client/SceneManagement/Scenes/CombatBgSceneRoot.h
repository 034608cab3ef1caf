#pragma once

#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Rendering/Volume.h"

namespace Tavro {

/// The place where a fight happens, in a scene of its own beside that of the fight.
class CombatBgSceneRoot : public AssistanceSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType BgSceneType = Tavro::SceneType::CombatBgPlain;
	Ref<DungeonBackground> DungeonBg;
	/// Its brightness is the main light.
	Ref<PlaceBody> Place;
	std::vector<Ref<Object>> PointLights;
	Ref<Volume> BgVolume;
	bool InvalidatePointLightsByDistance = true;

	Tavro::SceneType SceneType() const override { return BgSceneType; }
	void InitScene() override;
	void EnterScene() override;
	void ExitScene() override;
	void ApplySceneGraphicSetting() override;

	Ref<DungeonBackground> Bg() const { return DungeonBg; }
	bool IsCloudOn() const;
	/// Dims the place while a boss enters.
	void SetBossAppearance(bool set);
	void EnableLight(bool enable);

	/// At the highest quality, the lights near the focus are on; below it none is.
	void InvalidatePointLights(Vec3 focusPos);
	void EnablePointLights(bool enable);
	/// Takes the active lights below the root as its `PointLights`.
	void CollectPointLights();

	void SetVolumeActive(bool active);
	void SetBloomActive(bool active);
	void SetBloomQuality(int bloomQuality);
	void OnChangeGraphicQuality();

private:
	Vec3 _focusPos;
};

} // namespace Tavro
