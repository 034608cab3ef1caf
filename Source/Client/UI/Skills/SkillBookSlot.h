#pragma once

#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

/// A skill as the book that teaches it, bound in the colour of its grade.
class SkillBookSlot : public UI::SkillSlot {
public:
	void Describe(Description &d) override;

	/// A book's cover does not show the attribute.
	void SetSkillAttribute(GameData::SkillAttributeType attribute) override { AttributeType = attribute; }
	void SetSkillGrade(GameData::EquipGradeType grade) override;
};

} // namespace Tavro
