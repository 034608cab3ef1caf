#include "CharacterStatCell.h"

#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/FitToChildren.h"
#include "GameLogic/Formulas.h"
#include "GameLogic/Units/Monster.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CharacterStatCell, Component, Icon, Title, Value, SubPoint, Description, Fitter)

void CharacterStatCell::Invalidate(StatType statType, const UnitCombat &unitInfo)
{
	Show(statType, uint32_t(unitInfo.GetLevel()), unitInfo.GetStat(statType));
}

void CharacterStatCell::Invalidate(StatType statType, const MonsterInfoSpec &monsterSpec, uint32_t level, float gradeMod)
{
	const int factor = TextDataManager::GetMonsterSpecMax(statType);
	Show(statType, level, Monster::GetStat(statType, monsterSpec, level, factor, gradeMod));
}

void CharacterStatCell::Show(StatType statType, uint32_t level, int64_t value)
{
	SetIcon(Icon, StatHelper::GetIcon(statType));
	SetText(Title, TextDataManager::StatToString(statType));
	SetText(Description, TextDataManager::StatDescToString(statType));
	SetText(Value, TavroString::NumberFormat(value));
	ShowStatRate(statType, level, uint32_t(value));
	Fill(Fitter);
}

void CharacterStatCell::ShowStatRate(StatType statType, uint32_t level, uint32_t statValue)
{
	static constexpr struct {
		StatType stat;
		float (*chance)(uint32_t, int64_t);
		const char *key;
	} RATES[] = {{ST_Hit, UnitStatHelper::GetHitProb, "lang.character.stat.accuracy.rate"},
	             {ST_Evasion, UnitStatHelper::GetEvasionProb, "lang.character.stat.evasion.rate"},
	             {ST_Crit, UnitStatHelper::GetCritProb, "lang.character.stat.critical.rate"},
	             {ST_Resilience, UnitStatHelper::GetResilienceProb, "lang.character.stat.resilience.rate"},
	             {ST_CritDmg, UnitStatHelper::GetCritDmgPercent, "lang.character.stat.critical.damage.rate"}};
	for(const auto &[stat, chance, key] : RATES)
		if(stat == statType)
			return SetLang(SubPoint, key, UnitStatHelper::GetFormattedProb(chance(level, statValue) * 100));
	SetText(SubPoint, "");
}

} // namespace Tavro
