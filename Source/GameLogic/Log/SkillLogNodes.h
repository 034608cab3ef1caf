#pragma once

#include "GameLogic/GameDataTypes.h"
#include "GameLogic/Log/FlowLogNodes.h"

namespace Tavro {

class SkillEffectInst;
struct SkillActor;
struct SkillCompResultStruct;
class Unit;

/// The base of all nodes about skills and effects: which one acts, and between which units.
struct SkillActorLogNode : CombatLogNode {
	uint64_t SkillBaseUid = 0, SkillUid = 0;
	SkillActorType ActorType = SkillActorType::None;
	Tavro::SkillType SkillType = Tavro::SkillType::None;
	Tavro::SkillAreaType SkillAreaType = Tavro::SkillAreaType::None;
	GameData::SkillAttributeType SkillAttributeType = {};
	/// Whose skill it is, who acts, and whom it is aimed at.
	ObjectId OwnerId, CasterId, TargetId;

	void SetSkillActorInfo(const SkillActor &actor);
	/// The name of the skill or effect in the log.
	std::string GetName() const;
	void Fields(auto &a)
	{
		a(SkillBaseUid);
		a(SkillUid);
		a(ActorType);
		a(SkillType);
		a(SkillAreaType);
		a(SkillAttributeType);
		a(OwnerId);
		a(CasterId);
		a(TargetId);
	}
};

/// A unit begins to use a skill or its basic attack.
struct SkillActionLogNode : Is<SkillActionLogNode, CombatLogNodeType::SkillAction, SkillActorLogNode> {
	int32_t ManaCost = 0;
	ObjectId SkillId;
	/// The length of the cast or the channel in milliseconds.
	uint64_t CastingTime = 0;
	GameData::SkillResultType ResultType = {};
	bool IsChanneling = false;
	/// The action of the linked relic. It isn't among the children.
	SkillActionLogNode *RelicLogNode = nullptr;

	void ApplyCasting(uint64_t castingTime) { CastingTime = castingTime; }
	void ApplyChanneling(uint64_t channelingTime)
	{
		CastingTime = channelingTime;
		IsChanneling = true;
	}
	GameData::SkillAttributeType SkillAttribute() const;
	std::string PlayableDirectorName() const;
	bool HaveLogNode(CombatLogNodeType type) const;
	void Fields(auto &a)
	{
		SkillActorLogNode::Fields(a);
		a(ManaCost);
		a(SkillId);
		a(CastingTime);
		a(ResultType);
		a(IsChanneling);
		a(RelicLogNode);
	}
};

/// The moment when the skill's components are applied.
struct SkillInvokeActionLogNode : Is<SkillInvokeActionLogNode, CombatLogNodeType::SkillInvokeAction, SkillActionLogNode> {
	/// A summary of what this use of the skill did, for its tooltip.
	std::vector<SkillCompResultStruct> GetSkillResultStruct() const;
};
struct CancelCastingLogNode : Is<CancelCastingLogNode, CombatLogNodeType::SkillActionCancelCasting, SkillActionLogNode> {};
struct CompleteCastingLogNode : Is<CompleteCastingLogNode, CombatLogNodeType::SkillActionCompleteCasting, SkillActionLogNode> {};
struct ChannelingTickLogNode : Is<ChannelingTickLogNode, CombatLogNodeType::SkillActionChannelingTick, SkillActionLogNode> {
	uint64_t CurChennelingTick = 0, MaxChennelingTick = 0;

