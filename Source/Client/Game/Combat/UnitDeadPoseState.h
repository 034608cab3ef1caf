#pragma once

#include "Engine/Animation/Animator.h"

namespace Tavro {

/// On the state of those who lie there already.
class UnitDeadPoseState : public StateBehaviour {
public:
	void OnStateEnter(Animator &animator) override;
};

} // namespace Tavro
