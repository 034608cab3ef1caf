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

/// On the state of those who lie there already.
class UnitDeadPoseState : public StateBehaviour {
public:
	void OnStateEnter(Animator &animator) override;
};

/// Says while it lasts that the model turns about its middle.
class SkillRotationState : public StateBehaviour {
public:
	static constexpr ParameterName AnimIsCenter = "IsCenter";
	void OnStateEnter(Animator &animator) override { animator.SetBool(AnimIsCenter, true); }
	void OnStateExit(Animator &animator) override { animator.SetBool(AnimIsCenter, false); }
};

/// Hands what a clip calls on to somebody elsewhere.
class AnimationEventTrigger : public Component {
public:
	void Describe(Description &d) override;
	void SetEventHandler(Ref<Component> eventHandler) { _eventHandler = eventHandler; }
	/// To every component of the handler's object that knows it.
	void TriggerAnimationEvent(std::string eventName);

private:
	Ref<Component> _eventHandler;
};

} // namespace Tavro
