#pragma once

#include "Engine/UI/Slider.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// The controls for graphics and sound, which the title's preferences and the town's settings both have.
struct DeviceControls {
	Ref<Toggle> ResolutionHigh, ResolutionMid, ResolutionLow, FrameHigh, FrameLow;
	Ref<Slider> BgVolume, EffectVolume, VoiceVolume;

	void ShowDeviceSetting();
	/// Applies them and writes their file; false when it could not be written.
	bool SaveDeviceSetting() const;
};

inline bool IsOn(const Ref<Toggle> &toggle)
{
	return toggle && toggle->IsOn();
}

/// Sets a toggle without raising its event.
inline void SetOn(const Ref<Toggle> &toggle, bool on)
{
	if(toggle)
		toggle->SetIsOnWithoutNotify(on);
}

} // namespace Tavro
