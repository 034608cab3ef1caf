#pragma once

#include "Client/SceneManagement/Graphics/SceneShadowSettings.h"

namespace Tavro {

/// How a scene, or the shot of a boss, wants to be drawn.
class SceneGraphicSettings : public Component {
public:
	void Describe(Description &d) override;

	/// Below 0 the shadow settings stay as they are.
	float ShadowDistance = -1;
	float CharacterBrightness = 1;
	bool CloudOn = false;
	bool UseLowQualitySceneShadowSettings = false, UseMediumQualitySceneShadowSettings = false,
	     UseHighQualitySceneShadowSettings = false;
	Ref<SceneShadowSettings> LowQualitySceneShadowSettings, MediumQualitySceneShadowSettings, HighQualitySceneShadowSettings;
	/// Pairs of from and to, in degrees: where the camera may look from while the party walks, and what it never sweeps over.
	std::vector<float> AllowedCameraAngles, BlockedCameraAngles;
	/// A tint over sky and ground; none where its alpha is 0.
	Color AtmosphereMaterial{0, 0, 0, 0};

	/// Sets the shadows, the brightness of figures and the clouds.
	void Apply() const;
};

} // namespace Tavro
