#include "LaboratoryPopup.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Draws/MileageProgress.h"
#include "Client/UI/Draws/ResearchSuccess.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/Lab/TrainingCampPopup.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(LaboratoryPopup, TavroPopup, ResearchSuccessSection, MileageProgress, ResearchButton, Research10Button,
         ResearchButtonByItem, Research10ButtonByItem, OnClickResearchByItemButton, OnClickResearch10ByItemButton,
         OnClickProbabilityInfoButton, OnClickHelpButton, OnClickMoveToTrainingCampButton, OnCloseButton)

void LaboratoryPopup::OnStart()
{
	SoundManager::Instance().PlaySound("Snd_UI_Enter_KnowledgeTower");
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::AncientTower);
}

void LaboratoryPopup::OnEnable()
{
	_around.HideNavigation().ShowCurrency(GnbCurrencyType::AncientTower);
	_offers.Begin(*this, "tower", [this] { return _isDrawing; });
	// Gems or tickets may have been bought while the shop covered it.
	Invalidate();
}

void LaboratoryPopup::Invalidate()
{
	const auto offer = [this](bool ten, const Ref<CurrencyButton> &paid, const Ref<TavroButton> &byTicket) {
		constexpr DrawTerms TERMS{"item.ticket.ancient_book", "config.skill.gacha", "lang.tower.gacha"};
		TERMS.Offer(ten, paid, byTicket->Owner(), byTicket->ButtonLabel, {this, [=, this] { Research(ten, false); }});
	};
	offer(false, ResearchButton, ResearchButtonByItem);
	offer(true, Research10Button, Research10ButtonByItem);
	Fill(MileageProgress);
}

void LaboratoryPopup::Research(bool ten, bool item)
{
	if(std::exchange(_isDrawing, true))
		return;
	Protocol::ReqSkillGacha request;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	request.SetSerial(ten);
	request.SetUseItem(item);
	const auto end = [this] { _isDrawing = false; };
	_draw.Send(
	    request,
	    [=, this](const Protocol::ResSkillGacha &answer) {
		    Invalidate();
		    RecordList<DBSkill> skills;
		    for(const DBSkill &skill : answer.Skills())
			    skills.push_back(std::make_shared<DBSkill>(skill));
		    ResearchSuccessSection->Invalidate(skills, {this, [=, this] { ShowAcquired(answer, {this, end}); }});
	    },
	    end);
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
	Close();
	Tavro::Open<TrainingCampPopup, UILayer::LowerLayer>();
}

} // namespace Tavro
