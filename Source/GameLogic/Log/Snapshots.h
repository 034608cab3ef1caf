#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/Log/Record.h"
#include "GameLogic/Position.h"

#include <nlohmann/json_fwd.hpp>

namespace Tavro {

struct IGameDataBridge;

/// The base of every snapshot: which object it was taken from.
struct TavroSharedObject : TavroSerializable {
	/// The id by which the object, its skills and its effects are looked up.
	ObjectId objectId;
	/// The server's id of the character, item or slot; empty for objects without one.
	std::string dbId;
	/// Its record in the game data.
	uint64_t uid = 0;

	void Fields(auto &a)
	{
		FIELD(objectId);
		FIELD(dbId);
		FIELD(uid);
	}
};

struct SharedSkill : TavroSharedObject {};

/// One continuous effect on a unit.
struct SharedSkillEffectInst : TavroSharedObject {
	/// Milliseconds.
	uint64_t DurationRemain = 0;
	/// Not serialized: 0 in a snapshot from the server.
	uint32_t VisiblePriority = 0;
	uint32_t StackCount = 0;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		a(DurationRemain);
		a(StackCount);
	}
};

/// What a view needs to draw a unit without the simulation.
struct SharedUnit : TavroSharedObject {
	Tavro::UnitState UnitState = Tavro::UnitState::None;
	uint32_t Level = 0;
	/// Where it started the stage, and where it is now.
	TavroPosition InitialPosition, Position, Direction;
	int64_t CurHP = 0, MaxHP = 0, CurBarrier = 0, CurMana = 0, MaxMana = 0;
	TavroList<SharedSkill> Skills;
	int32_t CurSkillIndex = 0;
	TavroList<SharedSkillEffectInst> ContinuousList;

	virtual ~SharedUnit() = default;
	virtual std::string GetName(const IGameDataBridge &) const { return {}; }
	bool IsLive() const { return MaxHP >= 1 && CurHP >= 1; }
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		a(UnitState);
		a(InitialPosition);
		a(Position);
		a(Level);
		a(CurHP);
		a(MaxHP);
		a(CurBarrier);
		a(CurMana);
		a(MaxMana);
		a(CurSkillIndex);
		a(Skills);
		a(ContinuousList);
	}
};

struct SharedCharacter : SharedUnit {
	int32_t Grade = 0;
	bool IsNpc = false;

	std::string GetName(const IGameDataBridge &bridge) const override;
	void Fields(auto &a)
	{
		SharedUnit::Fields(a);
		a(Grade);
		a(IsNpc);
	}
};

struct SharedMonster : SharedUnit {
	int32_t Grade = 0;
	bool IsNpc = false;

	std::string GetName(const IGameDataBridge &bridge) const override;
};

/// A character of the other side of an arena.
struct SharedCharacterArena : SharedMonster {
	std::string GetName(const IGameDataBridge &bridge) const override;
	void Fields(auto &a)
	{
		SharedMonster::Fields(a);
		a(Grade);
		a(IsNpc);
	}
};

struct SharedStructure : SharedUnit {
	std::string GetName(const IGameDataBridge &) const override { return "Affix"; }
};

struct SharedStage : TavroSharedObject {
	TavroList<SharedMonster> SharedMonsters;
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		a(SharedMonsters);
	}
};

/// A running fight as it stands after a step.
struct SharedInstance : TavroSharedObject {
	DungeonState State = DungeonState::None;
	/// The party, in the dungeon's order.
	TavroList<SharedCharacter> SharedCharacters;
	std::shared_ptr<SharedStage> CurStage;

	virtual ~SharedInstance() = default;
	virtual SharedInstanceCategory GetClassType() const = 0;
	virtual const SharedUnit *GetUnit(const ObjectId &unitId) const;
	virtual const TavroList<SharedMonster> *GetMonsters() const { return nullptr; }
	/// Empty without a stage.
	ObjectId GetStageId() const { return CurStage ? CurStage->objectId : ObjectId(); }
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		a(State);
		a(SharedCharacters);
	}

	/// An empty snapshot of a category; none for an unknown category.
	static std::shared_ptr<SharedInstance> Create(SharedInstanceCategory category);
	/// Writes the category, then the record.
	void Serialize(PacketWriter &out) const;
	bool DeSerialize(PacketReader &in);
};

struct SharedDungeon : SharedInstance {
	/// Invisible carriers of affixes and party buffs. They are not serialized.
	TavroList<SharedStructure> SharedStructures;
	TavroUlongList AffixList, PartyBuffList;
	int32_t CurStageIndex = 0;
	bool IsChallenging = false;
	uint32_t ChallengeCount = 0;

	SharedInstanceCategory GetClassType() const override { return SharedInstanceCategory::Dungeon; }
	const SharedUnit *GetUnit(const ObjectId &unitId) const override;
	const TavroList<SharedMonster> *GetMonsters() const override { return CurStage ? &CurStage->SharedMonsters : nullptr; }
	void Fields(auto &a)
	{
		SharedInstance::Fields(a);
		a(AffixList);
		a(PartyBuffList);
		a(CurStageIndex);
		a(CurStage);
		a(IsChallenging);
		a(ChallengeCount);
	}
};

struct SharedArena : SharedInstance {
	TavroList<SharedCharacterArena> SharedEnemies;
	uint64_t CurCombatTick = 0;
	uint32_t SuddenDeathCount = 0;

	SharedInstanceCategory GetClassType() const override { return SharedInstanceCategory::Arena; }
	const SharedUnit *GetUnit(const ObjectId &unitId) const override;
	void Fields(auto &a)
	{
		SharedInstance::Fields(a);
		a(CurStage);
		a(SharedEnemies);
		a(CurCombatTick);
		a(SuddenDeathCount);
	}
};

struct SharedRiftCharacter : TavroSharedObject {
	std::string characterId, nickname;
	/// Total damage to the boss.
	uint64_t damage = 0;
	uint32_t tryCount = 0;
	bool isChallenging = false;

	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(characterId);
		FIELD(nickname);
		FIELD(damage);
		FIELD(tryCount);
		FIELD(isChallenging);
	}
};

/// A rift: one boss that the members of a party fight at the same time, each in a dungeon of their own.
struct SharedRift : TavroSharedObject {
	std::string dungeonId;
	uint64_t dungeonUid = 0, stageUid = 0;
	uint32_t level = 0, grade = 0;
	/// Epoch milliseconds.
	uint64_t startTimestamp = 0, endTimestamp = 0;
	int64_t maxHp = 0, curHp = 0;
	TavroList<SharedRiftCharacter> characters;

	void RecordDamage(std::string_view characterId, int64_t damage);
	void RecordHeal(int64_t heal);
	void JoinRiftChallenge(std::string_view characterId);
	void CompleteRiftChallenge(std::string_view characterId);
	/// A copy without the ids of the base.
	std::shared_ptr<SharedRift> Clone() const;
	nlohmann::ordered_json ToJson() const;
	void Fields(auto &a)
	{
		TavroSharedObject::Fields(a);
		FIELD(dungeonId);
		FIELD(dungeonUid);
		FIELD(stageUid);
		FIELD(level);
		FIELD(grade);
		FIELD(startTimestamp);
		FIELD(endTimestamp);
		FIELD(maxHp);
		FIELD(curHp);
		FIELD(characters);
	}

private:
	SharedRiftCharacter *Find(std::string_view characterId, std::string_view caller);
};

} // namespace Tavro