	void ApplyChannelingTick(uint64_t curTick, uint64_t maxTick)
	{
		CurChennelingTick = curTick;
		MaxChennelingTick = maxTick;
	}
	void Fields(auto &a)
	{
		SkillActionLogNode::Fields(a);
		a(CurChennelingTick);
		a(MaxChennelingTick);
	}
};
struct RelicActionLogNode : Is<RelicActionLogNode, CombatLogNodeType::RelicSkillAction, SkillActionLogNode> {
	/// The relic skill's own uid is serialized a second time.
	uint64_t RelicSkillUid = 0;
	void Fields(auto &a)
	{
		SkillActionLogNode::Fields(a);
		a(RelicSkillUid);
	}
};

/// An event to which effects reacted, with the reactions as children.
struct SkillEventLogNode : Is<SkillEventLogNode, CombatLogNodeType::SkillEvent, SkillActorLogNode> {
	CombatEventType EventType = CombatEventType::EventNone;
	/// Filled only in steps that record detail lines; not serialized.
	std::string OwnerName;
	void Fields(auto &a)
	{
		SkillActorLogNode::Fields(a);
		a(EventType);
	}
};

/// A passive skill or a relic became active.
struct SkillPassiveLogNode : Is<SkillPassiveLogNode, CombatLogNodeType::SkillPassive, SkillActorLogNode> {
	ObjectId SkillId;
	/// The skill's own uid and type are serialized a second time.
	uint64_t PassiveSkillUid = 0;
	Tavro::SkillType PassiveSkillType = Tavro::SkillType::None;
	void Fields(auto &a)
	{
		SkillActorLogNode::Fields(a);
		a(SkillId);
		a(PassiveSkillUid);
		a(PassiveSkillType);
	}
};

/// A floating combat text.
struct SctMessageInfo {
	Tavro::SctMessageType SctMessageType = Tavro::SctMessageType::None;
	std::string MainMessage, IconName, RelicIconName;

	/// No text at all.
	SctMessageInfo() = default;
	/// A miss or an immunity shows the text of its type instead of the amount.
	SctMessageInfo(Tavro::SctMessageType type, bool isMiss, bool isImmune, std::string_view mainMessage,
	               std::string_view subMessage = {});
	explicit SctMessageInfo(MezType mezType);

	bool IsNull() const { return SctMessageType == Tavro::SctMessageType::None; }
	static std::string GetMainMessage(Tavro::SctMessageType type);
	std::string ToString() const;
};

/// The enhancements of one kind that features added to a node. They are a linked list in the memory of the step.
struct EnhanceCacheStruct {
	EnhanceCacheStruct *Next = nullptr;
	Tavro::EnhanceType EnhanceType = Tavro::EnhanceType::None;
	float AbsoloteValue = 0, PercentPlusValue = 1, PercentMinusValue = 1;

	void AddEnhance(float absoluteValue, float percentPlusValue, float percentMinusValue)
	{
		AbsoloteValue += absoluteValue;
		PercentPlusValue += percentPlusValue;
		PercentMinusValue *= percentMinusValue;
	}
};

/// What one component did to one target.
struct SkillCompLogNode : SkillActorLogNode {
	bool IsImmune = false;
	/// How many times the component applies to the target.
	int32_t ActiveCount = 0;
	uint64_t SkillCompUid = 0;
	/// Whether a component made the node, and the element of its skill. Not serialized.
	bool HasSkillComp = false;
	GameData::SkillAttributeType CompAttributeType = {};

	/// The node of the skill or effect that made this result; none for a node that was deserialized.
	const SkillActorLogNode *ActorNode() const { return HasSkillComp && Parent ? Parent->As<SkillActorLogNode>() : nullptr; }
	uint64_t GetSkillBaseUid() const { return ActorNode() ? ActorNode()->SkillBaseUid : 0; }
	Tavro::SkillType GetSkillType() const { return ActorNode() ? ActorNode()->SkillType : Tavro::SkillType::None; }
	Tavro::SkillAreaType GetSkillAreaType() const
	{
		return ActorNode() ? ActorNode()->SkillAreaType : Tavro::SkillAreaType::None;
	}
	SkillActorType GetSkillActorType() const { return ActorNode() ? ActorNode()->ActorType : SkillActorType::None; }
	GameData::SkillAttributeType GetAttributeType() const { return CompAttributeType; }

