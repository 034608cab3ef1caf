/*
 * Shows the icon of an affix, looked up as a skill, and hides its whole object when the uid is 0
 * or unknown; a tap opens the tooltip popup for the remembered uid.
 */
#include "AffixItemSlot.h"

#include "Client/UI/Instances/AffixTooltipPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(AffixItemSlot, Component, Icon, ShowTooltip, OnClick)

void AffixItemSlot::Invalidate(uint64_t affixUid)
{
	_uid = affixUid;
	const auto *skill = affixUid ? GameDataManager::GetData<GameData::SkillInfoSpec>(affixUid) : nullptr;
	Owner().SetActive(skill);
	if(skill)
		Icon.If([&](TavroImage &icon) { icon.SetIcon(skill->IconName()); });
}

void AffixItemSlot::OnClick()
{
	if(ShowTooltip && _uid)
		PopUp<AffixTooltipPopup>(_uid);
}

} // namespace Tavro
