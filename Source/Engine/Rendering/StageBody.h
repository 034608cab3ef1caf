#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/StagePainter.h"

namespace Tavro {

/// A component that is drawn in 3D. Each camera draws the bodies of its own space: a `StageView`'s space holds its descendants,
/// the world everything else.
class StageBody : public Component {
public:
	void OnEnable() override;
	void OnDisable() override;
	/// Submits itself to the stage for this frame.
	virtual void Show(StagePainter &stage) = 0;

	/// The UI object whose 3D space contains this object; null for the world.
	static const Object *SpaceOf(const Object &object);
	/// Submits all enabled bodies of one space that are on the mask's layers.
	static void ShowAll(StagePainter &stage, const Object *space, uint64_t layers = ~0ull);
};

} // namespace Tavro
