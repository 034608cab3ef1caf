#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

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
