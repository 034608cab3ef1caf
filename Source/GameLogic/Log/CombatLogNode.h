#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/Log/NodeArena.h"
#include "GameLogic/Log/Record.h"
#include "Utils/Format.h"

#include <memory>
#include <span>

namespace Tavro {

struct CombatLogData;
struct DungeonLogNode;
struct IGameDataBridge;

/// All kinds of nodes: the number in packets, the name and the class.
#define COMBAT_LOG_NODES(X)                                                                                                      \
	X(11, Stage, StageLogNode)                                                                                                   \
	X(12, Tick, TickLogNode)                                                                                                     \
	X(13, Moving, UnitMovingLogNode)                                                                                             \
	X(14, Exploration, ExplorationLogNode)                                                                                       \
	X(15, Pause, PauseLogNode)                                                                                                   \
	X(50, PartyMemberDungeonEnter, PartyMemberDungeonEnterLogNode)                                                               \
	X(51, CumulativeDamage, CumulativeDamageLogNode)                                                                             \
	X(100, SkillAction, SkillActionLogNode)                                                                                      \
	X(110, SkillEvent, SkillEventLogNode)                                                                                        \
	X(120, SkillPassive, SkillPassiveLogNode)                                                                                    \
	X(130, SkillInvokeAction, SkillInvokeActionLogNode)                                                                          \
	X(140, SkillActionCancelCasting, CancelCastingLogNode)                                                                       \
	X(150, SkillActionCompleteCasting, CompleteCastingLogNode)                                                                   \
	X(160, SkillActionChannelingTick, ChannelingTickLogNode)                                                                     \
	X(180, RelicSkillAction, RelicActionLogNode)                                                                                 \
	X(200, Damage, DamageSkillCompLogNode)                                                                                       \
	X(210, Heal, HealSkillCompLogNode)                                                                                           \
	X(220, Dispel, DispelSkillCompLogNode)                                                                                       \
	X(230, Interrupt, InterruptSkillCompLogNode)                                                                                 \
	X(240, AddMana, AddManaSkillCompLogNode)                                                                                     \
	X(241, RestoreMana, RestoreManaSkillCompLogNode)                                                                             \
	X(242, ConsumeMana, ConsumeManaSkillCompLogNode)                                                                             \
	X(243, AbsorbMana, AbsorbManaSkillCompLogNode)                                                                               \
	X(244, RestoreNextMana, RestoreNextManaSkillCompLogNode)                                                                     \
	X(245, DecreaseManaCost, DecreaseManaCostSkillCompLogNode)                                                                   \
	X(250, ChangeCurHPSelf, ChangeCurHPPercentSelfLogNode)                                                                       \
	X(280, Summon, SummonLogNode)                                                                                                \
	X(300, AddContinuous, AddContinuousLogNode)                                                                                  \
	X(310, RemoveContinuous, RemoveContinuousLogNode)                                                                            \
	X(320, AbsorbContinuous, AbsorbContinuousSkillCompLogNode)                                                                   \
	X(350, ChangeContinuousDuration, ChangeContinuousDurationLogNode)                                                            \
	X(400, PassiveSkillComp, PassiveSkillCompLogNode)                                                                            \
	X(410, AbsorbDamage, AbsorbDamageLogNode)                                                                                    \
	X(420, MezPassive, MezPassiveSkillCompLogNode)                                                                               \
	X(430, SaveFromDeath, SaveFromDeathPassiveSkillCompLogNode)                                                                  \
	X(450, TransferDamage, TransferDamagePassiveSkillCompLogNode)                                                                \
	X(451, ConvertToTrueDamage, ConvertToTrueDamagePassiveSkillCompLogNode)                                                      \
	X(452, Vampiric, VampiricPassiveSkillCompLogNode)                                                                            \
	X(453, ReflectDamage, ReflectDamagePassiveSkillCompLogNode)                                                                  \
	X(460, BarrierPassive, BarrierPassiveSkillCompLogNode)                                                                       \
	X(500, Die, DieLogNode)

enum class CombatLogNodeType : int32_t {
	None = 0,
	Dungeon = 10,
#define MEMBER(Value, Name, Class) Name = Value,
	COMBAT_LOG_NODES(MEMBER)
#undef MEMBER
};

/// The position of a kind in the list above. Each node stores it, so that As<T>() is one bit test.
constexpr int PlaceOfKind(CombatLogNodeType type)
{
	constexpr CombatLogNodeType types[] = {
#define TYPE(Value, Name, Class) CombatLogNodeType::Name,
	    COMBAT_LOG_NODES(TYPE)
#undef TYPE
	};
	int kind = 0;
	for(CombatLogNodeType one : types) {
		if(one == type)
			return kind;
		++kind;
	}
	return -1;
}
/// A mask with the bits of all kinds whose class is T or derived from it.
template <class T> constexpr uint64_t KindsOf();

/// The base of every record of the log.
struct LogNode : TavroSerializable {
	/// Server-adjusted epoch milliseconds. The client plays a step one second after this.
	uint64_t CurTick = 0;

