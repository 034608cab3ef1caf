/*
 * Builds binding stones from a database record or a shared record and works out what they give: a
 * stat that grows with the level, and a passive skill that may be bound to a place or a monster.
 * Both Create overloads go through Load, which finds the spec by uid and reads the bindings from
 * its JSON text. GetPassiveUid later compares these bindings with the dungeon's current state, so
 * its answer can change from stage to stage.
 */
#include "GameLogic/Units/BindingStone.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Log/Members.h"
#include "GameLogic/Units/Monster.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroJson.h"

#include <nlohmann/json.hpp>

namespace Tavro {

static std::shared_ptr<BindingStone> Load(uint64_t uid, uint32_t level, std::string_view failure)
{
	const auto *spec = GameDataManager::GetData<GameData::BindingStoneInfoSpec>(uid);
	if(!spec) {
		TavroCombatLog::LogError(CombatLogCategory::None, failure);
		return nullptr;
	}
	auto stone = std::make_shared<BindingStone>(BindingStone{uid, spec, level});
	// Without conditions the stone stays unbound, and GetPassiveUid gives its passive everywhere.
	if(spec->PassiveConditions().empty())
		return stone;
	try {
		const TavroJson::Json json = TavroJson::DeserializeObject(spec->PassiveConditions());
		const auto text = [&json](std::string_view key) { return TavroJson::ParseString(json, key).value_or(""); };
		// A missing key becomes 0, which stands for no binding in GetPassiveUid.
		const auto uidOf = [](const std::string &key) { return key.empty() ? 0 : UidOf(key); };
		stone->DungeonType = TavroEnum::ParseEnum<DungeonType>(text("dungeonType"));
		stone->AreaType = TavroEnum::ParseEnum<GameData::AreaType>(text("areaType"));
		stone->MonsterGroupUid = uidOf(text("groupUid"));
		stone->MonsterUid = uidOf(text("monsterUid"));
	}
	catch(const std::exception &) {
		// The stone is still returned: bindings read before the exception stay, the others keep
		// their defaults.
		TavroCombatLog::LogError(CombatLogCategory::None, "Invalid BindingStone Condition Json : [{0}]", uid);
	}
	return stone;
}

std::shared_ptr<BindingStone> BindingStone::Create(const DBSchema::DBBindingStone &record)
{
	return Load(record.uid(), uint32_t(record.level()), "failed to load dbBindingStone");
}

std::shared_ptr<BindingStone> BindingStone::Create(const SharedBindingStone &record)
{
	return Load(record.uid, record.level, "failed to load sBindingStone");
}

GameData::StatType BindingStone::StatType() const
{
	return StatOrNone(Spec->StatType());
}

int64_t BindingStone::GetStat() const
{
	// Level 1 gives the plain value, and so does level 0, where `Level - 1` would wrap around. A
	// value of 10 with 3 per level gives 22 at level 5.
	return Spec->StatValue() + Spec->StatPerLevel() * (Level ? Level - 1 : 0);
}

uint64_t BindingStone::GetPassiveUid(const Dungeon &dungeon) const
{
	// One matching binding is enough, even if the others don't match.
	if((DungeonType != DungeonType::None && DungeonType == dungeon.DungeonType) || (AreaType && AreaType == dungeon.AreaType))
		return Spec->PassiveSkillUid();
	bool isBound = DungeonType != DungeonType::None || AreaType;
	const Stage *stage = dungeon.CurStage();
	// Only the first unit of the current stage is compared, and only if it is a Monster.
	if(const auto *monster =
	       stage && !stage->MonsterList.empty() ? dynamic_cast<const Monster *>(stage->MonsterList[0].get()) : nullptr) {
		if((MonsterGroupUid && MonsterGroupUid == monster->GroupUid()) || (MonsterUid && MonsterUid == monster->Uid))
			return Spec->PassiveSkillUid();
		// Monster bindings count only when there was a monster to compare, so on their own they
		// don't withhold the passive before that.
		isBound |= MonsterGroupUid || MonsterUid;
	}
	return isBound ? 0 : Spec->PassiveSkillUid();
}

} // namespace Tavro
