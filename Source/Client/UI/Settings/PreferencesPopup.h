#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// Graphics and sound of this device, before anybody has signed in. Nothing changes before the player saves.
class PreferencesPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnSave();
	void OnToggleAny(bool) { EnableSave(true); }
	void SlideAny(float) { EnableSave(true); }

	Ref<Toggle> ResolutionHigh, ResolutionMid, ResolutionLow, FrameHigh, FrameLow;
	Ref<Slider> BgVolume, EffectVolume, VoiceVolume;
	Ref<TavroButton> SaveButton;

private:
	void EnableSave(bool enable);
};

} // namespace Tavro
