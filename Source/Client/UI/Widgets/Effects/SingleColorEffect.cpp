#include "SingleColorEffect.h"

#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(SingleColorEffect, Component, Colour)

void SingleColorEffect::SetSingleColorMaterial(bool set)
{
	Ref<Image> image = Owner().Get<Image>();
	if(!image)
		return WritePlatformLog(LogChannel::Error, "Please attach component to a Graphical UI component");
	image->Flat = set ? Colour : Color{0, 0, 0, 0};
}

} // namespace Tavro
