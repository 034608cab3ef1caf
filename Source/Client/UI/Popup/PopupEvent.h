#pragma once

#include "Engine/Objects/Object.h"

#include <any>

namespace Tavro {

struct PopupEventData {
	std::any Param;
};

/// For components of a popup that take events from senders who don't know their class.
class IPopupEvent {
public:
	virtual ~IPopupEvent() = default;
	virtual void OnPopupEvent(const PopupEventData &eventData) = 0;
};

class PopupEvent {
public:
	/// Sends the event to every enabled component of the target that implements `IPopupEvent`.
	static void Execute(const Object &target, const PopupEventData &eventData)
	{
		// A copy: a handler may add or remove components.
		for(const auto &component : std::vector(target.Components()))
			if(auto *handler = dynamic_cast<IPopupEvent *>(component.get()); handler && component->IsActiveAndEnabled())
				handler->OnPopupEvent(eventData);
	}
	static void Execute(const Object &target, std::any param) { Execute(target, PopupEventData{std::move(param)}); }
};

} // namespace Tavro
