#include "AnimationEventTrigger.h"

#include "Engine/Objects/Object.h"

namespace Tavro {

DESCRIBE(AnimationEventTrigger, Component, TriggerAnimationEvent)

void AnimationEventTrigger::TriggerAnimationEvent(std::string eventName)
{
	_eventHandler.If([&](Component &handler) { handler.Owner().Send(eventName); });
}

} // namespace Tavro
