#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// Builds the mesh on the same object as a flat fan.
class FanShapeDraw : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// The opening angle, the angle of one slice, and the start angle, in degrees.
	float degree = 180, intervalDegree = 5, beginOffsetDegree = 0;
	float radius = 10;
	/// The circle of the texture that is mapped onto the fan.
	float uvRadius = .5f;
	Vec2 uvCenter{.5f, .5f};
};

} // namespace Tavro
