#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Has a camera's rig follow a target from behind and above. The wheel zooms.
class SmoothFollow : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnLateFrame() override;
	void Reset();

	Ref<Object> Target, TargetOfTarget;
	float MinFov = 25, MaxFov = 90, BaseFov = 60;
	float Distance = 5, Height = 5, HeightDamping = 0, RotationDamping = 0;
	/// Follows closely behind the target and looks at `TargetOfTarget`.
	bool ActiveActionCamera = false;

private:
	void Follow();

	Pose _base;
	float _currentFov = 0;
};

} // namespace Tavro