	void AddEnhanceValue(EnhanceType type, float absoluteValue, float percentPlusValue, float percentMinusValue);
	void GetEnhanceValue(EnhanceType type, float &absoluteValue, float &percentPlusValue, float &percentMinusValue) const;

	Tavro::SctMessageInfo SctMessageInfo() const;
	SkillCompResultType GetLogType() const;
	void Fields(auto &a)
	{
		SkillActorLogNode::Fields(a);
		a(IsImmune);
		a(ActiveCount);
		a(SkillCompUid);
	}

private:
	EnhanceCacheStruct *_enhanceMap = nullptr;
};

/// The result of an active component. The flags control how it is calculated.
struct ActiveSkillCompLogNode : SkillCompLogNode {
	bool IsFeatured = false, IsMiss = false, IsCritical = false, ForceCritical = false, ForceHit = false, IgnoreDefence = false,
	     IgnoreCritical = false, IgnoreEvent = false, IgnoreBarrier = false, IgnoreImmune = false, IgnoreEnhance = false;
	/// The part of the defence that still counts under IgnoreDefence. MakeCompNode starts it at 0.
	float IgnoreDefenceFactor = 1;

	/// The amount of a damage or heal node; none for the others.
	float *Output();
	void AmplifyOutput(float mod);
	void ApplyEnhance(float absoluteValue, float percentPlusValue, float percentMinusValue);
	void Fields(auto &a)
	{
		SkillCompLogNode::Fields(a);
		a(IsFeatured);
		a(IsMiss);
		a(IsCritical);
		a(ForceCritical);
		a(ForceHit);
		a(IgnoreDefence);
		a(IgnoreCritical);
		a(IgnoreEvent);
		a(IgnoreBarrier);
		a(IgnoreImmune);
		a(IgnoreEnhance);
		a(IgnoreDefenceFactor);
	}
};

struct DamageSkillCompLogNode : Is<DamageSkillCompLogNode, CombatLogNodeType::Damage, ActiveSkillCompLogNode> {
	enum class AttributeRelationType : int32_t { Neutral = 1, Advantage = 2, DisAdvantage = 3 };

	/// The damage, which each stage of the calculation changes.
	float Damage = 0;
	/// The part that barriers absorbed.
	int32_t AbsorbAmount = 0;
	AttributeRelationType ElementalRelationType = {};
	/// The target's HP before and after.
	int64_t PreHP = 0, CurHP = 0;

	uint64_t FinalDamage() const;
	/// Subtracts what a barrier of this size absorbs, at most `absorbRate` of the hit, and returns it.
	int64_t Absorb(int64_t amount, float absorbRate);
	/// Subtracts the part of the damage that is transferred to other units, and returns what they get.
	float TransferOutput(int64_t transferValue, float transferRate, float reduceRate);
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(Damage);
		a(AbsorbAmount);
		a(ElementalRelationType);
		a(PreHP);
		a(CurHP);
	}
};

struct HealSkillCompLogNode : Is<HealSkillCompLogNode, CombatLogNodeType::Heal, ActiveSkillCompLogNode> {
	float Heal = 0;
	/// The HP that was actually restored. Not serialized.
	int64_t AppliedHeal = 0;

	uint64_t FinalHeal() const;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(Heal);
	}
};

struct DispelSkillCompLogNode : Is<DispelSkillCompLogNode, CombatLogNodeType::Dispel, ActiveSkillCompLogNode> {
	TavroStringList DispelList;
	TavroUlongList DispelUidList;
	/// Stacks that may still be dispelled, and those that were.
	uint32_t DispelCount = 0, Result = 0;

	uint32_t DoDispel(SkillEffectInst &inst);
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(DispelList);
		a(DispelUidList);
		a(DispelCount);
		a(Result);
	}
};

