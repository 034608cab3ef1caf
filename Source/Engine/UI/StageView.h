#pragma once

#include "Engine/Rendering/StageCamera.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// Shows a 3D view inside the UI, such as a model in a popup. Without a camera it shows its 3D descendants from the front, at eye
/// level.
class StageView : public Widget {
public:
	void Describe(Description &d) override;
	void Draw(Painter &painter) override;

	/// A descendant, or any camera in the world.
	Ref<StageCamera> Camera;
	/// Without a camera: the visible height, in stage units.
	float Reach = 2.4f;
};

} // namespace Tavro
