#include "PreferencesPopup.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/UIManager.h"

namespace Tavro {

DESCRIBE(PreferencesPopup, TavroPopup, ResolutionHigh, ResolutionMid, ResolutionLow, FrameHigh, FrameLow, BgVolume, EffectVolume, VoiceVolume, SaveButton,
    OnSave, OnToggleAny, SlideAny)

static bool IsOn(const Ref<Toggle> &toggle) { return toggle && toggle->IsOn(); }

void PreferencesPopup::Invalidate()
{
	const DeviceSetting &settings = SettingManager::Instance().DeviceData();
	const Ref<Toggle> &quality = settings.Resolution == 2 ? ResolutionHigh : settings.Resolution == 1 ? ResolutionMid : ResolutionLow;
	const Ref<Toggle> &frames = settings.HighFrame ? FrameHigh : FrameLow;
	quality.If([](Toggle &toggle) { toggle.SetIsOnWithoutNotify(true); });
	frames.If([](Toggle &toggle) { toggle.SetIsOnWithoutNotify(true); });
	for(const auto &[slider, volume] : {std::pair(BgVolume, settings.VolumeBG), {EffectVolume, settings.VolumeEffect}, {VoiceVolume, settings.VolumeVoice}})
		slider.If([volume = volume](Slider &bar) { bar.SetValueWithoutNotify(volume); });
	EnableSave(false);
}

void PreferencesPopup::EnableSave(bool enable)
{
	SaveButton.If([=](TavroButton &button) { button.Interactable = enable; });
}

void PreferencesPopup::OnSave()
{
	DeviceSetting &settings = SettingManager::Instance().DeviceData();
	settings.Resolution = IsOn(ResolutionHigh) ? 2 : IsOn(ResolutionMid) ? 1 : 0;
	settings.HighFrame = IsOn(FrameHigh);
	BgVolume.If([&](Slider &bar) { settings.VolumeBG = bar.Value(); });
	EffectVolume.If([&](Slider &bar) { settings.VolumeEffect = bar.Value(); });
	VoiceVolume.If([&](Slider &bar) { settings.VolumeVoice = bar.Value(); });
	settings.Apply();
	settings.Flush();
	Close();
	UIManager::Instance()->ShowToastPopupWithLangKey("lang.toast.option.setting.save");
}

} // namespace Tavro
