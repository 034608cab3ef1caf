#pragma once

#include "GameLogic/GameDataTypes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>

namespace Tavro::DBSchema {
class DBEquip;
}

namespace Tavro {

struct SharedEquipInfo;

/// One stat line of a piece of equipment.
struct StatStruct {
	uint64_t Uid = 0;
	GameData::StatType StatType = {};
	uint32_t StatValue = 0, StatPerLevel = 0;
	int64_t StatFinal = 0;

	bool IsSame(const StatStruct &other) const
	{
		return StatType == other.StatType && StatFinal == other.StatFinal && StatPerLevel == other.StatPerLevel;
	}
};

/// What a piece of equipment does: its stat lines, one sub line for each soul, and up to two passive skills.
struct EquipInfo {
	std::array<StatStruct, 2> MainStats;
	std::array<StatStruct, 4> SubStats;
	/// The second works only at the highest level.
	uint64_t MainSkillUid = 0, SubSkillUid = 0;

	bool IsSame(const EquipInfo &other) const;
};

/// A piece of equipment that a character wears. The screens use the same formulas for pieces in the bag.
struct Equip {
	std::string DbId;
	const GameData::EquipSpec *Spec = nullptr;
	uint32_t Level = 0, MaxLevel = 0;
	EquipInfo Info;

	bool IsMaxLevel() const { return Level == MaxLevel; }
	/// The grade of the table record, an EquipGradeType.
	uint32_t Grade() const;
	/// None when the data has no such item. By uid alone it has level 0 and no stat lines.
	static std::shared_ptr<Equip> Create(uint64_t uid);
	static std::shared_ptr<Equip> Create(const DBSchema::DBEquip &record);
	static std::shared_ptr<Equip> Create(const SharedEquipInfo &record);

	/// The item's stat lines: those in the player's record, or else those of its souls in the game data.
	static std::unique_ptr<EquipInfo> LoadSouls(const DBSchema::DBEquip &record);
	static std::unique_ptr<EquipInfo> LoadSouls(const SharedEquipInfo &record);
	static std::unique_ptr<EquipInfo> LoadSouls(uint64_t equipUid, uint32_t level);
	/// A line's value at a level. CalcStatValue is for lines of the game data, CalcStatValue2 for those of the player's record.
	static int64_t CalcStatValue(const StatStruct &line, GameData::ClassType classType, uint32_t level);
	static int64_t CalcStatValue2(const StatStruct &line, GameData::ClassType classType, uint32_t level);
	static bool IsBetterEquip(const DBSchema::DBEquip *current, const DBSchema::DBEquip *equip);
};

} // namespace Tavro
