#pragma once

#include "Engine/UI/Image.h"

namespace Tavro {

/// Draws the image beside it as one flat colour.
class SingleColorEffect : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override { SetSingleColorMaterial(true); }
	void SetSingleColorMaterial(bool set);

	Color Colour;
};

} // namespace Tavro
