/*
 * Draws the cover for the grade on top of what the base slot does.
 */
#include "SkillBookSlot.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(SkillBookSlot, UI::SkillSlot)

void SkillBookSlot::SetSkillGrade(GameData::EquipGradeType grade)
{
	UI::SkillSlot::SetSkillGrade(grade);
	// Two grades share a cover: values 3 and 4 both give skillFrameBookT02.
	if(grade != GameData::EGT_None)
		Tavro::SetSprite(SkillGradeImage, "skillFrameBookT0" + std::to_string((grade + 1) / 2));
}

} // namespace Tavro
