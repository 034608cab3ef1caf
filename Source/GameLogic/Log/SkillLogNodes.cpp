/*
 * Does the arithmetic on skill result nodes: enhancements gather per type on a node, then the
 * damage or heal amount is scaled, absorbed, transferred and finally turned into an integer. Each
 * stage overwrites the same float, so the order of calls changes the result. Damage passed to
 * other units is divided evenly among the targets by the transfer node.
 */
#include "GameLogic/Log/SkillLogNodes.h"

#include "GameLogic/Formulas.h"
#include "GameLogic/Skills/SkillActor.h"
#include "Utils/Trunc.h"

#include <algorithm>

namespace Tavro {

// Looks at direct children only, so neither deeper nodes nor RelicLogNode count.
bool SkillActionLogNode::HaveLogNode(CombatLogNodeType type) const
{
	return std::any_of(Childs.begin(), Childs.end(),
	                   [type](const CombatLogNode *child) { return child->GetClassType() == type; });
}

// Leaves SkillAreaType and the owner, caster and target ids as they were.
void SkillActorLogNode::SetSkillActorInfo(const SkillActor &actor)
{
	SkillBaseUid = actor.SkillBaseUid;
	SkillUid = actor.SkillUid;
	ActorType = actor.ActorType;
	SkillType = actor.SkillType;
	SkillAttributeType = actor.AttributeType;
}

void SkillCompLogNode::AddEnhanceValue(Tavro::EnhanceType type, float absoluteValue, float percentPlusValue,
                                       float percentMinusValue)
{
	EnhanceCacheStruct *cached = _enhanceMap;
	while(cached && cached->EnhanceType != type)
		cached = cached->Next;
	// The new entry becomes the list's head. It lives in the arena, so it is not deleted
	// individually.
	if(!cached)
		cached = _enhanceMap =
		    new (DungeonLogNode->Arena.Allocate(sizeof(EnhanceCacheStruct))) EnhanceCacheStruct{_enhanceMap, type};
	// Plus values add up from 1 and minus values multiply: 0.2 and 0.3 give 1.5, while 0.9 twice
	// gives 0.81.
	cached->AddEnhance(absoluteValue, percentPlusValue, percentMinusValue);
}

// Accumulates into the arguments, so the caller must initialize them; without an entry of this
// type they stay unchanged.
void SkillCompLogNode::GetEnhanceValue(Tavro::EnhanceType type, float &absoluteValue, float &percentPlusValue,
                                       float &percentMinusValue) const
{
	for(const EnhanceCacheStruct *cached = _enhanceMap; cached; cached = cached->Next)
		if(cached->EnhanceType == type) {
			absoluteValue += cached->AbsoloteValue;
			percentPlusValue += cached->PercentPlusValue;
			percentMinusValue *= cached->PercentMinusValue;
		}
}

float *ActiveSkillCompLogNode::Output()
{
	if(auto *damage = As<DamageSkillCompLogNode>())
		return &damage->Damage;
	if(auto *heal = As<HealSkillCompLogNode>())
		return &heal->Heal;
	return nullptr;
}

void ActiveSkillCompLogNode::AmplifyOutput(float mod)
{
	if(float *output = Output())
		*output = *output + *output * mod;
}

void ActiveSkillCompLogNode::ApplyEnhance(float absoluteValue, float percentPlusValue, float percentMinusValue)
{
	float *output = Output();
	if(!output)
		return;
	// The absolute part is not scaled: 100 with 10, 1.5 and 0.8 becomes 10 + 120 = 130.
	const float before = *output;
	*output = absoluteValue + before * percentPlusValue * percentMinusValue;
	AddDetailLog("ApplyEnhance {0} to {1}, {2}, {3}, {4}", before, *output, absoluteValue, percentPlusValue, percentMinusValue);
}

uint64_t DamageSkillCompLogNode::FinalDamage() const
{
	// A negative amount goes through int64_t and wraps, so casting the result back to int64_t
	// restores the sign.
	return Damage < 0 ? uint64_t(TruncTo<int64_t>(Damage)) : TruncTo<uint64_t>(Damage);
}

int64_t DamageSkillCompLogNode::Absorb(int64_t amount, float absorbRate)
{
	// Calculated in 64 bits; only the serialized AbsorbAmount is narrowed to 32.
	const int64_t damage = TruncTo<int64_t>(Damage);
	// The smallest limit wins: a barrier of 80 at rate 0.5 takes 50 from a hit of 100.
	const int64_t absorbed = std::min({amount, TruncTo<int64_t>(float(damage) * absorbRate), damage});
	AbsorbAmount = TruncTo<int32_t>(double(AbsorbAmount) + double(absorbed));
	Damage = float(std::max<int64_t>(damage - absorbed, 0));
	AddDetailLog("Damage : {0} / Absorb : {1} / Remain : {2}", damage, absorbed, Damage);
	return absorbed;
}

float DamageSkillCompLogNode::TransferOutput(int64_t transferValue, float transferRate, float reduceRate)
{
	if(transferRate < 0 || reduceRate < 0)
		return 0;
	// With damage 100, value 10 and rate 0.3, 40 is transferred and 60 stays; a reduceRate of 0.5
	// then returns 20.
	const float transferred = float(transferValue) + Damage * transferRate;
	// More than the hit may be passed on, but what is left of it never heals.
	Damage = std::max(Damage - transferred, 0.0f);
	return (1 - reduceRate) * transferred;
}

int64_t TransferDamagePassiveSkillCompLogNode::Share() const
{
	// At least one target is assumed, which avoids division by zero. The remainder is dropped: 100
	// among 3 gives 33 each.
	return std::clamp<int64_t>(TransferDamge / std::max(TargetCount, 1), -GameLogicMaxValue, GameLogicMaxValue);
}

void TransferDamagePassiveSkillCompLogNode::AddShareTo(int64_t &amount) const
{
	// Clamping before adding bounds the operands, not the sum, which can reach twice
	// GameLogicMaxValue.
	amount = std::clamp(amount, -GameLogicMaxValue, GameLogicMaxValue) + Share();
}

uint64_t HealSkillCompLogNode::FinalHeal() const
{
	return Heal < 0 ? uint64_t(TruncTo<int64_t>(Heal)) : TruncTo<uint64_t>(Heal);
}

} // namespace Tavro
