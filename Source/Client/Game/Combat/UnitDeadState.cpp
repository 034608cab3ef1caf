#include "UnitDeadState.h"

#include "Client/Game/Combat/UnitModelResource.h"

namespace Tavro {

static const bool isUnitDeadStateRegistered = StateBehaviour::Register<UnitDeadState>("UnitDeadState");

void UnitDeadState::OnStateEnter(Animator &animator)
{
	_deadComplete = false;
	animator.SetInteger(UnitModelResource::AnimDeadState, Dying);
}

void UnitDeadState::OnStateUpdate(Animator &animator)
{
	if(animator.StateTime() >= 1)
		OnDeadComplete(animator);
	else if(animator.StateTime() >= .8f)
		animator.SetInteger(UnitModelResource::AnimDeadState, AlmostDead);
}

void UnitDeadState::OnDeadComplete(Animator &animator)
{
	// The dissolve may have been started elsewhere.
	if(_deadComplete || animator.GetInteger(UnitModelResource::AnimDeadState) > AlmostDead)
		return;
	_deadComplete = true;
	animator.SetInteger(UnitModelResource::AnimDeadState, HasDied);
	animator.Owner().Get<UnitModelResource>().If([](UnitModelResource &resource) {
		resource.PlayDissolveEffect({255, 0, 0}, .5f);
	});
}

} // namespace Tavro
