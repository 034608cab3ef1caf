/*
 * Shows the skill at index 0 of the player's own loadout, with a touch sign during step 1 only.
 * `Init` starts the steps over and hides the sign.
 */
#include "GuideAssistanceUi.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(GuideAssistanceUi, Component, StepIndex)
DESCRIBE(TutorialSkillGuideUi, GuideAssistanceUi, SkillSlot, TouchGuide)

void TutorialSkillGuideUi::Init()
{
	GuideAssistanceUi::Init();
	SetActive(TouchGuide, false);
	const std::shared_ptr<CombatSetting> setting = CombatSettingManager::Instance().GetMyCombatSetting();
	if(setting)
		SkillSlot.If([&](UI::SkillSlot &slot) { slot.SetDbSkill(setting->GetSkill(0), false); });
}

void TutorialSkillGuideUi::NextStep()
{
	// Counts first, as the sign depends on the new step: the first call gives 1 and shows it, the
	// second gives 2 and hides it.
	GuideAssistanceUi::NextStep();
	SetActive(TouchGuide, StepIndex == 1);
}

} // namespace Tavro
