#include "GuideAssistanceUi.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"

namespace Tavro {

DESCRIBE(GuideAssistanceUi, Component, StepIndex)
DESCRIBE(TutorialSkillGuideUi, GuideAssistanceUi, SkillSlot, TouchGuide)

void TutorialSkillGuideUi::Init()
{
	GuideAssistanceUi::Init();
	TouchGuide.If([](Object &hint) { hint.SetActive(false); });
	const std::shared_ptr<CombatSetting> setting = CombatSettingManager::Instance().GetMyCombatSetting();
	const Record<DBSkill> skill = setting ? setting->GetSkill(0) : nullptr;
	SkillSlot.If([&](TavroImage &slot) { slot.SetIcon(skill ? TavroSkillHelper::GetSkillIcon(skill->Uid()) : ""); });
}

void TutorialSkillGuideUi::NextStep()
{
	GuideAssistanceUi::NextStep();
	TouchGuide.If([this](Object &hint) { hint.SetActive(StepIndex == 1); });
}

} // namespace Tavro
