#pragma once

#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

/// A boss skill in a dungeon description. Hidden without a skill.
class SkillItemSlot : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint64_t skillUid);

	Ref<UI::SkillSlot> SkillIcon;
};

} // namespace Tavro