struct AbsorbContinuousSkillCompLogNode
    : Is<AbsorbContinuousSkillCompLogNode, CombatLogNodeType::AbsorbContinuous, ActiveSkillCompLogNode> {
	TavroStringList ContinuousList;
	TavroUlongList ContinuousUidList;
	/// Stacks that may still be taken, and those that were.
	uint32_t AbsorbCount = 0, Result = 0;
	/// The caster's effect that receives the stacks.
	SkillEffectInst *ResultInst = nullptr;

	uint32_t DoAbsorb(Unit &caster, Unit &target, SkillEffectInst &inst);
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(ContinuousList);
		a(ContinuousUidList);
		a(AbsorbCount);
		a(Result);
	}
};

struct InterruptSkillCompLogNode : Is<InterruptSkillCompLogNode, CombatLogNodeType::Interrupt, ActiveSkillCompLogNode> {
	bool IsSuccess = false;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(IsSuccess);
	}
};

struct AddManaSkillCompLogNode : Is<AddManaSkillCompLogNode, CombatLogNodeType::AddMana, ActiveSkillCompLogNode> {
	int32_t AddedMana = 0;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(AddedMana);
	}
};
struct RestoreManaSkillCompLogNode : Is<RestoreManaSkillCompLogNode, CombatLogNodeType::RestoreMana, ActiveSkillCompLogNode> {
	uint32_t RestoreCount = 0;
	int32_t Result = 0;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(RestoreCount);
		a(Result);
	}
};
struct ConsumeManaSkillCompLogNode : Is<ConsumeManaSkillCompLogNode, CombatLogNodeType::ConsumeMana, ActiveSkillCompLogNode> {
	uint32_t ConsumeCount = 0;
	int32_t Result = 0;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(ConsumeCount);
		a(Result);
	}
};
struct AbsorbManaSkillCompLogNode : Is<AbsorbManaSkillCompLogNode, CombatLogNodeType::AbsorbMana, ActiveSkillCompLogNode> {
	uint32_t AbsorbCount = 0;
	int32_t OwnerResult = 0, TargetResult = 0;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(AbsorbCount);
		a(OwnerResult);
		a(TargetResult);
	}
};
struct RestoreNextManaSkillCompLogNode
    : Is<RestoreNextManaSkillCompLogNode, CombatLogNodeType::RestoreNextMana, ActiveSkillCompLogNode> {
	uint32_t RestoreCount = 0;
	int32_t Result = 0;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(RestoreCount);
		a(Result);
	}
};
struct DecreaseManaCostSkillCompLogNode
    : Is<DecreaseManaCostSkillCompLogNode, CombatLogNodeType::DecreaseManaCost, ActiveSkillCompLogNode> {
	uint32_t DecreaseCount = 0;
	int32_t Result = 0;
	void Fields(auto &a)
	{
		ActiveSkillCompLogNode::Fields(a);
		a(DecreaseCount);
		a(Result);
	}
};

struct ChangeCurHPPercentSelfLogNode : Is<ChangeCurHPPercentSelfLogNode, CombatLogNodeType::ChangeCurHPSelf, SkillCompLogNode> {
	int64_t DiffHP = 0, PreHP = 0, CurHP = 0;
	void Fields(auto &a)
	{
		SkillCompLogNode::Fields(a);
		a(DiffHP);
		a(PreHP);
		a(CurHP);
	}
};

struct SummonLogNode : Is<SummonLogNode, CombatLogNodeType::Summon, SkillCompLogNode> {
	TavroStringList SummonedMonsters;
	void Fields(auto &a)
	{
		SkillCompLogNode::Fields(a);
		a(SummonedMonsters);
	}
};

struct AddContinuousLogNode : Is<AddContinuousLogNode, CombatLogNodeType::AddContinuous, SkillCompLogNode> {
	std::string InstId;
	ContinuousBenefitType BenefitType = ContinuousBenefitType::None;
	bool IsResist = false;
	void Fields(auto &a)
	{
		SkillCompLogNode::Fields(a);
		a(InstId);
		a(BenefitType);
		a(IsResist);
	}
};
struct RemoveContinuousLogNode : Is<RemoveContinuousLogNode, CombatLogNodeType::RemoveContinuous, SkillCompLogNode> {};

