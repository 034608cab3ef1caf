#pragma once

#include "Engine/Device/Device.h"

namespace Tavro {

inline std::string LoadToolPreference(const std::string &key)
{
	return Device::Get().Preferences.Text(key);
}

/// Saves at once: a developer's session seldom exits cleanly.
inline void SaveToolPreference(const std::string &key, const std::string &text)
{
	Device::Get().Preferences.SetText(key, text);
	Device::Get().Preferences.Save();
}

} // namespace Tavro