	void Fields(auto &a) { a(CurTick); }
};

/// The children of a node, in the memory of its step. Iterate by index where children may be added meanwhile.
class NodeList {
public:
	size_t size() const { return _size; }
	bool empty() const { return !_size; }
	CombatLogNode *operator[](size_t i) const { return _nodes[i]; }
	CombatLogNode *const *begin() const { return _nodes; }
	CombatLogNode *const *end() const { return _nodes + _size; }
	void clear() { _size = 0; }
	void push_back(NodeArena &arena, CombatLogNode *node);

private:
	CombatLogNode **_nodes = nullptr;
	uint32_t _size = 0, _capacity = 0;
};

/// The log of a step is a tree: the root is the tick, its children are the actions of the units, and the results of an action are
/// below it. The simulation reads it too: formulas, conditions and effects search a result's parents for its hit or action.
///
/// Nodes are in the memory of their step. Create them with `step.Make<DieLogNode>()`, or `node.Make<...>()` for the same step. To
/// keep a node, keep its step: `std::shared_ptr<CombatLogNode>(step, node)`.
class CombatLogNode : public LogNode {
public:
	CombatLogNode() : LastLog(this) {}
	CombatLogNode(const CombatLogNode &) = delete;
	CombatLogNode &operator=(const CombatLogNode &) = delete;
	virtual ~CombatLogNode() = default;

	CombatLogNode *Parent = nullptr;
	/// The last child, or the node itself while it has none.
	CombatLogNode *LastLog;
	/// The step in which the node was made.
	Tavro::DungeonLogNode *DungeonLogNode = nullptr;
	NodeList Childs;
	/// How many targets the component under this node was applied to.
	int32_t TargetCount = 0;

	CombatLogNodeType GetClassType() const { return _type; }
	/// The node as a T when it is one, or one derived from it.
	template <class T> T *As() { return KindsOf<T>() >> _kind & 1 ? static_cast<T *>(this) : nullptr; }
	template <class T> const T *As() const { return const_cast<CombatLogNode *>(this)->As<T>(); }
	/// Makes a node in the same step. The caller adds it to the tree.
	template <class T> T &Make();

	void AddChild(CombatLogNode &child);
	/// Sets the parent without making the node its child, so that the node can search its parents.
	void SetParent(CombatLogNode *parent) { Parent = parent; }
	void Clear() { Childs.clear(); }
	size_t ChildCount() const { return Childs.size(); }
	/// Sets the step and the parents in the whole tree, which are not serialized.
	void SetRoot(Tavro::DungeonLogNode &step);

