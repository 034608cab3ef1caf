#pragma once

#include "Client/Game/User/Settings/SettingsFile.h"

namespace Tavro {

/// The push notifications that the player has enabled.
struct SystemSetting {
	bool PushConnect = true, PushExplore = true;
	void Fields(auto &a) { a("PushConnect", PushConnect), a("PushExplore", PushExplore); }
};

/// What an account has set on this device.
class UserSetting : public SettingsFile<UserSetting> {
public:
	static constexpr std::string_view Filename = "user_settings";

	SystemSetting GameSetting;
	void Fields(auto &a) { a("GameSetting", GameSetting); }
};

} // namespace Tavro
