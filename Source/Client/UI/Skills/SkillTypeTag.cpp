#include "SkillTypeTag.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(SkillTypeTag, Component, Background, Caption)

void SkillTypeTag::Invalidate(SkillType skillType)
{
	SetText(Caption, TextDataManager::GetSkillTypeText(uint32_t(skillType)));
	SetColor(Background, TextDataManager::GetSkillTypeColor(uint32_t(skillType)));
}

void SkillTypeTag::Invalidate(std::string_view skillTypeStr)
{
	Invalidate(TavroSkillHelper::GetSkillType(skillTypeStr));
}

} // namespace Tavro
