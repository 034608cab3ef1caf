#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class GameSystemInfoSection;
class GameSystemSettingSection;
class Toggle;

/// The settings of a player who is signed in: one tab for the device and the notices, one for the account.
class GameSettingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnTabSystemSetting(bool on);
	void OnTabInformation(bool on);

	Ref<Toggle> SystemTab, InformationTab;
	Ref<GameSystemSettingSection> SystemSection;
	Ref<GameSystemInfoSection> InformationSection;
};

} // namespace Tavro
