#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"
#include "GameLogic/Units/Deck.h"

#include <memory>
#include <string>
#include <vector>

namespace Tavro {

struct BindingStone;
class Character;
class Dungeon;
struct Equip;
struct SharedAlmanacStat;
struct SharedCharInfo;
class Unit;

/// A piece of data that a dungeon asks its host to fetch before a stage.
struct RequestParam {
	RedisRequestType RequestType = RedisRequestType::None;
	std::string RequestKey;
};

/// The host of a fight: the combat server, or the client for fights on the device. A dungeon asks it for units, decks and
/// equipment and tells it results; it never touches a network, a database or a screen itself. All calls come from inside
/// the dungeon's step. Answers to results must wait until that step has returned.
struct ICombatBridge {
	virtual ~ICombatBridge() = default;

	/// The room's id.
	virtual std::string Id() = 0;
	/// Asks the host to destroy the finished dungeon. The dungeon calls it in every step until the host does.
	virtual void DoDestroy(int32_t reason) = 0;

	// Units and their equipment

	virtual std::vector<std::shared_ptr<Unit>> CreateUnitList(Dungeon &dungeon) = 0;
	/// Called before a stage begins, when the party may still change.
	virtual void UpdateUnitList(Dungeon &) {}
	virtual std::shared_ptr<Skill> CreateSkill(Character &owner, uint64_t skillBaseUid) = 0;
	virtual std::shared_ptr<Skill> CreateSkillFromItem(Character &, uint64_t /*skillItemBaseUid*/) { return nullptr; }
	/// Each of these may return null: the unit then keeps its deck.
	virtual std::unique_ptr<Deck> GetPersonalDeck(Unit &owner) = 0;
	virtual std::unique_ptr<Deck> GetCoPartyDeck(Unit &owner) = 0;
	virtual std::unique_ptr<Deck> GetSoloPartyDeck(const std::string &ownerId, Unit &unit) = 0;
	virtual std::unique_ptr<Deck> GetSoloOffenseDeck(const std::string &ownerId, Unit &unit) = 0;
	virtual std::unique_ptr<Deck> GetSoloDefenceDeck(const std::string & /*ownerId*/, const std::string & /*targetId*/, Unit &)
	{
		return nullptr;
	}
	virtual std::shared_ptr<Equip> CreateEquip(Character &owner, const std::string &equipDbId) = 0;
	virtual std::vector<std::shared_ptr<BindingStone>> GetBindingStones(Character &owner) = 0;
	virtual std::shared_ptr<SharedAlmanacStat> GetAlmanacStat(Character &owner) = 0;
	virtual std::shared_ptr<SharedCharInfo> GetCharInfo(const std::string &characterId) = 0;

	// Results

	virtual void StageFinish(const std::string &characterId, uint64_t stageUid, bool stageResult) = 0;
	virtual void ChallengeFinish(const std::string &characterId, uint64_t stageUid, bool stageResult) = 0;
	virtual void InstanceDungeonFinish(const std::string &characterId, GameData::DungeonCriteriaType dungeonType,
	                                   const std::string &dungeonId, uint64_t dungeonUid, uint64_t stageUid,
	                                   bool stageResult) = 0;
	virtual void WorldBossFinish(const std::string &bossKey, const std::string &characterId, int64_t totalDamage,
	                             bool stageResult) = 0;
	virtual void WorldBossDamage(const std::string &dungeonKey, const std::string &characterId, int64_t damage) = 0;
	virtual void WorldBossDead(const std::string &dayNum) = 0;
	virtual void RiftFinish(const std::string &dungeonKey, const std::string &dungeonId, const std::string &characterId,
	                        int64_t totalDamage, bool stageResult) = 0;
	virtual void RiftDead(const std::string &dungeonId, const std::string &characterId) = 0;
	virtual void ArenaFinish(const std::string &dungeonKey, const std::string &characterId, const std::string &targetId,
	                         const std::string &winnerId) = 0;

	// Data that a dungeon waits for

	/// Starts to fetch data. False when that is impossible.
	virtual bool RequestData(const std::string & /*characterId*/, const std::vector<RequestParam> &, const char * /*callback*/)
	{
		return true;
	}
	bool RequestData(const std::string &characterId, const RequestParam &param, const char *callback)
	{
		return RequestData(characterId, std::vector{param}, callback);
	}
	virtual bool IsRequestCompleted() { return true; }

	// Notices

	virtual bool UpdateUnit() { return true; }
	/// A companion, or nobody, took the place of a unit that left.
	virtual void CachedUpdateUnit(Unit * /*joinUnit*/, const ObjectId & /*leaveUnitObjectId*/) {}
	virtual void DungeonStateWaitLog(const std::string & /*dungeonState*/) {}
	virtual void CheckNoConnectionHunting(DungeonState, bool /*isChallenging*/) {}
	virtual bool Test_BoolValue() { return false; }
	virtual int32_t Test_IntValue() { return 0; }
};

} // namespace Tavro
