#pragma once

#include "Engine/Animation/Animator.h"

namespace Tavro {

/// Sets the animator's `IsCenter` parameter during this state: the model rotates about its centre.
class SkillRotationState : public StateBehaviour {
public:
	static constexpr ParameterName AnimIsCenter = "IsCenter";
	void OnStateEnter(Animator &animator) override { animator.SetBool(AnimIsCenter, true); }
	void OnStateExit(Animator &animator) override { animator.SetBool(AnimIsCenter, false); }
};

} // namespace Tavro
