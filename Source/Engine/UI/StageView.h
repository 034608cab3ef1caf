#pragma once

#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// Shows a model in a popup, or any other space within the interface: what its camera sees. Without a camera it shows
/// whatever stands below it in space, from the front and at eye level.
class StageView : public Widget {
public:
	void Describe(Description &d) override;
	void Draw(Painter &painter) override;

	/// Below it, or anywhere in the world.
	Ref<StageCamera> Camera;
	/// Without a camera: how much of the space lies between the lower and the upper edge.
	float Reach = 2.4f;
};

} // namespace Tavro
