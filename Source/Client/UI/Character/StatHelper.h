#pragma once

#include "Rules/Characters.h"
#include "Rules/Growth.h"
#include "Utils/TavroString.h"

namespace Tavro {

/// Look-ups about stats and talent points. Nothing is cached, so a reload of the tables needs no reset here.
class StatHelper {
public:
	/// The amount that one talent point adds to a stat.
	static uint32_t CommonStatPoint(GameData::StatType type) { return GetTalentStat(type); }
	/// The talent points spent on a stat.
	static uint32_t GetCharacterValue(GameData::StatType type, const DBSchema::DBCharacter &character)
	{
		return uint32_t(GetTalentPoints(character, type));
	}
	static uint32_t GetBaseStat(GameData::StatType type, const DBSchema::DBCharacter &character)
	{
		return Tavro::GetBaseStat(character, type);
	}
	/// The class word in data keys, such as "warrior".
	static std::string ClassToSymbol(GameData::ClassType type) { return std::string(TavroString::GetClassKeyword(type)); }
	/// The icon name of a stat.
	static std::string GetIcon(GameData::StatType type)
	{
		static constexpr const char *ICONS[] = {
		    nullptr,      "common_maxhp",   "common_attackspeed", "common_attackpower", "common_defence",
		    "common_hit", "common_evasion", "common_crit",        "common_resilience",  "common_critdamage"};
		return size_t(type) < std::size(ICONS) && ICONS[type] ? ICONS[type] : "skill_11000015";
	}
	/// Like `GetIcon`, but with the default icon for attack speed, which takes no points.
	static std::string GetCardIcon(GameData::StatType type)
	{
		return GetIcon(type == GameData::ST_AttackSpeed ? GameData::ST_None : type);
	}
};

} // namespace Tavro
