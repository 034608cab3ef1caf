#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// An object's bounding box, for picking and for size queries.
class BoxCollider : public Component {
public:
	void Describe(Description &d) override;

	/// In the object's own space.
	Vec3 Center, Size{1, 1, 1};

	/// The distance along the ray to the box; negative when the ray misses.
	float Hit(Vec3 from, Vec3 direction) const;
};

} // namespace Tavro
