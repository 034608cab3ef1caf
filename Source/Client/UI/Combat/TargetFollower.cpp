#include "TargetFollower.h"

#include "Client/UI/Combat/UnitHud.h"

namespace Tavro {

DESCRIBE(TargetFollower, Component, Following, BaseCamera, TargetTransform, Offset)
DESCRIBE(NonStopTargetFollower, TargetFollower)

void TargetFollower::FollowTarget(Ref<Object> target, Ref<StageCamera> camera)
{
	if(!target)
		return;
	TargetTransform = target;
	if(camera)
		BaseCamera = camera;
	Following = true;
	Follow();
}

void TargetFollower::Follow()
{
	if(TargetTransform && BaseCamera)
		PlaceOver(Owner(), *BaseCamera, TargetTransform->Position() + Offset, {});
}

void TargetFollower::Show()
{
	Owner().SetActive(true);
	Refresh();
}

void TargetFollower::Hide()
{
	Owner().SetActive(false);
}

void TargetFollower::Refresh()
{
	_routine.Stop();
	if(Owner().IsActive())
		_routine = StartRoutine(CrtFollow());
}

Routine TargetFollower::CrtFollow()
{
	for(; Following; co_await NextFrame())
		Follow();
}

void NonStopTargetFollower::OnFrame(float)
{
	if(Following)
		Follow();
}

void NonStopTargetFollower::Follow()
{
	if(TargetTransform && BaseCamera)
		PlaceOver(Owner(), *BaseCamera, TargetTransform->Position(), Offset);
}

} // namespace Tavro
