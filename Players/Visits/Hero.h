#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// Arrives with a hero one grade below a new appearance, with talents of both kinds, spare points, a dragon-soul sword and a
/// soul-forged cloak.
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
		DBSchema::DBEquip &sword = *player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.dragon.weapon.7"));
		sword.SetSoulUid1(UidOf("equip_dragon_soul.ice.2"));
		sword.SetSubStat1("ST_Crit");
		sword.SetSubStat1Value(48);
		character.SetWeaponId(sword.Dbid());
		character.SetCloakId(player.Server.Game.Gifts.AddEquip(hero, UidOf("equip.warrior.forged.cloak.8"))->Dbid());
	});
	player.GoTo(SceneType::Character);
}

} // namespace Tavro
