/*
 * Looks the skill up to decide whether its object is visible, then hands the uid to the slot.
 */
#include "SkillItemSlot.h"

namespace Tavro {

DESCRIBE(SkillItemSlot, Component, SkillIcon)

void SkillItemSlot::Invalidate(uint64_t skillUid)
{
	Owner().SetActive(TavroSkillHelper::GetSkillInfo(skillUid));
	SkillIcon.If([=](UI::SkillSlot &slot) { slot.SetBossSkill(skillUid); });
}

} // namespace Tavro
