#pragma once

#include "Utils/Callback.h"
#include "Utils/EnumNames.h"

#include <map>

namespace Tavro {

NAMED_ENUM(ShortEventType, None = 0, ModalPopupCleared = 1, DeselectMineStage = 2)

/// Short events that have nothing to say but that they happened: for popups that need to hear of each other without
/// knowing each other.
class GlobalEventManager {
public:
	using Token = Event<>::Token;

	/// The answer says whom to remove.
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
