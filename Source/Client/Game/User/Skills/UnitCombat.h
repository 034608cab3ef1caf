#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Rules/Records.h"

#include <array>

namespace Tavro {

class CombatSetting;
struct EquipInfo;

/// Computes a party member's stats and combat points on the client. Create it, load it and read it in one go.
class UnitCombat {
public:
	/// False for an unknown character; all values are 0 then.
	bool Load(std::string_view characterId);

	int GetLevel() const { return _character ? _character->Level() : 0; }
	uint32_t GetStat(GameData::StatType type) const { return type > 0 && size_t(type) < _stats.size() ? _stats[type] : 0; }
	/// The points that the player has put into a stat.
	uint32_t GetCharacterValue(GameData::StatType type) const;
	uint32_t GetCharacterCombatPoint() const;

	/// The attribute advantage of a loadout's skills against a monster.
	static AttributeRelationType GetAttributeAdvantage(const CombatSetting *setting, uint64_t monsterUid,
	                                                   GameData::DungeonCriteriaType dungeonType, uint64_t stageUid,
	                                                   uint32_t grade);

private:
	void LoadEquips();
	uint32_t CalcStat(GameData::StatType type) const;
	int64_t SumOfEquips(GameData::StatType type) const;

	Record<Protocol::MemberInfo> _member;
	const DBCharacter *_character = nullptr;
	Records<DBSkill> _skillList;
	Records<DBRelic> _relicList;
	Records<DBEquip> _equipList;
	std::vector<std::shared_ptr<const EquipInfo>> _equipInfoList;
	std::array<uint32_t, 10> _stats{};
};

} // namespace Tavro
