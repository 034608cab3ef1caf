#pragma once

#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/Game/User/Records.h"
#include "GameLogic/Log/Snapshots.h"
#include "Utils/Uid.h"

namespace Tavro {

class ArenaUnitView;
class UnitHpView;
class UnitModelView;

/// Everything that screens ask about a unit by its id: the id of its object in the fight, or the one of a party member's
/// character, who may not be in the fight yet. An unknown id gives null or 0, unless noted.
class UnitReference {
public:
	static const SharedUnit *GetUnit(const ObjectId &unitId);
	/// The server's id of the character behind it.
	static std::string GetDbId(const ObjectId &unitId);
	static Record<DBCharacter> GetPartyMember(const ObjectId &unitId);
	static bool IsValid(const ObjectId &unitId) { return GetPartyMember(unitId) || GetUnit(unitId); }
	static bool IsAlive(const ObjectId &unitId);

	static std::string GetUnitName(const ObjectId &unitId);
	static uint32_t GetUnitLevel(const ObjectId &unitId);
	/// Keys of its model and its portrait.
	static std::string GetUnitModel(const ObjectId &unitId);
	static std::string GetUnitPortrait(const ObjectId &unitId);
	static const GameData::ArtModelInfoSpec *GetCharacterModelSpec(uint64_t uid, uint32_t grade);
	static std::string GetCharacterModelName(uint64_t uid, uint32_t grade);
	static std::string GetCharacterPortraitName(uint64_t uid, uint32_t grade);
	static std::string GetCharacterLobbyModelName(uint64_t uid, uint32_t grade);
	static const GameData::ArtModelInfoSpec *GetMonsterModelSpec(uint64_t uid);
	static std::string GetMonsterModelName(uint64_t uid);
	static std::string GetMonsterPortraitName(uint64_t uid);

	/// 1 for a unit without an attack range.
	static float GetUnitAttackRange(const ObjectId &unitId);
	// -1 for an unknown unit.
	static int64_t GetCurHp(const ObjectId &unitId);
	static int64_t GetMaxHp(const ObjectId &unitId);
	static int64_t GetCurMana(const ObjectId &unitId);
	static int64_t GetMaxMana(const ObjectId &unitId);
	static int64_t GetBarrier(const ObjectId &unitId);

	static bool IsCharacter(const ObjectId &unitId);
	/// True for the arena's opponents too.
	static bool IsMonster(const ObjectId &unitId);
	static bool IsBossMonster(const ObjectId &unitId);
	/// The strongest element of a monster and the next one, from 1 (fire) to 6 (shadow).
	static int GetAttributeType(uint64_t uid, int &subAttributeType);
	static int GetAttributeType(const ObjectId &unitId, int &subAttributeType);
	static GameData::ClassType GetClassType(uint64_t uid);
	static GameData::ClassType GetClassType(const ObjectId &unitId);
	static GameData::ClassType GetClassTypeWithUidString(std::string_view uidString) { return GetClassType(UidOf(uidString)); }
	static const SharedSkill *GetUnitSkill(const ObjectId &unitId, const ObjectId &skillId);

	// The view that shows the unit.
	static Ref<UnitModelView> GetUnitModelView(const ObjectId &unitId);
	static Ref<UnitHpView> GetUnitHpView(const ObjectId &unitId);
	static Ref<ArenaUnitView> GetArenaUnitView(const ObjectId &unitId);
};

} // namespace Tavro
