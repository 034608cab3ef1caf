#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"
#include "GameLogic/Enums.h"

namespace Tavro {

/// Says on a colour of its own whether a skill is struck at once, cast, channelled or always at work.
class SkillTypeTag : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint32_t skillType);
	void Invalidate(SkillType skillType) { Invalidate(uint32_t(skillType)); }
	/// As the data spells it.
	void Invalidate(std::string_view skillTypeStr);

	Ref<Image> Background;
	Ref<Label> Caption;
};

} // namespace Tavro
