#include "FanShapeDraw.h"

#include "Engine/Rendering/Bodies.h"

#include <numbers>

namespace Tavro {

DESCRIBE(FanShapeDraw, Component, degree, intervalDegree, beginOffsetDegree, radius, uvRadius, uvCenter)

void FanShapeDraw::OnEnable()
{
	const Ref<MeshBody> mesh = Owner().Get<MeshBody>();
	if(!mesh || intervalDegree == 0)
		return;
	const float whole = std::abs(degree), slice = std::abs(intervalDegree);
	const auto addCorner = [&](float way) {
		const float angle = (beginOffsetDegree + std::copysign(std::min(way, whole), degree)) * std::numbers::pi_v<float> / 180;
		const Vec2 ray{std::cos(angle), std::sin(angle)};
		mesh->Points.push_back({Vec3(ray.x, 0, ray.y) * radius, {}, uvCenter + ray * (radius > 0 ? uvRadius : -uvRadius)});
	};
	mesh->Points = {{{}, {}, uvCenter}};
	mesh->Triangles.clear();
	for(int i = 0; float(i) * slice < whole; ++i) {
		addCorner(float(i) * slice);
		addCorner(float(i + 1) * slice);
		mesh->Triangles.insert(mesh->Triangles.end(), {0, 2 * i + 1 + (degree > 0), 2 * i + 2 - (degree > 0)});
	}
}

} // namespace Tavro
