#include "SoulStat.h"

#include "Client/UI/Equipment/SoulNameElem.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Objects/Component.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Possessions.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SoulStat, Component, Symbol, Title, Value)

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
	ShowSoulGrade(Symbol, grade);
}

} // namespace Tavro
