#include "DeviceControls.h"

#include "Client/Game/User/Settings/SettingManager.h"

namespace Tavro {

void DeviceControls::ShowDeviceSetting()
{
	const DeviceSetting &settings = SettingManager::Instance().DeviceData();
	SetOn(settings.Resolution == 2 ? ResolutionHigh : settings.Resolution == 1 ? ResolutionMid : ResolutionLow, true);
	SetOn(settings.HighFrame ? FrameHigh : FrameLow, true);
	BgVolume.If([&](Slider &bar) { bar.SetValueWithoutNotify(settings.VolumeBG); });
	EffectVolume.If([&](Slider &bar) { bar.SetValueWithoutNotify(settings.VolumeEffect); });
	VoiceVolume.If([&](Slider &bar) { bar.SetValueWithoutNotify(settings.VolumeVoice); });
}

bool DeviceControls::SaveDeviceSetting() const
{
	DeviceSetting &settings = SettingManager::Instance().DeviceData();
	settings.Resolution = IsOn(ResolutionHigh) ? 2 : IsOn(ResolutionMid) ? 1 : 0;
	settings.HighFrame = IsOn(FrameHigh);
	BgVolume.If([&](Slider &bar) { settings.VolumeBG = bar.Value(); });
	EffectVolume.If([&](Slider &bar) { settings.VolumeEffect = bar.Value(); });
	VoiceVolume.If([&](Slider &bar) { settings.VolumeVoice = bar.Value(); });
	settings.Apply();
	return settings.Flush();
}

} // namespace Tavro
