#include "CombatStatusInfoPopup.h"

#include "Client/Game/User/Skills/UnitCombat.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

using namespace GameData;

DESCRIBE(CombatStatusInfoPopup, TavroPopup)

static constexpr StatType heroStats[] = {ST_AttackPower, ST_Defence,    ST_MaxHP, ST_AttackSpeed, ST_Crit,
                                         ST_CritDmg,     ST_Resilience, ST_Hit,   ST_Evasion};
static constexpr StatType monsterStats[] = {ST_AttackPower, ST_Defence,    ST_MaxHP, ST_AttackSpeed,
                                            ST_Crit,        ST_Resilience, ST_Hit,   ST_Evasion};


void CombatStatusInfoPopup::Invalidate(const DBCharacter *character)
{
	UnitCombat combat;
	if(!character || StatCells.size() < std::size(heroStats) || !combat.Load(character->Dbid()))
		return Close();
}

void CombatStatusInfoPopup::Invalidate(const MonsterInfoSpec *monsterSpec, uint32_t level)
{
	if(!monsterSpec || StatCells.size() < std::size(heroStats))
		return Close();
}

} // namespace Tavro
