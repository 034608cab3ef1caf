/*
 * Lists the skills that have a succession material, shows the chosen one beside that material and
 * requests the succession. GenerateCells filters the list, ClearSection and OnChosen switch the
 * detail objects off and on, and OnClickSuccessionButton sends the request. The material isn't
 * stored: GetSuccessionMaterial is called again wherever it is needed. A successful answer goes
 * through Invalidate, which refreshes the page and clears the red dot, before the result is shown.
 */
#include "TrainingCampSuccessionPage.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

using Helper = TavroSkillHelper;

DESCRIBE(TrainingCampSuccessionPage, SingleSkillLabPage, Requirements, Material, SuccessionButton, SuccessionAnimator,
         OnClickSuccessionButton, OnClickDisabledSuccessionButton)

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
	const auto source = Helper::GetSuccessionMaterial(skill.get());
	// The button turns non-interactable if the material is gone since the list was built.
	SetInteractable(SuccessionButton, bool(source));
	ShowOwned(Material, source);
	Material.If([](UI::SkillSlot &slot) { slot.SetEquipped(false); });
	Play(SuccessionAnimator, "successionTarget");
}

void TrainingCampSuccessionPage::OnClickSuccessionButton()
{
	const auto skill = Chosen();
	const auto source = Helper::GetSuccessionMaterial(skill.get());
	// Looked up anew, so without a material at the time of the click nothing is sent.
	if(!source)
		return;
	const auto onSkillSuccession = [this](const Protocol::ResSkillAccession &answer) {
		Invalidate();
		ShowResult(answer.Skills(), "lang.skill.succession.success");
	};
	const auto reply = _succession.Begin<Protocol::ResSkillAccession>(onSkillSuccession,
	                                                                  [] { TavroLog::LogError("Fail to OnSkillSuccession"); });
	// Begin comes before sound, animation and request: without a reply object the click has no
	// visible effect.
	if(!reply)
		return;
	SoundManager::Instance().PlaySound("Snd_UI_Skill_Compose");
	Play(SuccessionAnimator, "successionButton");
	UserManager &user = *UserManager::Instance();
	user.SkillSuccession(user.CharacterId, skill->Dbid(), source->Dbid(), *reply);
}

void TrainingCampSuccessionPage::OnClickDisabledSuccessionButton()
{
	Toast("lang.toast.enhance.scroll.lack");
}

} // namespace Tavro
