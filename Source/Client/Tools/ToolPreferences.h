#pragma once

#include "Engine/Device/Device.h"

namespace Tavro {

inline std::string LoadToolPreference(const std::string &key)
{
	return Device::Get().Preferences.Text(key);
}

/// At once: a developer's program seldom ends in good order.
inline void SaveToolPreference(const std::string &key, const std::string &text)
{
	Device::Get().Preferences.SetText(key, text);
	Device::Get().Preferences.Save();
}

} // namespace Tavro
