#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Settings/DeviceControls.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/qorn/Records.h"

namespace Tavro {

/// Graphics, sound, and push notifications. They are kept in four places: the device's file, the account's file, the game server
/// and the platform. Nothing changes before the player saves.
class GameSystemSettingSection : public Component, public DeviceControls {
public:
	void Describe(Description &d) override;

	void Invalidate();
	void OnSave();
	void OnPushAll(bool on);
	void OnPushNotice(bool on);
	void OnPushNight(bool on);
	void OnPushAny(bool);
	void OnToggleAny(bool);
	void SlideAny(float) { OnToggleAny(true); }

	Ref<Toggle> PushAll, PushNotice, PushNight, PushConnect, PushExplore, PushDungeon, PushMail;
	Ref<TavroText> PushNightCaption;
	Ref<TavroButton> SaveButton;

private:
	/// The visible toggles that `PushAll` switches together.
	std::vector<Ref<Toggle>> PushToggles() const;
	void ShowConsent(const Qorn::RemotePush &consent);
	void UpdatePushAll();
	void UpdateNight();
	void SaveConsent(bool isWritten);
	void OnSaved(bool success);

	/// The push consent from the platform; empty until it has answered.
	std::optional<Qorn::RemotePush> _consent;
	Errand _saving;
};

} // namespace Tavro
