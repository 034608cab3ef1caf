/*
 * Fills the two lists with one fighter each in Awake; a second call would add both again.
 */
#include "TavroCombatTest.h"

namespace Tavro {

static GameData::CharacterInfoSpec MakeFighter(uint64_t uid, const std::string &name, GameData::RoleType role)
{
	GameData::CharacterInfoSpec fighter;
	fighter.SetUid(uid);
	fighter.SetName(name);
	fighter.SetCharName(name);
	fighter.SetPortrait(name);
	// The name also forms both model keys: "Ostrin" gives "Characters.Ostrin".
	fighter.SetModelName("Characters." + name);
	fighter.SetCombatModel("Characters." + name);
	fighter.SetRoleType(role);
	return fighter;
}

void TavroCombatTest::Awake()
{
	CharacterList.push_back(MakeFighter(1, "Ostrin", GameData::RT_Tanker));
	MonsterList.push_back(MakeFighter(100, "Velgar", GameData::RT_Dealer));
}

} // namespace Tavro
