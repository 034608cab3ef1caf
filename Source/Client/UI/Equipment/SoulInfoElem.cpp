#include "SoulInfoElem.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/FitToChildren.h"
#include "Engine/Objects/Component.h"
#include "Rules/Possessions.h"

namespace Tavro {

DESCRIBE(SoulInfoElem, Component, TagBG, Tag, Description, Fit)

void SoulInfoElem::Invalidate(uint64_t soulUid, int level, bool active)
{
	SetActive(active);
	SetText(Tag, Lang("lang.common.level.eng") + std::to_string(level));
	SetText(Description, TavroSkillHelper::GetSkillDesc(soulUid, uint32_t(level)));
	Fill(Fit);
}

void SoulInfoElem::SetActive(bool active)
{
	Owner().Alpha = active ? 1 : .5f;
}

} // namespace Tavro
