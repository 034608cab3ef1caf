#pragma once

#include "EndToEnd/Veteran.h"

namespace Tavro {

/// One grade short of new looks, with talents of both kinds, points for more, and a dragon's sword in his hand.
inline void ArriveSeasoned(Veteran &player, int grade = 5)
{
	player.Arrive([&](StandIn::Hero &hero) {
		DBSchema::DBCharacter &character = *hero.State.MutableCharacter();
		character.SetGrade(grade);
		character.SetCommonTalentPoint(2);
		character.SetSTMaxHP(14);
		character.SetSTAttackPower(22);
		character.SetSTDefence(8);
		character.SetSTCrit(6);
		for(const char *habit : {"grudge", "hide", "grudge"})
			character.AddExpertTalents(UidOf("skill.warrior.habit.", habit));
		character.SetWeaponId(player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.dragon.weapon.7"))->Dbid());
	});
	player.GoTo(SceneType::Character);
}

} // namespace Tavro
