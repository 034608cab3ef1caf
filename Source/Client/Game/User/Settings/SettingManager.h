#pragma once

#include "Client/Game/User/Settings/CharacterSetting.h"
#include "Client/Game/User/Settings/DeviceSetting.h"
#include "Client/Game/User/Settings/UserSetting.h"
#include "Utils/Singleton.h"

#include <array>

namespace Tavro {

/// The settings on this device, and the two ways back out of the game. Change a field, then flush:
///   SettingManager::Instance().DeviceData().VolumeBG = 0.3f;
///   SettingManager::Instance().DeviceData().Flush();
class SettingManager : public Singleton<SettingManager> {
public:
	static constexpr std::array<std::string_view, 9> SupportLanguages = {"ko", "en", "zh", "tw", "de", "fr", "th", "id", "pt"};

	/// For model views and backgrounds.
	Event<> OnChangeGraphicQuality;

	DeviceSetting &DeviceData();
	/// Of the account; null until somebody has signed in.
	UserSetting *UserData();
	/// Of the selected character; null without one.
	CharacterSetting *CharacterData();

	int32_t GraphicQuality() { return DeviceData().Resolution; }
	/// Writing these two also writes the file.
	std::string CurrentLanguage();
	void SetCurrentLanguage(std::string_view code);
	const std::string &Nickname() { return DeviceData().Nickname; }
	void SetNickname(std::string_view nickname);
	/// The system's language, or English when the game doesn't speak it.
	static std::string GetSystemLanguageCode();
	/// Back to the defaults, once the files are deleted.
	void Reset();

	/// Back to the launcher, signed out of the game server.
	static void RestartGame();
	/// Back to the choice of the character.
	static void ChangeCharacter();
	static void CleanUp();

private:
	std::unique_ptr<DeviceSetting> _deviceSetting;
	std::unique_ptr<UserSetting> _userSetting;
	std::string _userId;
	std::map<std::string, CharacterSetting> _characterSettings;
};

} // namespace Tavro
