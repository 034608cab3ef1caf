#include "CloudController.h"

#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(CloudController, StageBody, cloudTex, cloudColor, cloudScrollX, cloudScrollY, cloudScale, cloudSpeed, cloudThreshold,
         cloudSmooth, cloudSteepMasking)

void CloudController::Show(StagePainter &stage)
{
	if(!stage.Settings.CloudOn)
		return;
	const Vec2 drift = Vec2{cloudScrollX, cloudScrollY} * (cloudSpeed * float(GameTime::Now));
	stage.Clouds = {cloudColor, cloudScale, drift + Vec2{0, stage.Settings.CloudGroundOffset}, cloudThreshold, cloudSmooth};
}

} // namespace Tavro
