/*
 * Draws skill books for a price or for tickets and shows what came of it. It shares the terms and
 * the offer watch with the other draw screens but has no animation before the request: a press
 * goes straight to `Research`, and `OnSkillGacha` fills the book section and the reward page on
 * this same screen. `_draw` and these two views together tell whether a draw is still going on.
 */
#include "LaboratoryPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Draws/MileageProgress.h"
#include "Client/UI/Draws/ResearchSuccess.h"
#include "Client/UI/Rewards/ItemAcquirementPage.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(LaboratoryPopup, TavroPopup, ResearchSuccessSection, MileageProgress, MileageRewardPage, ResearchButton,
         Research10Button, ResearchButtonByItem, Research10ButtonByItem, OnClickResearchByItemButton,
         OnClickResearch10ByItemButton, OnClickProbabilityInfoButton, OnClickHelpButton, OnClickMoveToTrainingCampButton,
         OnCloseMileageReward, OnMileageBackKey, OnCloseButton)

void LaboratoryPopup::OnStart()
{
	SoundManager::Instance().PlaySound("Snd_UI_Enter_KnowledgeTower");
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::AncientTower);
}

void LaboratoryPopup::OnEnable()
{
	_around.HideNavigation().ShowCurrency(GnbCurrencyType::AncientTower);
	_offers.Begin(*this, "tower", [this] { return IsDrawing(); });
	// Gems or tickets may have been bought while the shop covered it.
	Invalidate();
}

void LaboratoryPopup::Invalidate()
{
	const auto offer = [this](bool ten, const Ref<CurrencyButton> &paid, const Ref<TavroButton> &byTicket) {
		// The last term keeps the button for ten usable when the data has no price for it.
		constexpr DrawTerms TERMS{"item.ticket.ancient_book", "config.skill.gacha", "lang.tower.gacha", true};
		TERMS.Offer(ten, paid, byTicket->Owner(), byTicket->ButtonLabel, {this, [=, this] { Research(ten, false); }});
	};
	offer(false, ResearchButton, ResearchButtonByItem);
	offer(true, Research10Button, Research10ButtonByItem);
	Fill(MileageProgress);
}

void LaboratoryPopup::Research(bool ten, bool item)
{
	// Without a reply nothing is sent. A failure is only logged: no part of the screen was hidden
	// for the request, so nothing has to be restored.
	const auto reply = _draw.Begin<Protocol::ResSkillGacha>([this](const auto &answer) { OnSkillGacha(answer); },
	                                                        [] { TavroLog::LogError("Fail to OnSkillGacha"); });
	UserManager &user = *UserManager::Instance();
	if(reply)
		user.SkillGacha(user.CharacterId, ten, item, *reply);
}

void LaboratoryPopup::OnSkillGacha(const Protocol::ResSkillGacha &answer)
{
	Invalidate();
	// Opened together with the books, not after them; `OnMileageBackKey` settles which of the two
	// is put away first.
	if(MileageRewardPage && ItemAcquirementPage::HasReward(answer)) {
		MileageRewardPage->Show();
		MileageRewardPage->Invalidate(answer);
	}
	RecordList<DBSkill> skills;
	for(const DBSkill &skill : answer.Skills())
		skills.push_back(std::make_shared<DBSkill>(skill));
	// One book and several use different forms of `Fill`; without books the section is left as it
	// is.
	if(skills.size() == 1)
		Fill(ResearchSuccessSection, skills[0], "");
	else if(!skills.empty())
		Fill(ResearchSuccessSection, skills);
}

bool LaboratoryPopup::IsDrawing() const
{
	const auto isShown = [](const auto &view) { return view && view->Owner().IsActive(); };
	// The request may be long over while its results are still open, and a special offer must not
	// cover them.
	return _draw.IsUnderWay() || isShown(ResearchSuccessSection) || isShown(MileageRewardPage);
}

void LaboratoryPopup::OnCloseMileageReward()
{
	MileageRewardPage.If([](ItemAcquirementPage &page) { page.Hide(); });
}

void LaboratoryPopup::OnMileageBackKey()
{
	// The back key goes to the books as long as they are shown; only after that does it close the
	// reward page.
	if(ResearchSuccessSection && ResearchSuccessSection->Owner().IsActive())
		ResearchSuccessSection->OnClickBackKey();
	else
		OnCloseMileageReward();
}

void LaboratoryPopup::OnCloseButton()
{
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	Close();
}

void LaboratoryPopup::OnClickProbabilityInfoButton()
{
	QornSDKManager::ShowSkillProbabilityInfo();
}

void LaboratoryPopup::OnClickHelpButton()
{
	ShowHelp("lang.knowledge.tower.desc.info");
}

void LaboratoryPopup::OnClickMoveToTrainingCampButton()
{
	// This screen makes way before the next one opens in the lower layer.
	Close();
	PopUp<TrainingCampPopup, UILayer::LowerLayer>();
}

} // namespace Tavro
