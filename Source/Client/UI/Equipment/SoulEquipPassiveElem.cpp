#include "SoulEquipPassiveElem.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/FitToChildren.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Possessions.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SoulEquipPassiveElem, Component, SoulName, MainSkillElem, SubSkillElem)

bool SoulEquipPassiveElem::Invalidate(const Record<DBEquip> &equip)
{
	const EquipSpec *spec = equip ? GetSpec(*equip) : nullptr;
	const auto info = spec ? Equip::LoadSouls(*equip) : nullptr;
	const auto *soul = info ? GameDataManager::GetData<EquipDragonSoulSpec>(equip->SoulUidMain()) : nullptr;
	const auto [main, sub] = !soul                                     ? std::pair<uint64_t, uint64_t>()
	                         : spec->EquipGrade() == EGT_Legendary     ? std::pair(soul->MainSkillUid(), soul->SubSkillUid())
	                         : spec->EquipGrade() == EGT_LegendaryPlus ? std::pair(soul->MainSkill2Uid(), soul->SubSkill2Uid())
	                                                                   : std::pair(info->MainSkillUid, info->SubSkillUid);
	if(!GameDataManager::GetData<SkillInfoSpec>(main)) {
		Owner().SetActive(false);
		return false;
	}
	Fill(SoulName, equip->SoulUidMain());
	Fill(MainSkillElem, main, 1, true);
	Fill(SubSkillElem, sub, 10, UserManager::IsMaxLevel(*equip));
	Fill(Owner().Get<FitToChildren>());
	return true;
}

} // namespace Tavro
