#include "GameLogic/Log/CombatLogNode.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroEnum.h"

#include <algorithm>

namespace Tavro {

void NodeList::push_back(NodeArena &arena, CombatLogNode *node)
{
	if(_size == _capacity) {
		const uint32_t capacity = _capacity ? _capacity * 2 : 4;
		auto **nodes = static_cast<CombatLogNode **>(arena.Allocate(capacity * sizeof(CombatLogNode *)));
		std::copy(begin(), end(), nodes);
		_nodes = nodes;
		_capacity = capacity;
	}
	_nodes[_size++] = node;
}

void CombatLogNode::AddChild(CombatLogNode &child)
{
	Childs.push_back(DungeonLogNode->Arena, &child);
	child.Parent = this;
	LastLog = &child;
}

void CombatLogNode::SetRoot(Tavro::DungeonLogNode &step)
{
	DungeonLogNode = &step;
	for(CombatLogNode *child : Childs) {
		child->Parent = this;
		child->SetRoot(step);
	}
	// The combat server leaves out whether an effect is good or bad; its record says so.
	if(auto *add = As<AddContinuousLogNode>(); add && add->BenefitType == ContinuousBenefitType::None)
		if(const auto *spec = GameDataManager::GetData<GameData::SkillContinuousInfoSpec>(add->SkillCompUid))
			add->BenefitType = TavroEnum::ParseEnum<ContinuousBenefitType>(spec->BenefitType());
	if(auto *action = As<SkillActionLogNode>(); action && action->RelicLogNode) {
		action->RelicLogNode->Parent = this;
		action->RelicLogNode->SetRoot(step);
	}
}

void CombatLogNode::AddDetail(std::string_view format, std::span<const FormatArg> args)
{
	if(!_details)
		_details = std::make_unique<std::string>();
	*_details += TavroString::FormatAll(format, args) + '\n';
}

CombatLogNode *CombatLogNode::Create(CombatLogNodeType type, Tavro::DungeonLogNode &step)
{
	// These nodes are never serialized.
	if(type == CombatLogNodeType::Exploration || type == CombatLogNodeType::Pause)
		return nullptr;
	switch(type) {
#define CASE(Value, Name, Class)                                                                                                 \
	case CombatLogNodeType::Name:                                                                                                \
		return &step.Make<Class>();
		COMBAT_LOG_NODES(CASE)
#undef CASE
	default:
		return nullptr;
	}
}

void CombatLogNode::Serialize(PacketWriter &out) const
{
	out.WriteEnum(_type);
	out.Write(int32_t(1));
	out.Write(CurTick);
	out.Write(int32_t(Childs.size()));
	for(const CombatLogNode *child : Childs)
		child->Serialize(out);
	NodeWriter writer{{out}};
	WriteFields(writer);
}

CombatLogNode *CombatLogNode::DeSerializeStatic(NodeReader &reader)
{
	PacketReader &in = reader.In;
	CombatLogNodeType type = CombatLogNodeType::None;
	in.ReadEnum(type);
	if(type == CombatLogNodeType::None)
		return nullptr;
	CombatLogNode *node = reader.Depth < NodeReader::DeepestLevel ? Create(type, reader.Step) : nullptr;
	if(!node) {
		TavroCombatLog::LogError(CombatLogCategory::None, "invalid CombatLogNode : {0}", int32_t(type));
		// Its length is unknown, so nothing behind it can be read.
		in.Fail();
		return nullptr;
	}
	int32_t isPresent = 0, count = 0;
	in.Read(isPresent);
	if(!isPresent)
		return nullptr;
	in.Read(node->CurTick);
	++reader.Depth;
	for(in.Read(count); count > 0; --count)
		if(CombatLogNode *child = DeSerializeStatic(reader))
			node->Childs.push_back(reader.Step.Arena, child);
	node->ReadFields(reader);
	--reader.Depth;
	return node;
}

void DungeonLogNode::SetCombatLog(Tavro::CombatLogNode *node)
{
	if(!node)
		return;
	if(CombatLogNode && CombatLogNode->As<TickLogNode>() && CombatLogNode->ChildCount() && node->As<TickLogNode>())
		CombatLogNode->AddChild(*node);
	else
		CombatLogNode = node;
}

void DungeonLogNode::SetEncodedInstance(std::span<const uint8_t> bytes)
{
	auto *copy = static_cast<uint8_t *>(Arena.Allocate(bytes.size()));
	std::copy(bytes.begin(), bytes.end(), copy);
	EncodedInstance = {copy, bytes.size()};
}

void DungeonLogNode::SetRoot()
{
	if(CombatLogNode)
		CombatLogNode->SetRoot(*this);
}

void DungeonLogNode::Serialize(PacketWriter &out) const
{
	out.Write(int32_t(1));
	out.Write(CurTick);
	out.WriteEnum(DungeonState);
	NodeWriter{{out}}(CombatLogNode);
	if(!EncodedInstance.empty())
		out.Append(EncodedInstance);
	else if(SharedInstance)
		SharedInstance->Serialize(out);
	else
		out.Write(int32_t(0));
	out.Write(IsChallenging);
}

bool DungeonLogNode::DeSerialize(PacketReader &in)
{
	int32_t isPresent = 0;
	in.Read(isPresent);
	if(!isPresent)
		return false;
	in.Read(CurTick);
	in.ReadEnum(DungeonState);
	NodeReader reader{{in}, *this};
	CombatLogNode = Tavro::CombatLogNode::DeSerializeStatic(reader);
	SharedInstanceCategory category{};
	in.ReadEnum(category);
	SharedInstance = Tavro::SharedInstance::Create(category);
	if(SharedInstance)
		SharedInstance->DeSerialize(in);
	else if(category != SharedInstanceCategory::None) {
		TavroCombatLog::LogError(CombatLogCategory::None, "invalid SharedInstance : {0}", int32_t(category));
		in.Fail();
	}
	in.Read(IsChallenging);
	return true;
}

} // namespace Tavro
