#pragma once

#include "Client/UI/Widgets/Effects/GraphicEffect.h"

namespace Tavro {

/// Desaturates the image or label on the same object.
class GrayScaleEffect : public GraphicEffect {
public:
	void Describe(Description &d) override;
	void OnCreate() override { SetGrayScaleMaterial(true); }
	void SetGrayScaleMaterial(bool set) { SetApplied(set); }

	/// How much of the colour goes, and how bright the rest is.
	float EffectAmount = 1, BrightnessAmount = 1;

private:
	void Apply(Painter::State &state) const override;
};

} // namespace Tavro
