#include "GraphicSettingsManager.h"

#include "Engine/Device/Device.h"
#include "Engine/Rendering/Drawing.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroString.h"

namespace Tavro {

void GraphicSettingsManager::ApplyShadowSettings(const SceneGraphicSettings &graphicSettings)
{
	Drawing::Get().Stage.Settings.ShadowDistance = graphicSettings.ShadowDistance;
	const int level = Device::Get().QualityLevel;
	if(level == 0 && graphicSettings.UseLowQualitySceneShadowSettings)
		ApplySceneShadowSettings(graphicSettings.LowQualitySceneShadowSettings);
	else if(level == 2 && graphicSettings.UseHighQualitySceneShadowSettings)
		ApplySceneShadowSettings(graphicSettings.HighQualitySceneShadowSettings);
	else if(graphicSettings.UseMediumQualitySceneShadowSettings)
		ApplySceneShadowSettings(graphicSettings.MediumQualitySceneShadowSettings);
}

void GraphicSettingsManager::ApplySceneShadowSettings(Ref<SceneShadowSettings> shadowSettings)
{
	if(!shadowSettings)
		return;
	RenderSettings &render = Drawing::Get().Stage.Settings;
	const Vec3 before = render.Cascade4Split;
	WritePlatformLog(LogChannel::Info,
	                 TavroString::Format("level : {0} / split2 : {1} / split4 : ({2}, {3}, {4})", Device::Get().QualityLevel,
	                                     render.Cascade2Split, before.x, before.y, before.z));
	const auto share = [&](int cascade) { return shadowSettings->SplitPercent(cascade) * .01f; };
	render.CascadeCount = shadowSettings->CascadeCount;
	if(render.CascadeCount == 2)
		render.Cascade2Split = share(1);
	else if(render.CascadeCount == 3 || render.CascadeCount == 4)
		render.Cascade4Split = {share(1), share(2), share(3)};
}

void GraphicSettingsManager::ApplyAtmosphereMaterial(Color material)
{
	if(material.a)
		Drawing::Get().Stage.Settings.Atmosphere = material;
}

} // namespace Tavro
