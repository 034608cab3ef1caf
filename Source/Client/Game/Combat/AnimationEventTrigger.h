#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

/// Forwards a clip's animation events to another object.
class AnimationEventTrigger : public Component {
public:
	void Describe(Description &d) override;
	void SetEventHandler(Ref<Component> eventHandler) { _eventHandler = eventHandler; }
	/// Calls the event on every component of the handler's object that has it.
	void TriggerAnimationEvent(std::string eventName);

private:
	Ref<Component> _eventHandler;
};

} // namespace Tavro
