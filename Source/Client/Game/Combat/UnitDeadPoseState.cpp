#include "UnitDeadPoseState.h"

#include "Client/Game/Combat/UnitModelResource.h"

namespace Tavro {

static const bool isUnitDeadPoseStateRegistered = StateBehaviour::Register<UnitDeadPoseState>("UnitDeadPoseState");

void UnitDeadPoseState::OnStateEnter(Animator &animator)
{
	animator.Owner().Get<UnitModelResource>().If(
	    [](UnitModelResource &resource) { resource.SetModelLayer("OutlineMonsterRenderer2"); });
}

} // namespace Tavro
