#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/StagePainter.h"

namespace Tavro {

/// A component that is seen in space. Each camera asks the bodies of its own space: that of a `StageView` holds what
/// stands below it, the world everything else.
class StageBody : public Component {
public:
	void OnEnable() override;
	void OnDisable() override;
	/// Adds itself to the picture as it is now.
	virtual void Show(StagePainter &stage) = 0;

	/// The part of the interface that an object in space stands in; none for the world.
	static const Object *SpaceOf(const Object &object);
	/// All that are enabled in one space, on the layers of a mask.
	static void ShowAll(StagePainter &stage, const Object *space, uint64_t layers = ~0ull);
};

} // namespace Tavro
