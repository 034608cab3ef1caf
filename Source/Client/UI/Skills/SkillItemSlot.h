#pragma once

#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

/// One thing that a boss can do, where a dungeon is described. Without a skill it isn't there.
class SkillItemSlot : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint64_t skillUid);

	Ref<UI::SkillSlot> SkillIcon;
};

} // namespace Tavro
