#pragma once

#include "Engine/Animation/Animator.h"

namespace Tavro {

/// On the state in which a model falls: says how far it has come, and burns it away at the end.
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
