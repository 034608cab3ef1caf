/*
 * Reads colour and brightness from the image once, then writes its own fields to the image on each
 * fixed step, so that a change to the fields shows there.
 */
#include "TavroShaderBridge.h"

namespace Tavro {

DESCRIBE(TavroShaderBridge, Component, Multiplier, TintColor, InitUOffset, InitVOffset, InitRotate, InitScale, InitUOffset2,
         InitVOffset2, InitRotate2, InitScale2, InitUOffset3, InitVOffset3, InitRotate3, InitScale3)

void TavroShaderBridge::OnEnable()
{
	// Enabling again must not read the image, or values set in the fields meanwhile would be lost.
	if(_image)
		return;
	_image = Owner().Get<Image>();
	_image.If([this](const Image &image) {
		TintColor = image.Color;
		Multiplier = image.Brightness;
	});
}

void TavroShaderBridge::UpdateProperties()
{
	_image.If([this](Image &image) {
		image.Color = TintColor;
		image.Brightness = Multiplier;
	});
}

} // namespace Tavro
