#include "SlotCoolTimeCover.h"

namespace Tavro {

DESCRIBE(SlotCoolTimeCover, SlotCover, CoolTimeText)
DESCRIBE(SkillCoolTimeSlot, UI::SkillSlot, CoolTimeCover)

void SlotCoolTimeCover::Clear()
{
	SlotCover::Clear();
	ClearCoolTime();
}

void SlotCoolTimeCover::SetCoolTime(float remainedCoolTime, float totalCoolTime)
{
	const float remained = totalCoolTime > 0 ? remainedCoolTime : 0, ratio = totalCoolTime > 0 ? remained / totalCoolTime : 0;
	CoolTimeText.If([=](Label &label) {
		label.SetText(TavroString::Format("{0:f1}", remained * .001f));
		label.SetEnabled(remained > 0);
	});
	Cover.If([=](TavroImage &cover) { cover.Amount = ratio; });
	ShowCover(ratio > 0);
}

void SkillCoolTimeSlot::SetCoolTime(float remained, float total)
{
	CoolTimeCover.If([=](SlotCoolTimeCover &cover) { cover.SetCoolTime(remained, total); });
}

} // namespace Tavro
