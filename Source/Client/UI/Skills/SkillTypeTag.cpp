/*
 * Fills a small tag with the text and colour that TextDataManager gives for a skill type; the
 * string overload only turns the name into that number first.
 */
#include "SkillTypeTag.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(SkillTypeTag, Component, Background, Caption)

void SkillTypeTag::Invalidate(uint32_t skillType)
{
	SetText(Caption, TextDataManager::GetSkillTypeText(skillType));
	SetColor(Background, TextDataManager::GetSkillTypeColor(skillType));
}

void SkillTypeTag::Invalidate(std::string_view skillTypeStr)
{
	Invalidate(TavroSkillHelper::GetSkillType(skillTypeStr));
}

} // namespace Tavro
