#pragma once

#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

/// A skill slot drawn as a book, with a cover in the colour of the grade.
class SkillBookSlot : public UI::SkillSlot {
public:
	void Describe(Description &d) override;

	/// A book's cover does not show the attribute.
	void SetSkillAttribute(GameData::SkillAttributeType attribute) override { AttributeType = attribute; }
	void SetSkillGrade(GameData::EquipGradeType grade) override;
};

} // namespace Tavro
