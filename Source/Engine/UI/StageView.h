#pragma once

#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// A window into a space of its own, for a model in a popup: its area shows whatever stands below it in space. The
/// first camera there decides how; without one, figures are looked at from the front, at eye level.
class StageView : public Widget {
public:
	void Describe(Description &d) override;
	void Draw(Painter &painter) override;

	/// Without a camera: how much of the space is seen from the lower to the upper edge, and the place of the theme.
	float Reach = 2.4f;
	std::string Place;
};

} // namespace Tavro
