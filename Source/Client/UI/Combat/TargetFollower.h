#pragma once

#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

/// Keeps a UI object over a 3D target, while it is shown.
class TargetFollower : public Component {
public:
	void Describe(Description &d) override;
	void OnDestroy() override { BaseCamera = nullptr; }

	void FollowTarget(Ref<Object> target, Ref<StageCamera> camera = {});
	virtual void Follow();
	void Show();
	void Hide();
	void Refresh();

	bool Following = false;
	Ref<StageCamera> BaseCamera;
	Ref<Object> TargetTransform;
	/// Added to the target position, in world units.
	Vec3 Offset;

private:
	Routine CrtFollow();

	RoutineHandle _routine;
};

/// The variant that follows whether shown or not, and whose offset is in screen units.
class NonStopTargetFollower : public TargetFollower {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void Follow() override;
};

} // namespace Tavro
