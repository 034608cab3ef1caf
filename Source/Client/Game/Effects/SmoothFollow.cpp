/*
 * Keeps a rig behind and above a target, easing its yaw and height, and zooms the main camera with
 * the wheel. Without a target, neither the rig nor the zoom changes.
 */
#include "SmoothFollow.h"

#include "Engine/Rendering/StageCamera.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Input.h"

namespace Tavro {

DESCRIBE(SmoothFollow, Component, Target, TargetOfTarget, MinFov, MaxFov, BaseFov, Distance, Height, HeightDamping,
         RotationDamping, ActiveActionCamera, Reset)

void SmoothFollow::OnCreate()
{
	_base = Owner().WorldPose();
	if(const Ref<StageCamera> camera = StageCamera::Main())
		_currentFov = camera->FieldOfView;
}

void SmoothFollow::OnLateFrame()
{
	if(!Target)
		return;
	Follow();
	// The wheel counts even while the action camera shows BaseFov, so the zoom chosen meanwhile
	// appears when that mode ends.
	_currentFov = std::min(MaxFov, std::max(MinFov, _currentFov - Input::Get().Wheel()));
	if(const Ref<StageCamera> camera = StageCamera::Main())
		camera->FieldOfView = ActiveActionCamera ? BaseFov : _currentFov;
}

void SmoothFollow::Follow()
{
	Object &rig = Owner();
	const auto share = [this](float damping) { return std::min((ActiveActionCamera ? 10 : damping) * GameTime::Step, 1.f); };
	float yaw = rig.Rotation().ToEuler().y;
	yaw += std::remainder(Target->Rotation().ToEuler().y - yaw, 360.f) * share(RotationDamping);
	Vec3 place = Target->Position() - Quat::Euler({0, yaw, 0}) * Vec3(0, 0, ActiveActionCamera ? 4 : Distance);
	place.y = std::lerp(rig.Position().y, Target->Position().y + (ActiveActionCamera ? 2 : Height), share(HeightDamping));
	rig.SetPosition(place);
	rig.LookAt((ActiveActionCamera && TargetOfTarget ? TargetOfTarget : Target)->Position());
}

// Returns to the pose taken in OnCreate. `Target` stays set, so the next late frame follows again
// from there; the zoom is kept as well.
void SmoothFollow::Reset()
{
	Owner().SetPosition(_base.position);
	Owner().SetRotation(_base.rotation);
	TargetOfTarget = nullptr;
}

} // namespace Tavro
