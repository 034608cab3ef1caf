#include "SoulElems.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/FitToChildren.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Possessions.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SoulNameElem, Component, GradeSymbol, SoulName)
DESCRIBE(SoulInfoElem, Component, TagBG, Tag, Description, Fit)
DESCRIBE(SoulEquipPassiveElem, Component, SoulName, MainSkillElem, SubSkillElem)
DESCRIBE(SoulStat, Component, Symbol, Title, Value)
DESCRIBE(MythrilBonusElem, Component, BonusText, Desc)
DESCRIBE(PassiveEffectElem, Component, Symbol, Title, Desc)

static void ShowGrade(const Ref<TavroImage> &symbol, SoulGradeType grade)
{
	SetSprite(symbol, TavroString::Format("icon_equipOptionT{0:00}", grade >= 1 && grade <= 4 ? grade + 1 : 1));
}

void SoulNameElem::Invalidate(uint64_t uid)
{
	const auto *soul = GameDataManager::GetData<EquipDragonSoulSpec>(uid);
	if(!soul)
		return Owner().SetActive(false);
	SetText(SoulName, soul->Name());
	ShowGrade(GradeSymbol, soul->SoulGrade());
}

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

void SoulStat::InvalidateMonster(const StatStruct &stat)
{
	Show(stat, GameDataManager::GetData<EquipMonsterSoulSpec>(stat.Uid), {});
}

void SoulStat::InvalidateDragon(const StatStruct &stat)
{
	const auto *soul = GameDataManager::GetData<EquipDragonSoulSpec>(stat.Uid);
	Show(stat, soul, soul ? soul->SoulGrade() : SoulGradeType{});
}

void SoulStat::Show(const StatStruct &stat, bool hasSoul, SoulGradeType grade)
{
	if(!hasSoul || stat.StatType == ST_None)
		return Owner().SetActive(false);
	SetText(Title, TextDataManager::StatToString(stat.StatType));
	SetText(Value, TavroString::NumberFormat(stat.StatFinal));
	ShowGrade(Symbol, grade);
}

void MythrilBonusElem::Invalidate()
{
	const int32_t bonus = UserManager::Instance()->MythrilMiningBonus();
	Owner().SetActive(bonus != 0);
	SetLang(BonusText, "lang.mithril.bonus", bonus);
	SetLang(Desc, "lang.mithril.desc.bonus");
}

void PassiveEffectElem::Invalidate(const std::string &title, const std::string &description, SoulGradeType grade)
{
	SetText(Title, title);
	SetText(Desc, description);
	ShowGrade(Symbol, grade);
}

} // namespace Tavro
