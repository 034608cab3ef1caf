#pragma once

#include "Rules/Records.h"

namespace Tavro {

/// The copies that a character fights with. Of two of a kind, a later one counts when it is better in its level or, failing
/// that, in its grade.
Records<DBSchema::DBSkill> GetChosenSkills(const DBSchema::DBCharacterSetting &loadout, const Records<DBSchema::DBSkill> &skills);
Records<DBSchema::DBRelic> GetChosenRelics(const DBSchema::DBCharacterSetting &loadout, const Records<DBSchema::DBRelic> &relics);

/// The combat points of a character, from its chosen skills and relics, its equipment and its collection book.
uint32_t GetCombatPoint(const DBSchema::DBCharacter &character, const Records<DBSchema::DBSkill> &skills,
                        const Records<DBSchema::DBRelic> &relics, const Records<DBSchema::DBEquip> &equips,
                        const Records<DBSchema::DBAlmanacCollection> &almanac);

} // namespace Tavro
