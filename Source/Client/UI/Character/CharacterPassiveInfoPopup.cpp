#include "CharacterPassiveInfoPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Equipment/MythrilBonusElem.h"
#include "Client/UI/Equipment/SoulEquipPassiveElem.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Skills/SkillScrollItem.h"
#include "Rules/Possessions.h"
#include "Rules/Talents.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CharacterPassiveInfoPopup, TavroPopup, SoulEffectNone, PassiveNone, ExpertNone, MythrilBonus, SoulPassiveElem,
         PassiveElem, ExpertElem)

void CharacterPassiveInfoPopup::Invalidate()
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!character)
		return Close();
	if(!GameDataManager::GetData<CharacterInfoSpec>(character->Uid())) {
		ShowNothing();
		return TavroLog::LogError("Cannot load CharacterInfoSpec for {0}", character->Uid());
	}
	AddSoulEffects();
	_passives.Rebuild(PassiveElem, GetGradePassives(*character),
	                  [](SkillScrollItem &row, uint64_t uid) { row.Invalidate(uid, 0); });
	_talents.Rebuild(ExpertElem, GetExpertTalents(*character),
	                 [](SkillScrollItem &row, const ExpertTalent &talent) { row.InvalidateWithLevel(talent.Uid, talent.Level); });
	SetActive(PassiveNone, _passives.empty());
	SetActive(ExpertNone, _talents.empty());
}

void CharacterPassiveInfoPopup::ShowNothing()
{
	_souls.Clear(SoulPassiveElem);
	_passives.Clear(PassiveElem);
	_talents.Clear(ExpertElem);
	SetActive(MythrilBonus, false);
	for(const Ref<Object> &hint : {SoulEffectNone, PassiveNone, ExpertNone})
		SetActive(hint, true);
}

void CharacterPassiveInfoPopup::AddSoulEffects()
{
	Fill(MythrilBonus);
	_souls.Clear(SoulPassiveElem);
	bool hasAny = false;
	for(const EquipType type : {ET_Weapon, ET_Armor, ET_Helmet, ET_Gauntlet, ET_Boots, ET_Cloak}) {
		const Record<DBEquip> equip = UserManager::Instance()->GetCurrentEquipForSlot(type);
		const EquipSpec *spec = equip ? GetSpec(*equip) : nullptr;
		if(spec && (spec->EquipSoulType() == EquipSoulType_Soul || spec->EquipSoulType() == EquipSoulType_InGameSoul))
			_souls.Add(SoulPassiveElem).If([&](SoulEquipPassiveElem &row) { hasAny |= row.Invalidate(equip); });
	}
	SetActive(SoulEffectNone, !hasAny);
}

} // namespace Tavro
