#pragma once

#include "GameLogic/Log/CombatLogNode.h"
#include "GameLogic/Log/Snapshots.h"

namespace Tavro {

struct TickLogNode : Is<TickLogNode, CombatLogNodeType::Tick> {
	/// Length of the step in milliseconds.
	uint64_t DeltaTime = 0;
	TavroStringList UnitIdList;

	void AddUnit(const ObjectId &unit) { UnitIdList.push_back(unit); }
	void Fields(auto &a)
	{
		a(DeltaTime);
		a(UnitIdList);
	}
};

/// The begin of combat or the end of a stage, with what the units do at that moment as children.
struct StageLogNode : Is<StageLogNode, CombatLogNodeType::Stage> {
	uint64_t StageUid = 0;
	void Fields(auto &a) { a(StageUid); }
};

struct ExplorationLogNode : Is<ExplorationLogNode, CombatLogNodeType::Exploration> {};

/// The tutorial paused the fight after this step to explain something.
struct PauseLogNode : Is<PauseLogNode, CombatLogNodeType::Pause> {
	uint64_t NextGuideUid = 0;
	void Fields(auto &a) { a(NextGuideUid); }
};

struct PartyMemberDungeonEnterLogNode : Is<PartyMemberDungeonEnterLogNode, CombatLogNodeType::PartyMemberDungeonEnter> {
	std::string Nickname;
	void Fields(auto &a) { a.Utf8(Nickname); }
};

struct UnitMovingLogNode : Is<UnitMovingLogNode, CombatLogNodeType::Moving> {
	ObjectId ActorId, TargetId;
	TavroPosition Position;
	void Fields(auto &a)
	{
		a(ActorId);
		a(TargetId);
		a(Position);
	}
};

/// The damage that another member of a rift dealt since the last such node.
struct CumulativeDamageLogNode : Is<CumulativeDamageLogNode, CombatLogNodeType::CumulativeDamage> {
	std::string DBId;
	int64_t Damage = 0;
	void Fields(auto &a)
	{
		a(DBId);
		a(Damage);
	}
};

struct DieLogNode : Is<DieLogNode, CombatLogNodeType::Die> {
	ObjectId DeadUnitId;
	void Fields(auto &a) { a(DeadUnitId); }
};

/// One step of a fight: the dungeon's state, the tree of what happened, and a snapshot of the situation afterwards. It owns the
/// memory of its nodes, so keep the step for as long as you use one of them.
struct DungeonLogNode : LogNode {
	/// The state in which the step began. The snapshot has the state after the step.
	Tavro::DungeonState DungeonState = Tavro::DungeonState::None;
	Tavro::CombatLogNode *CombatLogNode = nullptr;
	std::shared_ptr<Tavro::SharedInstance> SharedInstance;
	/// A stage challenge of the adventure is running.
	bool IsChallenging = false;
	Tavro::PauseLogNode *PauseLogNode = nullptr;

	NodeArena Arena;
	/// Whether nodes store detail lines, which show how their results were calculated.
	bool RecordDetails = false;
	/// The serialized snapshot. A server doesn't read its own snapshots, so it serializes them at once and leaves SharedInstance
	/// empty.
	std::span<const uint8_t> EncodedInstance;

	explicit DungeonLogNode(Tavro::DungeonState state = Tavro::DungeonState::None) : DungeonState(state) {}

	template <class T> T &Make()
	{
		T &node = *new (Arena.Allocate(sizeof(T))) T;
		node.CurTick = CurTick;
		node.DungeonLogNode = this;
		Arena.Adopt(node);
		return node;
	}
	/// Copies the bytes into the memory of the step.
	void SetEncodedInstance(std::span<const uint8_t> bytes);
	void UpdateDungeonState(Tavro::DungeonState state) { DungeonState = state; }
	/// Sets the root of the tree. When the root is a tick with children, a further tick becomes its child instead.
	void SetCombatLog(Tavro::CombatLogNode *node);
	void SetRoot();
	ObjectId DungeonId() const { return SharedInstance ? SharedInstance->objectId : ObjectId(); }
	ObjectId CurStageId() const { return SharedInstance ? SharedInstance->GetStageId() : ObjectId(); }

	void Serialize(PacketWriter &out) const;
	/// False when the stream marks the record as absent. Throws a PacketError for invalid data.
	bool DeSerialize(PacketReader &in);
};

struct ArenaLogNode : LogNode {};

template <class T> T &CombatLogNode::Make()
{
	return DungeonLogNode->Make<T>();
}
inline bool CombatLogNode::IsRecordingDetails() const
{
	return DungeonLogNode && DungeonLogNode->RecordDetails;
}

} // namespace Tavro
