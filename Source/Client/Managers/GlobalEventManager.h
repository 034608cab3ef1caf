#pragma once

#include "Utils/Callback.h"
#include "Utils/EnumNames.h"

#include <map>

namespace Tavro {

NAMED_ENUM(ShortEventType, None = 0, ModalPopupCleared = 1, DeselectMineStage = 2)

/// Global events without arguments, for popups that must notify each other without knowing each other.
class GlobalEventManager {
public:
	using Token = Event<>::Token;

	/// Returns the token for removing the listener.
	static Token StartListening(ShortEventType type, Callback<> listener)
	{
		return _eventDictionary[type].Add(std::move(listener));
	}
	static void StopListening(ShortEventType type, Token listener) { _eventDictionary[type].Remove(listener); }
	static void TriggerEvent(ShortEventType type) { _eventDictionary[type](); }

private:
	static inline std::map<ShortEventType, Event<>> _eventDictionary;
};

} // namespace Tavro
