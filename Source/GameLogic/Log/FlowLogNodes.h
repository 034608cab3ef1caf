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

/// Entering combat or finishing a stage; what the units do at that moment hangs below.
struct StageLogNode : Is<StageLogNode, CombatLogNodeType::Stage> {
	uint64_t StageUid = 0;
	void Fields(auto &a) { a(StageUid); }
};

struct ExplorationLogNode : Is<ExplorationLogNode, CombatLogNodeType::Exploration> {};

/// The tutorial stopped the fight here to explain something.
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

/// What another member of a rift party dealt since the last time.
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

/// One step of a fight: the state it ran in, the tree of what happened and how things stood afterwards.
/// It owns the memory of its nodes, so whoever keeps a node keeps the step.
struct DungeonLogNode : LogNode {
	/// The state that the step ran in; the snapshot has the one after it.
	Tavro::DungeonState DungeonState = Tavro::DungeonState::None;
	Tavro::CombatLogNode *CombatLogNode = nullptr;
	std::shared_ptr<Tavro::SharedInstance> SharedInstance;
	/// A stage challenge of the adventure is running.
	bool IsChallenging = false;
	Tavro::PauseLogNode *PauseLogNode = nullptr;

	NodeArena Arena;
	/// Whether the nodes keep the figures behind their results.
	bool RecordDetails = false;
	/// The snapshot as it travels. A server never reads its own snapshots, so it writes them down at once instead
	/// of building records.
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
	/// Keeps a copy of the bytes for as long as the step lives.
	void SetEncodedInstance(std::span<const uint8_t> bytes);
	void UpdateDungeonState(Tavro::DungeonState state) { DungeonState = state; }
	/// A tick after a tick that saw something hangs below it; anything else takes the place of what was there.
	void SetCombatLog(Tavro::CombatLogNode *node);
	void SetRoot();
	ObjectId DungeonId() const { return SharedInstance ? SharedInstance->objectId : ObjectId(); }
	ObjectId CurStageId() const { return SharedInstance ? SharedInstance->GetStageId() : ObjectId(); }

	void Serialize(PacketWriter &out) const;
	/// False when the peer says that there is no record. Throws a PacketError when the frame makes no sense.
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
