#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"

#include <memory>

namespace Tavro::DBSchema {
class DBBindingStone;
}

namespace Tavro {

class Dungeon;
struct SharedBindingStone;

/// A binding stone of a character. It raises a stat and gives a passive skill in some places or against some monsters.
struct BindingStone {
	uint64_t Uid = 0;
	const GameData::BindingStoneInfoSpec *Spec = nullptr;
	uint32_t Level = 0;
	/// Where the skill works: one match is enough. Without any of these values it works everywhere.
	Tavro::DungeonType DungeonType = Tavro::DungeonType::None;
	GameData::AreaType AreaType = {};
	uint64_t MonsterGroupUid = 0, MonsterUid = 0;

	/// None when the data has no such stone.
	static std::shared_ptr<BindingStone> Create(const DBSchema::DBBindingStone &record);
	static std::shared_ptr<BindingStone> Create(const SharedBindingStone &record);
	GameData::StatType StatType() const;
	int64_t GetStat() const;
	/// The skill that applies to the dungeon's present stage, or 0.
	uint64_t GetPassiveUid(const Dungeon &dungeon) const;
};

} // namespace Tavro
