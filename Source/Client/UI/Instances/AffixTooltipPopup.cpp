/*
 * Fills the popup with the name and description of the skill that stands for the affix.
 */
#include "AffixTooltipPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(AffixTooltipPopup, Component, AffixItem, Title, Desc)

void AffixTooltipPopup::Invalidate(uint64_t uid)
{
	const auto *skill = GameDataManager::GetData<GameData::SkillInfoSpec>(uid);
	if(!skill)
		return ClosePopupOf(*this);
	AffixItem.If([=](AffixItemSlot &slot) {
		slot.Invalidate(uid);
		// The slot is part of the tooltip already, so it must not open another.
		slot.ShowTooltip = false;
	});
	SetText(Title, skill->Name());
	SetText(Desc, TavroSkillHelper::GetSkillDesc(uid, 1));
}

} // namespace Tavro
