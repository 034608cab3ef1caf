#include "GameSettingPopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Settings/GameSystemInfoSection.h"
#include "Client/UI/Settings/GameSystemSettingSection.h"

namespace Tavro {

DESCRIBE(GameSettingPopup, TavroPopup, SystemTab, InformationTab, SystemSection, InformationSection, OnTabSystemSetting,
         OnTabInformation)

void GameSettingPopup::Invalidate()
{
	SetOn(SystemTab, true);
	SetOn(InformationTab, false);
	OnTabSystemSetting(true);
}

void GameSettingPopup::OnTabSystemSetting(bool on)
{
	if(!on)
		return;
	SetActive(SystemSection, true);
	SetActive(InformationSection, false);
	Fill(SystemSection);
}

void GameSettingPopup::OnTabInformation(bool on)
{
	if(!on)
		return;
	SetActive(SystemSection, false);
	SetActive(InformationSection, true);
	Fill(InformationSection);
}

} // namespace Tavro
