#include "SceneGraphicSettings.h"

#include "Client/SceneManagement/Graphics/GraphicSettingsManager.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(SceneGraphicSettings, Component, ShadowDistance, CharacterBrightness, CloudOn, UseLowQualitySceneShadowSettings,
         UseMediumQualitySceneShadowSettings, UseHighQualitySceneShadowSettings, LowQualitySceneShadowSettings,
         MediumQualitySceneShadowSettings, HighQualitySceneShadowSettings, AllowedCameraAngles, BlockedCameraAngles,
         AtmosphereMaterial)

void SceneGraphicSettings::Apply() const
{
	if(ShadowDistance >= 0)
		GraphicSettingsManager::ApplyShadowSettings(*this);
	RenderSettings &render = Drawing::Get().Stage.Settings;
	render.CharacterBrightness = CharacterBrightness;
	render.CloudOn = CloudOn;
}

} // namespace Tavro
