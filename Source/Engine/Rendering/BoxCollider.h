#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The room that an object takes in space, for fingers that point at it and for whatever asks how large it is.
class BoxCollider : public Component {
public:
	void Describe(Description &d) override;

	/// In the object's own space.
	Vec3 Center, Size{1, 1, 1};

	/// How far along a ray it lies; below 0 where the ray misses it.
	float Hit(Vec3 from, Vec3 direction) const;
};

} // namespace Tavro
