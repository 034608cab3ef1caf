#pragma once

#include "Engine/Animation/Animator.h"

namespace Tavro {

/// Says while it lasts that the model turns about its middle.
class SkillRotationState : public StateBehaviour {
public:
	static constexpr ParameterName AnimIsCenter = "IsCenter";
	void OnStateEnter(Animator &animator) override { animator.SetBool(AnimIsCenter, true); }
	void OnStateExit(Animator &animator) override { animator.SetBool(AnimIsCenter, false); }
};

} // namespace Tavro
