#pragma once

#include "Engine/UI/Image.h"

namespace Tavro {

/// Takes the colours out of the image beside it.
class GrayScaleEffect : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { SetGrayScaleMaterial(true); }
	void SetGrayScaleMaterial(bool set);

	/// How much of the colour goes, and how bright the rest is.
	float EffectAmount = 1, BrightnessAmount = 1;
};

} // namespace Tavro
