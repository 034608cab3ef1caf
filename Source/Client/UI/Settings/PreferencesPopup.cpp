#include "PreferencesPopup.h"

#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(PreferencesPopup, TavroPopup, ResolutionHigh, ResolutionMid, ResolutionLow, FrameHigh, FrameLow, BgVolume, EffectVolume,
         VoiceVolume, SaveButton, OnSave, OnToggleAny, SlideAny)

void PreferencesPopup::Invalidate()
{
	ShowDeviceSetting();
	SetInteractable(SaveButton, false);
}

void PreferencesPopup::OnToggleAny(bool)
{
	SetInteractable(SaveButton, true);
}

void PreferencesPopup::OnSave()
{
	if(!SaveDeviceSetting())
		return UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.option.desc.setting.save.fail");
	Close();
	Toast("lang.toast.option.setting.save");
}

} // namespace Tavro
