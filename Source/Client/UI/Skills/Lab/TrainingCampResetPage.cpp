#include "TrainingCampResetPage.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/GenericItemData.h"
#include "Client/UI/Slots/ItemSlot.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Rules/Growth.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(TrainingCampResetPage, SingleSkillLabPage, ReturnItems, ReturnMaterials, ResetSkill, ResetAnimator, OkButton)

void TrainingCampResetPage::GenerateCells()
{
	auto skills = ListSkills(TavroSkillHelper::SortingRuleSkillReset);
	std::erase_if(skills, [](const auto &skill) { return skill->Level() <= 1; });
	List(skills);
}

void TrainingCampResetPage::ClearSection()
{
	SetActive(SelectedSkill, false);
	SetActive(ReturnItems, false);
	SetActive(GuideText, true);
	SetActive(OkButton, false);
}

void TrainingCampResetPage::OnChosen(const Record<DBSkill> &skill)
{
	SetActive(GuideText, false);
	SetActive(ReturnItems, true);
	ShowOwned(SelectedSkill, skill);
	const auto reset = std::make_shared<DBSkill>(*skill);
	reset->SetLevel(1);
	ShowOwned(ResetSkill, reset);
	const auto returned = GetSkillMaterials(TavroSkillHelper::GetAttribute(skill.get()), 1, skill->Level());
	for(size_t i = 0; i < ReturnMaterials.size(); ++i) {
		SetActive(ReturnMaterials[i], i < returned.size());
		if(i < returned.size() && ReturnMaterials[i]) {
			ReturnMaterials[i]->SetItem(returned[i].Uid, int64_t(returned[i].Count));
			ReturnMaterials[i]->EnableDefaultTooltip = true;
		}
	}
	if(const PriceList *price = GetConfigPrice("config.skill.reset"); price && OkButton) {
		SetActive(OkButton, true);
		OkButton->Invalidate(Lang("lang.skill.skillreset"), *price, {this, [this](bool use) { OnClickResetButton(use); }});
	}
	Play(ResetAnimator, "resetTarget");
}

void TrainingCampResetPage::OnClickResetButton(bool use)
{
	const auto skill = Chosen();
	if(!use || !skill || !OkButton->Currencies())
		return;
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Compose");
	UIManager::Instance()->ShowSlotMessageBox(
	    Lang("lang.skill.skillreset"), *OkButton->Currencies(), Lang("lang.skill.desc.skillreset.info", ""),
	    std::make_shared<GenericItemData>(0, SlotDataType::Skill, skill->Dbid(), skill->Uid()),
	    {this, [=, this](MessagePopupResult answer) {
		     if(answer == MessagePopupResult::Yes)
			     Request(skill->Dbid());
	     }});
}

void TrainingCampResetPage::Request(const std::string &skillId)
{
	const auto onSkillReset = [this](const Protocol::ResSkillReset &res) {
		ShowResult(res, "lang.skill.skillreset.result");
		Invalidate();
	};
	UserManager &user = *UserManager::Instance();
	if(const auto reply = _reset.Begin<Protocol::ResSkillReset>(onSkillReset, [] { TavroLog::LogError("Fail to OnSkillReset"); }))
		user.SkillReset(user.CharacterId, skillId, *reply);
}

} // namespace Tavro
