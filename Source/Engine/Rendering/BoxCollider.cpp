#include "Engine/Rendering/BoxCollider.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(BoxCollider, Component, Center, Size)

float BoxCollider::Hit(Vec3 from, Vec3 direction) const
{
	const Pose pose = Owner().WorldPose();
	const Vec3 start = pose.In(from) - Center, way = pose.In(from + direction) - Center - start;
	float enter = 0, leave = INFINITY;
	for(float Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
		const float half = Size.*axis / 2, at = start.*axis, by = way.*axis;
		if(by == 0 && std::abs(at) > half)
			return -1;
		if(by == 0)
			continue;
		enter = std::max(enter, std::min((-half - at) / by, (half - at) / by));
		leave = std::min(leave, std::max((-half - at) / by, (half - at) / by));
	}
	return enter <= leave ? enter : -1;
}

} // namespace Tavro
