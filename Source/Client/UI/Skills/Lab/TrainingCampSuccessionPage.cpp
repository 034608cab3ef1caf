#include "TrainingCampSuccessionPage.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(TrainingCampSuccessionPage, SingleSkillLabPage, Requirements, Material, SuccessionButton, SuccessionAnimator,
         OnClickSuccessionButton)

void TrainingCampSuccessionPage::Invalidate()
{
	RedDotManager::Instance()->UpdateTag(RedDotTag::SkillLabSuccession, TagStatus(false));
	SingleSkillLabPage::Invalidate();
}

void TrainingCampSuccessionPage::GenerateCells()
{
	auto skills = ListSkills(Helper::SortingRuleSkillSuccession);
	std::erase_if(skills, [](const auto &skill) { return !Helper::GetSuccessionMaterial(skill.get()); });
	List(skills);
}

void TrainingCampSuccessionPage::ClearSection()
{
	SetActive(SelectedSkill, false);
	SetActive(Material, false);
	SetActive(GuideText, true);
	SetActive(Requirements, false);
	SetActive(SuccessionButton, false);
}

void TrainingCampSuccessionPage::OnChosen(const Record<DBSkill> &skill)
{
	SetActive(GuideText, false);
	SetActive(Requirements, true);
	SetActive(SuccessionButton, true);
	ShowOwned(SelectedSkill, skill);
	ShowOwned(Material, Helper::GetSuccessionMaterial(skill.get()));
	Material.If([](UI::SkillSlot &slot) { slot.SetEquipped(false); });
	Play(SuccessionAnimator, "successionTarget");
}

void TrainingCampSuccessionPage::OnClickSuccessionButton()
{
	const auto skill = Chosen();
	const auto source = Helper::GetSuccessionMaterial(skill.get());
	if(!source)
		return;
	const auto reply = _succession.Begin<Protocol::ResSkillAccession>([this](const auto &answer) {
		Invalidate();
		ShowResult(answer.Skills(), "lang.skill.succession.success");
	});
	if(!reply)
		return;
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Compose");
	Play(SuccessionAnimator, "successionButton");
	UserManager &user = *UserManager::Instance();
	user.SkillSuccession(user.CharacterId, skill->Dbid(), source->Dbid(), *reply);
}

} // namespace Tavro
