#include "TrainingCampPopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/Managers/ShortCutManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Draws/LaboratoryPopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/TrainingCampComposePage.h"
#include "Client/UI/Skills/Lab/TrainingCampEnhancePage.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Client/UI/Widgets/Effects/TavroConfig.h"

namespace Tavro {

DESCRIBE(TrainingCampPopup, TavroPopup, TabBar, OnCloseButton, OnClickHelpButton, OnClickMoveToLaboratoryButton)

static bool IsFull()
{
	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	return own && int(own->SkillCount()) >= TavroConfig::MaxSkillCount();
}

void TrainingCampPopup::OnCreate()
{
	TavroPopup::OnCreate();
	if(TabBar)
		TabBar->OnToggled = {this, [this](int, TavroToggle &) { ShowCurrency(); }};
	SoundManager::Instance().PlaySound("Snd_UI_Enter_SkillLab");
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::SkillLab);
}

void TrainingCampPopup::OnEnable()
{
	_around.HideNavigation();
	ShowCurrency();
}

void TrainingCampPopup::ShowCurrency()
{
	const bool isReset = TabBar && TabBar->SelectedIndex() == int(TrainingCampPage::Reset);
	_around.ShowCurrency(isReset ? GnbCurrencyType::SkillLabReset : GnbCurrencyType::SkillLab);
}

void TrainingCampPopup::OnHide(const TavroType::FunctionNoParam &callback)
{
	SetSkillCheck();
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	TavroPopup::OnHide(callback);
}

void TrainingCampPopup::Invalidate(TrainingCampPage index)
{
	_selectedIndex = int(index);
	Invalidate();
}

void TrainingCampPopup::Invalidate()
{
	if(TabBar)
		TabBar->SetSelectedIndex(_selectedIndex);
	if(IsFull() && !ShortCutManager::Instance()->IsMoving())
		UIManager::Instance()->ShowDialogPopupWithLangKey("lang.skill.equip.max", "lang.skill.desc.max", {}, true);
}

void TrainingCampPopup::SetEnhancePageSkill(const std::string &dbid)
{
	Owner().Below<TrainingCampEnhancePage>().If([&](TrainingCampEnhancePage &page) { page.ClickCellByDbid(dbid); });
}

void TrainingCampPopup::SetComposePageSkill(const std::string &dbid)
{
	Owner().Below<TrainingCampComposePage>().If([&](TrainingCampComposePage &page) { page.ClickCellByDbid(dbid); });
}

std::string TrainingCampPopup::GetSkillCountText()
{
	const auto own = CombatSettingManager::Instance().MyPartyMemberInfo();
	const std::string text =
	    TavroString::Format("{0} / {1}", own ? std::to_string(own->SkillCount()) : "", TavroConfig::MaxSkillCount());
	return IsFull() ? "<color=#E03F44>" + text + "</color>" : text;
}

void TrainingCampPopup::SetSkillCheck()
{
	if(const auto own = CombatSettingManager::Instance().MyPartyMemberInfo())
		own->SetAllSkillsCheck();
}

void TrainingCampPopup::OnClickHelpButton()
{
	static constexpr Key texts[] = {"lang.laboratory.desc.enhance.info", "lang.laboratory.desc.succession.info",
	                                "lang.laboratory.desc.compose.info", "lang.laboratory.desc.reset.info"};
	if(TabBar && size_t(TabBar->SelectedIndex()) < std::size(texts))
		ShowHelp(texts[TabBar->SelectedIndex()]);
}

void TrainingCampPopup::OnClickMoveToLaboratoryButton()
{
	if(!IsFull()) {
		PopUp<LaboratoryPopup, UILayer::LowerLayer>();
		return Close();
	}
	const auto box =
	    UIManager::Instance()->ShowMessageBoxWithLangKey("lang.skill.equip.max", "lang.skill.ancienttower.desc.max",
	                                                     {this, [this](MessagePopupResult answer) {
		                                                      if(answer == MessagePopupResult::Yes && TabBar)
			                                                      TabBar->SetSelectedIndex(int(TrainingCampPage::Compose));
	                                                      }});
	if(box) {
		box->SetDualButtonLabelKey(0, "lang.common.cancel");
		box->SetDualButtonLabelKey(1, "lang.common.movement");
	}
}

} // namespace Tavro
