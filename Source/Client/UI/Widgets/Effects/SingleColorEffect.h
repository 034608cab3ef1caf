#pragma once

#include "Client/UI/Widgets/Effects/GraphicEffect.h"

namespace Tavro {

/// Draws the image or label beside it as one flat colour.
class SingleColorEffect : public GraphicEffect {
public:
	void Describe(Description &d) override;
	void OnStart() override { SetSingleColorMaterial(true); }
	void SetSingleColorMaterial(bool set) { SetApplied(set); }

	Color Colour;

private:
	void Apply(Painter::State &state) const override;
};

} // namespace Tavro
