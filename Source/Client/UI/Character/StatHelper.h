#pragma once

#include "Rules/Characters.h"
#include "Rules/Growth.h"
#include "Utils/TavroString.h"

namespace Tavro {

/// What screens ask about stat points. Nothing is kept, so the answers are those of the tables that are loaded now.
class StatHelper {
public:
	/// What one point adds.
	static uint32_t CommonStatPoint(GameData::StatType type) { return GetTalentStat(type); }
	/// The points that a stat has got.
	static uint32_t GetCharacterValue(GameData::StatType type, const DBSchema::DBCharacter &character)
	{
		return uint32_t(GetTalentPoints(character, type));
	}
	static uint32_t GetBaseStat(GameData::StatType type, const DBSchema::DBCharacter &character)
	{
		return Tavro::GetBaseStat(character, type);
	}
	/// As the keys of the data spell it: "warrior".
	static std::string ClassToSymbol(GameData::ClassType type) { return std::string(TavroString::GetClassKeyword(type)); }
	/// The name of a stat's picture.
	static std::string GetIcon(GameData::StatType type)
	{
		static constexpr const char *ICONS[] = {
		    nullptr,      "common_maxhp",   "common_attackspeed", "common_attackpower", "common_defence",
		    "common_hit", "common_evasion", "common_crit",        "common_resilience",  "common_critdamage"};
		return size_t(type) < std::size(ICONS) && ICONS[type] ? ICONS[type] : "skill_11000015";
	}
	/// Cards have pictures only of the stats that take points.
	static std::string GetCardIcon(GameData::StatType type)
	{
		return GetIcon(type == GameData::ST_AttackSpeed ? GameData::ST_None : type);
	}
};

} // namespace Tavro
