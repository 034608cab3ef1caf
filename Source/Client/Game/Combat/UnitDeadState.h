#pragma once

#include "Engine/Animation/Animator.h"

namespace Tavro {

/// The animator state behaviour of a dying unit: reports its progress, and dissolves the model at the end.
class UnitDeadState : public StateBehaviour {
public:
	void OnStateEnter(Animator &animator) override;
	void OnStateUpdate(Animator &animator) override;
	void OnStateExit(Animator &animator) override { OnDeadComplete(animator); }
	/// Once for each death.
	void OnDeadComplete(Animator &animator);

private:
	bool _deadComplete = false;
};

} // namespace Tavro
