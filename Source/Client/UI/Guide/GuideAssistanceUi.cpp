#include "GuideAssistanceUi.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"

namespace Tavro {

DESCRIBE(GuideAssistanceUi, Component, StepIndex)
DESCRIBE(TutorialSkillGuideUi, GuideAssistanceUi, SkillSlot, TouchGuide)

void TutorialSkillGuideUi::Init()
{
	GuideAssistanceUi::Init();
	TouchGuide.If([](Object &hint) { hint.SetActive(false); });
	const std::shared_ptr<CombatSetting> setting = CombatSettingManager::Instance().GetMyCombatSetting();
	if(setting)
		SkillSlot.If([&](UI::SkillSlot &slot) { slot.SetDbSkill(setting->GetSkill(0), false); });
}

void TutorialSkillGuideUi::NextStep()
{
	GuideAssistanceUi::NextStep();
	TouchGuide.If([this](Object &hint) { hint.SetActive(StepIndex == 1); });
}

} // namespace Tavro
