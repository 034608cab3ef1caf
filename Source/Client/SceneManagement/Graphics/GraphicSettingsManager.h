#pragma once

#include "Client/SceneManagement/Graphics/SceneGraphicSettings.h"

namespace Tavro {

/// Hands a scene's shadow and atmosphere settings to the renderer.
class GraphicSettingsManager {
public:
	/// The distance, and the cascades for the present quality level; those of the medium level stand in for unused ones.
	static void ApplyShadowSettings(const SceneGraphicSettings &graphicSettings);
	static void ApplySceneShadowSettings(Ref<SceneShadowSettings> shadowSettings);
	static void ApplyAtmosphereMaterial(Color material);
};

} // namespace Tavro
