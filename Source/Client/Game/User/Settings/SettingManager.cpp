#include "SettingManager.h"

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

DeviceSetting &SettingManager::DeviceData()
{
	if(!_deviceSetting) {
		_deviceSetting = std::make_unique<DeviceSetting>(DeviceSetting::Load());
		_deviceSetting->OnChangeGraphicQuality.Add([] { Instance().OnChangeGraphicQuality(); });
	}
	return *_deviceSetting;
}

UserSetting *SettingManager::UserData()
{
	const std::string &id = UserManager::Instance()->UserId;
	if(id.empty())
		return nullptr;
	if(!_userSetting || _userId != id) {
		_userSetting = std::make_unique<UserSetting>(UserSetting::Load(id));
		_userId = id;
	}
	return _userSetting.get();
}

CharacterSetting *SettingManager::CharacterData()
{
	const std::string &id = UserManager::Instance()->CharacterId;
	if(id.empty())
		return nullptr;
	const auto found = _characterSettings.find(id);
	return &(found == _characterSettings.end() ? _characterSettings.emplace(id, CharacterSetting::Load(id)).first : found)
	            ->second;
}

std::string SettingManager::CurrentLanguage()
{
	const std::string &chosen = DeviceData().Lang;
	return std::ranges::count(SupportLanguages, chosen) ? chosen : GetSystemLanguageCode();
}

void SettingManager::SetCurrentLanguage(std::string_view code)
{
	DeviceData().Lang = code;
	DeviceData().Flush();
}

void SettingManager::SetNickname(std::string_view nickname)
{
	DeviceData().Nickname = nickname;
	DeviceData().Flush();
}

void SettingManager::Reset()
{
	_userSetting.reset();
	_characterSettings.clear();
	_deviceSetting.reset();
	// New settings take these two from the device, which still has them from the old ones.
	Device::Get().QualityLevel = Device::InitialQualityLevel;
	Device::Get().FrameRate = Device::InitialFrameRate;
	DeviceData().Apply();
}

std::string SettingManager::GetSystemLanguageCode()
{
	const std::string &language = Device::Get().SystemLanguage;
	const std::string code = language.substr(0, language.find_first_of("-_"));
	if(code == "zh") {
		const bool isTraditional = language.find("Hant") != language.npos || language.ends_with("TW") ||
		                           language.ends_with("HK") || language.ends_with("MO");
		return isTraditional ? "tw" : "zh";
	}
	// "tw" is the system's code for Twi.
	const auto found = std::find(SupportLanguages.begin(), SupportLanguages.end(), code);
	return found == SupportLanguages.end() || code == "tw" ? "en" : code;
}

} // namespace Tavro
