#pragma once

#include "Engine/Animation/Animator.h"

namespace Tavro {

/// The animator state behaviour of a unit that is already dead.
class UnitDeadPoseState : public StateBehaviour {
public:
	void OnStateEnter(Animator &animator) override;
};

} // namespace Tavro