	/// The topmost nodes of a kind, at most ten levels down; nothing below a match is searched.
	template <class T> void GetCombatLogNodesInChildren(std::vector<T *> &nodes, int32_t depth = 0)
	{
		if(depth > 10)
			return;
		if(T *match = As<T>())
			return nodes.push_back(match);
		for(CombatLogNode *child : Childs)
			if(child && child != this)
				child->GetCombatLogNodesInChildren(nodes, depth + 1);
	}
	/// The nearest ancestor of a kind, this node included.
	template <class T> T *GetCombatLogNodesInParents()
	{
		for(CombatLogNode *node = this; node; node = node->Parent)
			if(T *match = node->As<T>())
				return match;
		return nullptr;
	}

	/// The rows of the combat log viewer for this node and then its children. `index` is the number of the first row, and is
	/// increased by their count.
	std::vector<CombatLogData> GetLogs(const IGameDataBridge &bridge, int32_t &index) const;
	void GetLog(const IGameDataBridge &bridge, int32_t &index, std::vector<CombatLogData> &rows) const;

	/// Appends a detail line that explains a result. Does nothing unless the step records details.
	template <class... A> void AddDetailLog(std::string_view format, const A &...args)
	{
		if(IsRecordingDetails())
			AddDetail(format, std::array<FormatArg, sizeof...(A)>{FormatArg(args)...});
	}
	std::string GetDetailLog() const { return _details ? *_details : std::string(); }
	bool IsRecordingDetails() const;

	/// Writes the whole tree: for each node its type and children first, then its own fields.
	void Serialize(PacketWriter &out) const;
	/// Reads a node with its subtree; null when the stream marks it as absent.
	static CombatLogNode *DeSerializeStatic(struct NodeReader &in);
	/// An empty node of a kind; none for a kind that is never serialized.
	static CombatLogNode *Create(CombatLogNodeType type, Tavro::DungeonLogNode &step);

	void Fields(auto &) {}

protected:
	virtual void WriteFields(struct NodeWriter &out) const = 0;
	virtual void ReadFields(struct NodeReader &in) = 0;

	CombatLogNodeType _type = CombatLogNodeType::None;
	uint8_t _kind = 0;

private:
	friend class NodeArena;
	void AddDetail(std::string_view format, std::span<const FormatArg> args);

	std::unique_ptr<std::string> _details;
	CombatLogNode *_nextInArena = nullptr;
};

/// A record writer that also writes fields that are nodes.
struct NodeWriter : RecordWriter {
	using RecordWriter::operator();
	template <std::derived_from<CombatLogNode> T> void operator()(T *const &node)
	{
		if(node)
			node->Serialize(Out);
		else
			Out.Write(int32_t(0));
	}
};
struct NodeReader : RecordReader {
	Tavro::DungeonLogNode &Step;
	/// Limited, so that a peer can't overflow the stack with nested nodes.
	int32_t Depth = 0;
	static constexpr int32_t DeepestLevel = 2048;

	using RecordReader::operator();
	template <std::derived_from<CombatLogNode> T> void operator()(T *&node)
	{
		CombatLogNode *read = CombatLogNode::DeSerializeStatic(*this);
		node = read ? read->As<T>() : nullptr;
	}
};

/// The base that gives a node class its type and its serialization: struct DieLogNode : Is<DieLogNode, CombatLogNodeType::Die>.
template <class Self, CombatLogNodeType Type, class Base = CombatLogNode> struct Is : Base {
	Is()
	{
		this->_type = Type;
		this->_kind = uint8_t(PlaceOfKind(Type));
	}

protected:
	void WriteFields(NodeWriter &out) const override { const_cast<Self &>(static_cast<const Self &>(*this)).Fields(out); }
	void ReadFields(NodeReader &in) override { static_cast<Self &>(*this).Fields(in); }
};

/// One row of the combat log viewer.
struct CombatLogData {
	uint64_t CurTick = 0;
	std::string Message;
	/// The row's number within its listing, from 0.
	int32_t Index = 0;
	int32_t Height = 0;
	/// The caster of a skill action, else none.
	ObjectId ActorId;
	const CombatLogNode *Node = nullptr;
	CombatLogType LogType = CombatLogType::None;
};

} // namespace Tavro
