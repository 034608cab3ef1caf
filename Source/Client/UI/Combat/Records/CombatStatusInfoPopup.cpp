#include "CombatStatusInfoPopup.h"

#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/UI/Character/CharacterStatCell.h"
#include "Client/UI/Screens/Fill.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(CombatStatusInfoPopup, TavroPopup, StatCells)

static constexpr StatType heroStats[] = {ST_AttackPower, ST_Defence,    ST_MaxHP, ST_AttackSpeed, ST_Crit,
                                         ST_CritDmg,     ST_Resilience, ST_Hit,   ST_Evasion};
static constexpr StatType monsterStats[] = {ST_AttackPower, ST_Defence,    ST_MaxHP, ST_AttackSpeed,
                                            ST_Crit,        ST_Resilience, ST_Hit,   ST_Evasion};

static void FillCells(const std::vector<Ref<CharacterStatCell>> &cells, std::span<const StatType> stats, auto &...whose)
{
	for(size_t i = 0; i < cells.size(); ++i) {
		SetActive(cells[i], i < stats.size());
		if(i < stats.size())
			Fill(cells[i], stats[i], whose...);
	}
}

void CombatStatusInfoPopup::Invalidate(const DBCharacter *character)
{
	UnitCombat combat;
	if(!character || StatCells.size() < std::size(heroStats) || !combat.Load(character->Dbid()))
		return Close();
	FillCells(StatCells, heroStats, combat);
}

void CombatStatusInfoPopup::Invalidate(const MonsterInfoSpec *monsterSpec, uint32_t level, float gradeMod)
{
	if(!monsterSpec || StatCells.size() < std::size(heroStats))
		return Close();
	FillCells(StatCells, monsterStats, *monsterSpec, level, gradeMod);
}

} // namespace Tavro