struct ChangeContinuousDurationLogNode
    : Is<ChangeContinuousDurationLogNode, CombatLogNodeType::ChangeContinuousDuration, SkillCompLogNode> {
	TavroStringList ChangedContinuousIds;
	/// Milliseconds. Not serialized.
	int64_t ChangedDuration = 0;
	void Fields(auto &a)
	{
		SkillCompLogNode::Fields(a);
		a(ChangedContinuousIds);
	}
};

/// A passive component became active or reacted. A reaction that deals damage or heals has that result as a child.
struct PassiveSkillCompLogNode : Is<PassiveSkillCompLogNode, CombatLogNodeType::PassiveSkillComp, SkillCompLogNode> {
	/// The name of the reaction in the viewer; the plain kind has none.
	std::string GetPassiveName() const;
};
struct MezPassiveSkillCompLogNode : Is<MezPassiveSkillCompLogNode, CombatLogNodeType::MezPassive, PassiveSkillCompLogNode> {
	Tavro::MezType MezType = Tavro::MezType::None;
	void Fields(auto &a)
	{
		PassiveSkillCompLogNode::Fields(a);
		a(MezType);
	}
};
struct BarrierPassiveSkillCompLogNode
    : Is<BarrierPassiveSkillCompLogNode, CombatLogNodeType::BarrierPassive, PassiveSkillCompLogNode> {
	int32_t MaxAmount = 0;
	void Fields(auto &a)
	{
		PassiveSkillCompLogNode::Fields(a);
		a(MaxAmount);
	}
};
struct SaveFromDeathPassiveSkillCompLogNode
    : Is<SaveFromDeathPassiveSkillCompLogNode, CombatLogNodeType::SaveFromDeath, PassiveSkillCompLogNode> {
	int32_t CurHP = 0;
	void Fields(auto &a)
	{
		PassiveSkillCompLogNode::Fields(a);
		a(CurHP);
	}
};
struct TransferDamagePassiveSkillCompLogNode
    : Is<TransferDamagePassiveSkillCompLogNode, CombatLogNodeType::TransferDamage, PassiveSkillCompLogNode> {
	/// The rest of the hit, and the transferred part. Neither is serialized.
	int64_t TotalDamage = 0, TransferDamge = 0;

	/// The part of the transferred damage that each target gets.
	int64_t Share() const;
	/// Adds that part to a pool or a barrier, without overflow.
	void AddShareTo(int64_t &amount) const;
};
struct ConvertToTrueDamagePassiveSkillCompLogNode
    : Is<ConvertToTrueDamagePassiveSkillCompLogNode, CombatLogNodeType::ConvertToTrueDamage, PassiveSkillCompLogNode> {};
struct VampiricPassiveSkillCompLogNode
    : Is<VampiricPassiveSkillCompLogNode, CombatLogNodeType::Vampiric, PassiveSkillCompLogNode> {};
struct ReflectDamagePassiveSkillCompLogNode
    : Is<ReflectDamagePassiveSkillCompLogNode, CombatLogNodeType::ReflectDamage, PassiveSkillCompLogNode> {};

/// A barrier absorbed part of a hit.
struct AbsorbDamageLogNode : Is<AbsorbDamageLogNode, CombatLogNodeType::AbsorbDamage, SkillCompLogNode> {
	ObjectId SkillEffectId;
	int32_t AbsorbAmount = 0;
	void Fields(auto &a)
	{
		SkillCompLogNode::Fields(a);
		a(SkillEffectId);
		a(AbsorbAmount);
	}
};

template <class T> constexpr uint64_t KindsOf()
{
	uint64_t kinds = 0;
	int kind = 0;
#define KIND(Value, Name, Class) kinds |= uint64_t(std::is_base_of_v<T, Class>) << kind++;
	COMBAT_LOG_NODES(KIND)
#undef KIND
	return kinds;
}

} // namespace Tavro
