#include "GrayScaleEffect.h"

#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(GrayScaleEffect, Component, EffectAmount, BrightnessAmount)

void GrayScaleEffect::SetGrayScaleMaterial(bool set)
{
	Ref<Image> image = Owner().Get<Image>();
	if(!image)
		return WritePlatformLog(LogChannel::Error, "Please attach component to a Graphical UI component");
	image->Grey = set ? EffectAmount : 0;
	image->Brightness = set ? BrightnessAmount : 1;
}

} // namespace Tavro
