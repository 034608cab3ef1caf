#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Settings/DeviceControls.h"

namespace Tavro {

/// Graphics and sound of this device, before anybody has signed in. Nothing changes before the player saves.
class PreferencesPopup : public TavroPopup, public DeviceControls {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnSave();
	void OnToggleAny(bool);
	void SlideAny(float) { OnToggleAny(true); }

	Ref<TavroButton> SaveButton;
};

} // namespace Tavro
