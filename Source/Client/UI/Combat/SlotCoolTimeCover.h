#pragma once

#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Slots/SlotCover.h"

namespace Tavro {

/// Shows a skill's remaining cooldown as a fraction and in seconds. Times are in milliseconds.
class SlotCoolTimeCover : public SlotCover {
public:
	void Describe(Description &d) override;

	void Clear() override;
	void ClearCoolTime() { SetCoolTime(0, 0); }
	void SetCoolTime(float remainedCoolTime, float totalCoolTime);

	Ref<Label> CoolTimeText;
};

/// A skill that may have to cool down first.
class SkillCoolTimeSlot : public UI::SkillSlot {
public:
	void Describe(Description &d) override;
	void SetCoolTime(float remained, float total);
	void ClearCoolTime() { SetCoolTime(0, 0); }

	Ref<SlotCoolTimeCover> CoolTimeCover;
};

} // namespace Tavro
