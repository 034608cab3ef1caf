#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// Builds the mesh on the same object as a flat fan.
class FanShapeDraw : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	/// How wide it opens, how wide one slice is, and where it begins.
	float degree = 180, intervalDegree = 5, beginOffsetDegree = 0;
	float radius = 10;
	/// The circle of the picture that lies on it.
	float uvRadius = .5f;
	Vec2 uvCenter{.5f, .5f};
};

} // namespace Tavro
