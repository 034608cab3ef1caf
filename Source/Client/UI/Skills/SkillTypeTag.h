#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"
#include "GameLogic/Enums.h"

namespace Tavro {

/// The coloured label of a skill type: active, passive, casting or channeling.
class SkillTypeTag : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint32_t skillType);
	void Invalidate(SkillType skillType) { Invalidate(uint32_t(skillType)); }
	/// Takes the name of the type as in `SkillInfoSpec`.
	void Invalidate(std::string_view skillTypeStr);

	Ref<Image> Background;
	Ref<Label> Caption;
};

} // namespace Tavro
