#pragma once

#include "Client/Game/User/Settings/SettingsFile.h"
#include "Engine/Device/Device.h"

namespace Tavro {

/// What belongs to the device, whoever plays: language, game server, graphics and volumes.
class DeviceSetting : public SettingsFile<DeviceSetting> {
public:
	static constexpr std::string_view Filename = "device_settings";

	DeviceSetting();

	/// Empty for the system's language.
	std::string Lang;
	/// Of the account that signed in last.
	std::string Nickname;
	/// The game server's place in the connection file.
	int32_t ServerIndex = 0;
	/// 0 low, 1 middle, 2 high.
	int32_t Resolution;
	bool HighResolution;
	/// 60 frames a second, not 30.
	bool HighFrame;
	/// From 0 to 1.
	float VolumeBG = .5f, VolumeEffect = .5f, VolumeVoice = .5f;

	void Fields(auto &a)
	{
		a("Lang", Lang), a("Nickname", Nickname), a("ServerIndex", ServerIndex), a("Resolution", Resolution);
		a("HighResolution", HighResolution), a("HighFrame", HighFrame);
		a("VolumeBG", VolumeBG), a("VolumeEffect", VolumeEffect), a("VolumeVoice", VolumeVoice);
	}

	Event<> OnChangeGraphicQuality;

	int32_t ClampedResolution() const { return std::clamp(Resolution, 0, 2); }
	/// Width to height of the upright screen.
	float ScreenRatio() const;
	bool IsWideScreen() const { return ScreenRatio() > .5625f; }
	/// Brings the device in line with the settings.
	void Apply();
	void ApplyScreenResolution();
	/// A desktop's window has another size now.
	void OnDisplayChanged();

private:
	/// The upright screen; 0 x 0 until it was first measured.
	Device::Size _defaultScreenSize;
};

} // namespace Tavro
