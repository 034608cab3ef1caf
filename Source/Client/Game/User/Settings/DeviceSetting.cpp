#include "DeviceSetting.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/SoundManager.h"

namespace Tavro {

DeviceSetting::DeviceSetting() : Lang(SettingManager::GetSystemLanguageCode())
{
	const Device &device = Device::Get();
	Resolution = device.MemoryMegabytes <= 3072 ? 0 : std::clamp(device.QualityLevel, 0, 2);
	HighResolution = device.QualityLevel > 1;
	HighFrame = device.FrameRate > 40;
}

float DeviceSetting::ScreenRatio() const
{
	const auto &[width, height] = _defaultScreenSize;
	return height ? static_cast<float>(width) / static_cast<float>(height) : .5625f;
}

void DeviceSetting::Apply()
{
	Device &device = Device::Get();
	const int before = std::exchange(device.QualityLevel, ClampedResolution());
	ApplyScreenResolution();
	device.FrameRate = HighFrame ? 60 : 30;
	SoundManager &sounds = SoundManager::Instance();
	sounds.SetBgmVolume(VolumeBG);
	sounds.SetSfxVolume(VolumeEffect);
	sounds.SetVoiceVolume(VolumeVoice);
	if(before != device.QualityLevel)
		OnChangeGraphicQuality();
}

void DeviceSetting::OnDisplayChanged()
{
	_defaultScreenSize = {};
	ApplyScreenResolution();
}

void DeviceSetting::ApplyScreenResolution()
{
	Device &device = Device::Get();
	if(_defaultScreenSize == Device::Size())
		_defaultScreenSize = {std::min(device.Display.Width, device.Display.Height),
		                      std::max(device.Display.Width, device.Display.Height)};
	const Device::Size target = ClampedResolution() ? Device::Size{1080, 1920} : Device::Size{720, 1280};
	auto width = static_cast<float>(std::min(_defaultScreenSize.Width, target.Width));
	auto height = static_cast<float>(std::min(_defaultScreenSize.Height, target.Height));
	if(IsWideScreen())
		width = height * ScreenRatio();
	else
		height = width / ScreenRatio();
	device.Resolution = {static_cast<int>(width), static_cast<int>(height)};
}

} // namespace Tavro
