/*
 * Supplies the skill-specific steps of ChoicePopup: drawing a choice, wording the guide text and
 * reporting the result. The plain int that stands for a choice is a SkillAttributeType in all
 * three, so the choices offered must be values of that enum.
 */
#include "SkillAttributeChoicePopup.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SkillAttributeChoicePopup, ChoicePopup)

void SkillAttributeChoicePopup::Draw(BaseSlot &slot, int choice, EquipGradeType grade)
{
	// A slot of another type is left undrawn.
	if(auto *book = dynamic_cast<UI::SkillSlot *>(&slot)) {
		book->SetSkill("", SkillAttributeType(choice), grade);
		book->SetSprite(TavroSpriteHelper::GetSkillElementCategorySpriteInfo(SkillAttributeType(choice)));
		book->SetName(TextDataManager::GetAttributeFilterText(uint32_t(choice)));
	}
}

std::string SkillAttributeChoicePopup::GuideFor(int choice, EquipGradeType grade) const
{
	return Lang("lang.warehouse.desc.choice.skill", TextDataManager::GetSkillGradeText(grade),
	            TextDataManager::GetSkillAttrText(uint32_t(choice)));
}

void SkillAttributeChoicePopup::Report(const OnUse &callback, uint64_t itemUid, int choice) const
{
	callback(itemUid, false, 0, SkillAttributeType(choice), ET_None);
}

} // namespace Tavro
