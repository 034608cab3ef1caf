#include "HallOfBindingPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Binding/BindingCubeSection.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "Client/UI/Widgets/Buttons/TaggedTabButton.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(HallOfBindingSection, DrawSection, OnRateInfo, OnInfo, OnSKillLab)
DESCRIBE(HallOfBindingPopup, Component, BindingSection, CubeSection, BindingToggle, CubeToggle)

void HallOfBindingSection::OnEnable()
{
	_around.ShowCurrency(GnbCurrencyType::HallOfBinding);
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::HallOfBinding);
	Invalidate();
}

void HallOfBindingSection::Request(bool ten, bool item)
{
	Send<Protocol::ReqBindingstoneGacha>(UserManager::Instance()->CharacterId, ten, item,
	                                     &Protocol::ResBindingstoneGacha::bindingstones);
}

void HallOfBindingSection::OnRateInfo()
{
	QornSDKManager::ShowBindingStoneProbabilityInfo();
}

void HallOfBindingSection::OnInfo()
{
	ShowHelp("lang.hall_of_binding.desc.info");
}

void HallOfBindingSection::OnSKillLab()
{
	PopUp<TrainingCampPopup, UILayer::LowerLayer>();
}

void HallOfBindingPopup::OnEnable()
{
	_around.HideNavigation();
	SoundManager::Instance().PlaySound("Snd_UI_Enter_SkillLab");
}

void HallOfBindingPopup::Invalidate()
{
	BindingToggle->Invalidate(Lang("lang.territory.halls_of_binding.name"), nullptr, {this, [this](bool on) { OnTabHall(on); }});
	CubeToggle->Invalidate(Lang("lang.territory.binding_cube.name"), nullptr, {this, [this](bool on) { OnTabBox(on); }});
	BindingToggle->SetIsOnWithoutNotify(true);
	OnTabHall(true);
}

// Hide the old tab before showing the new one: otherwise it would reset the new tab's currencies in the top bar.

void HallOfBindingPopup::OnTabHall(bool on)
{
	if(!on)
		return;
	SetActive(CubeSection, false);
	SetActive(BindingSection, true);
}

void HallOfBindingPopup::OnTabBox(bool on)
{
	if(!on)
		return;
	SetActive(BindingSection, false);
	SetActive(CubeSection, true);
	Fill(CubeSection);
}

} // namespace Tavro
