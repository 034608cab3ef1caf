#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/TavroLogicConst.h"
#include "Utils/Trunc.h"

#include <cmath>

namespace Tavro {

namespace {

/// Raises the events of one result. The participants are named in its node; any of them may be gone by now.
struct EventTeller {
	EventTeller(Unit &owner, const SkillComp *comp, SkillCompLogNode &node) : Node(node)
	{
		const Dungeon &dungeon = owner.Dungeon;
		Param = {CombatEventCategory::Action,    dungeon.GetUnit(node.OwnerId), dungeon.GetUnit(node.CasterId),
		         dungeon.GetUnit(node.TargetId), comp ? &comp->Actor : nullptr, comp};
	}
	void operator()(Unit &unit, CombatEventType eventType) const { unit.OnEvent(eventType, Param, Node); }

	EventParam Param;
	SkillCompLogNode &Node;
};

// Damage

float GetAttributeFactor(const SkillComp &comp, const Unit &target, GameData::SkillAttributeType attribute, CombatLogNode &node)
{
	const auto [advantage, disadvantage] = GameLogicSetting::AttributeMap(attribute);
	const auto own = float(comp.Owner.GetAttributePower(attribute));
	const uint32_t weak = target.GetAttributePower(advantage), strong = target.GetAttributePower(disadvantage);
	float factor = 0;
	if(weak)
		factor = own / 200;
	if(strong)
		factor = factor - float(strong) / 200;
	const float enhanced = comp.Owner.ApplyEnhance(EnhanceType::Synastry, factor, &node);
	node.AddDetailLog("this:{0}, adv:{1}, dis:{2}", attribute, advantage, disadvantage);
	node.AddDetailLog("thisPower:{0}, advPower:{1}, disPower:{2}", own, weak, strong);
	node.AddDetailLog("AttrMode :{0}, FinalAttrMod:{1}", factor, enhanced);
	return enhanced;
}

float ApplyAttributePower(const SkillComp &comp, const Unit &target, float damage, CombatLogNode &node)
{
	float sum = 0;
	if(comp.Actor.AttributeType != GameData::SAT_None)
		sum = GetAttributeFactor(comp, target, comp.Actor.AttributeType, node);
	else
		for(int i = GameData::SAT_Fire; i <= GameData::SAT_Shadow; ++i)
			sum += GetAttributeFactor(comp, target, GameData::SkillAttributeType(i), node);
	const float factor = std::max(1 + sum, 0.2f);
	node.AddDetailLog("finalFactor:{0}, aDamage:{1}, RetDamage :{2}", factor, damage, factor * damage);
	return factor * damage;
}

void ApplyDamageEnhance(const SkillComp &comp, Unit &target, DamageSkillCompLogNode &node)
{
	if(node.IgnoreEnhance) {
		node.AddDetailLog("Ignored Enhance by Feature");
		return;
	}
	using enum EnhanceType;
	const bool isEffect = comp.Actor.ActorType == SkillActorType::SkillContinuous,
	           isAttack = comp.Actor.SkillType == SkillType::Attack;
	const EnhanceType given[] = {Damage, isEffect ? SkillEffectDamage : isAttack ? AttackDamage : SkillDamage};
	const EnhanceType taken[] = {IncomingDamage, isEffect   ? IncomingSkillEffectDamage
	                                             : isAttack ? IncomingAttackDamage
	                                                        : IncomingSkillDamage};
	comp.Owner.ApplyEnhance(given, node);
	target.ApplyEnhance(taken, node);
}

/// Rising above the target's level lets a unit hit harder, falling below it softer.
float LevelGapFactor(const Unit &owner, const Unit &target)
{
	const int64_t gap = int64_t(owner.Level) - int64_t(target.Level);
	if(!owner.Level || !target.Level || !gap)
		return 1;
	// Ten levels above, a target still takes a tenth; more levels don't make it safer.
	const auto size = double(gap < -10 ? 10 : std::abs(gap));
	const float share = float(std::pow(size, 1.9500000476837158)) / 100;
	return gap > 0 ? 1 + share : 1 - share;
}

float GetDamageVariation(const SkillComp &comp, float damage, CombatLogNode &node)
{
	constexpr float rate = TavroLogicConst::CombatVariationRate;
	const float varied = std::max(comp.Owner.Dungeon.Random.Range(damage * (1 - rate), damage * (1 + rate)), 1.0f);
	node.AddDetailLog("Damage_varation:{0}", varied);
	return varied;
}

bool DoDamageAtkFactor(const SkillComp &comp, Unit &target, DamageSkillCompLogNode &node)
{
	const int64_t base = Defended(comp.Owner.AttackPower(), target.ApplyDefence(&comp.Owner, node), comp.Owner.Level);
	const int64_t amount = comp.BaseAmount();
	const float factor = comp.BaseFactor(), damage = float(amount) + factor * float(base);
	node.AddDetailLog("dmgLv:{0}, ownerLevel:{1}", DefenceScale(comp.Owner.Level), comp.Owner.Level);
	node.AddDetailLog("baseDamage:{0}, ownerAttackPower:{1}, targetDefence:{2}", base, comp.Owner.AttackPower(),
	                  target.Defence());
	node.AddDetailLog("fDamage:{0}, Factor:{1}, Damage:{2}, StackCount:{3}", damage, factor, amount, comp.Actor.StackCount());
	node.Damage = ApplyAttributePower(comp, target, damage, node);
	ApplyDamageEnhance(comp, target, node);
	node.Damage = GetDamageVariation(comp, node.Damage * LevelGapFactor(comp.Owner, target), node);
	return DoApplyDamage(comp.Owner, &comp, node);
}

bool DoDamageDefFactor(const SkillComp &comp, Unit &target, DamageSkillCompLogNode &node)
{
	const int64_t base = Defended(comp.Owner.Defence(), target.ApplyDefence(&comp.Owner, node), comp.Owner.Level);
	const int64_t amount = comp.BaseAmount();
	const float damage = float(amount) + comp.Active->ApFactor * float(base);
	node.AddDetailLog("dmgLv:{0}, ownerLevel:{1}", DefenceScale(comp.Owner.Level), comp.Owner.Level);
	node.AddDetailLog("fDamage:{0}, Factor:{1}, Damage:{2}", damage, comp.Active->ApFactor, amount);

	const auto [advantage, disadvantage] = GameLogicSetting::AttributeMap(comp.Actor.AttributeType);
	const auto own = float(comp.Owner.GetAttributePower(comp.Actor.AttributeType));
	const auto weak = float(target.GetAttributePower(advantage)), strong = float(target.GetAttributePower(disadvantage));
	node.Damage = (1 + (own / 10) * (weak / 10) - (own / 10) * (strong / 10)) * damage;
	node.AddDetailLog("aDamage:{0}, this:{1}, adv:{2}, dis:{3}", node.Damage, comp.Actor.AttributeType, advantage, disadvantage);
	node.AddDetailLog("thisPower:{0}, advPower:{1}, disPower:{2}", own, weak, strong);
	ApplyDamageEnhance(comp, target, node);
	node.Damage = GetDamageVariation(comp, node.Damage, node);
	return DoApplyDamage(comp.Owner, &comp, node);
}

/// Damage as a percentage of the target's HP. The player's side can't deal it to enemies.
bool DoDamagePercent(const SkillComp &comp, Unit &target, DamageSkillCompLogNode &node)
{
	const Unit *caster = comp.Owner.Dungeon.GetUnit(node.CasterId);
	const bool isWorldBoss = comp.Active->Type == ActiveSkillCompType::DamageMaxHPPercentWorldBoss;
	float factor = comp.BaseFactor();
	if(!caster || factor <= 0 ||
	   (caster->CombatSideType == CombatSideType::Player && (isWorldBoss || target.CombatSideType == CombatSideType::Enemy)))
		return false;
	switch(comp.Active->Type) {
	case ActiveSkillCompType::DamageReducedHPPercent:
		node.Damage = factor * float(target.MaxHP() - target.CurHP);
		node.AddDetailLog("Deal :{0}, Factor:{1}, ReducedHP :{2}", node.Damage, factor, target.MaxHP() - target.CurHP);
		break;
	case ActiveSkillCompType::DamageCurHPPercent:
	case ActiveSkillCompType::DrainDamageHPPercent:
		node.Damage = factor * float(target.CurHP);
		node.AddDetailLog("Deal :{0}, Factor:{1}, CurHP :{2}", node.Damage, factor, target.CurHP);
		break;
	default:
		if(const int64_t gap = int64_t(comp.Owner.Level) - int64_t(target.Level); isWorldBoss && gap > 50)
			factor += float(gap - 50) * 0.05f;
		node.Damage = factor * float(target.MaxHP());
		node.AddDetailLog("Deal :{0}, Factor:{1}, MaxHP :{2}", node.Damage, factor, comp.Owner.MaxHP());
	}
	if(!DoApplyDamage(comp.Owner, &comp, node))
		return false;
	if(node.Damage <= 0 || comp.Active->DrainFactor <= 0)
		return true;
	auto &heal = MakeCompNode<HealSkillCompLogNode>(node, comp.Owner, &comp.Owner, &comp);
	heal.Heal = node.Damage * comp.Active->DrainFactor;
	heal.IgnoreEnhance = heal.IgnoreDefence = heal.IgnoreCritical = heal.IgnoreEvent = true;
	DoApplyHeal(comp.Owner, nullptr, heal);
	node.AddChild(heal);
	return true;
}

/// Part of the damage that set this component off.
bool DoDamageSkillOutput(const SkillComp &comp, DamageSkillCompLogNode &node)
{
	const auto *source = node.Parent && node.Parent->Parent ? node.Parent->Parent->As<DamageSkillCompLogNode>() : nullptr;
	if(!source)
		return false;
	node.Damage = comp.BaseFactor() * float(TruncToInt64(source->Damage));
	node.AddDetailLog("fDamage:{0}, Factor:{1}, BaseDamage:{2}", node.Damage, comp.BaseFactor(), source->Damage);
	return DoApplyDamage(comp.Owner, &comp, node);
}

/// The target's share of damage that was transferred from another unit.
bool DoDamageTransfered(const SkillComp &comp, DamageSkillCompLogNode &node)
{
	const auto *transfer = node.Parent ? node.Parent->As<TransferDamagePassiveSkillCompLogNode>() : nullptr;
	if(!transfer)
		return false;
	node.Damage = float(transfer->Share());
	return DoApplyDamage(comp.Owner, &comp, node);
}

/// The same, spread over the ticks of an effect.
bool DoDamageTransferedDOT(const SkillComp &comp, DamageSkillCompLogNode &node)
{
	SkillEffectInst *effect = comp.Actor.Effect;
	if(!effect)
		return false;
	int64_t *pool = effect->FindDamagePool(*comp.Active);
	// Named directly by a transfer, the component takes its share here; no effect is applied that could take it.
	if(const auto *transfer = pool && node.Parent ? node.Parent->As<TransferDamagePassiveSkillCompLogNode>() : nullptr)
		transfer->AddShareTo(*pool);
	const uint64_t ticks = effect->Def->TickDuration ? effect->CurDuration() / effect->Def->TickDuration : 1;
	if(!pool || !*pool || !ticks)
		return false;
	const int64_t share = *pool / int64_t(ticks);
	node.Damage = float(share);
	if(!DoApplyDamage(comp.Owner, &comp, node))
		return false;
	*pool -= share;
	return true;
}

// Heals, effects, mana

bool DoHeal(const SkillComp &comp, HealSkillCompLogNode &node)
{
	const float factor = comp.BaseFactor();
	if(comp.Active->Type == ActiveSkillCompType::HealMaxHPPercent) {
		if(factor <= 0)
			return false;
		node.Heal = factor * float(comp.Owner.MaxHP());
		node.AddDetailLog("Heal :{0}, Factor:{1}, MaxHP{2}", node.Heal, factor, comp.Owner.MaxHP());
	}
	else {
		const int64_t amount = comp.BaseAmount();
		node.Heal = float(amount);
		if(factor > 0)
			node.Heal += factor * float(comp.Owner.AttackPower());
		node.AddDetailLog("baseHeal:{0}, ownerAttackPower:{1}, factor:{2}", amount, comp.Owner.AttackPower(), factor);
	}
	return DoApplyHeal(comp.Owner, &comp, node);
}

bool DoDispel(const SkillComp &comp, Unit &target, DispelSkillCompLogNode &node)
{
	if(comp.Active->Type == ActiveSkillCompType::DispelSelfContinuous) {
		if(comp.Actor.Effect)
			node.DoDispel(*comp.Actor.Effect);
		return comp.Actor.Effect;
	}
	const bool isBuff = comp.Active->Type == ActiveSkillCompType::DispelBuff;
	for(size_t i = 0; i < target.ContinuousList.size(); ++i)
		if(target.ContinuousList[i]->BenefitType() == (isBuff ? ContinuousBenefitType::Buff : ContinuousBenefitType::Debuff))
			node.DoDispel(*target.ContinuousList[i]);
	if(node.Result)
		EventTeller(comp.Owner, &comp, node)(comp.Owner,
		                                     isBuff ? CombatEventType::OnDispelBuff : CombatEventType::OnDispelDebuff);
	return true;
}

bool DoAbsorb(const SkillComp &comp, Unit &target, AbsorbContinuousSkillCompLogNode &node)
{
	const bool isBuff = comp.Active->Type == ActiveSkillCompType::AbsorbBuff;
	for(size_t i = 0; i < target.ContinuousList.size(); ++i) {
		SkillEffectInst &effect = *target.ContinuousList[i];
		if(effect.BenefitType() == (isBuff ? ContinuousBenefitType::Buff : ContinuousBenefitType::Debuff) &&
		   (!comp.Active->ContinuousUid || comp.Active->ContinuousUid == effect.Uid()))
			node.DoAbsorb(comp.Owner, target, effect);
	}
	return true;
}

bool DoChangeDuration(const SkillComp &comp, Unit &target, ChangeContinuousDurationLogNode &node)
{
	const ActiveDef &def = *comp.Active;
	for(size_t i = 0; i < target.ContinuousList.size(); ++i) {
		SkillEffectInst &effect = *target.ContinuousList[i];
		if((def.BenefitType != ContinuousBenefitType::None && def.BenefitType != effect.BenefitType()) ||
		   (def.GroupType != ContinuousGroupType::None && def.GroupType != effect.Def->GroupType) ||
		   (def.ContinuousUid && def.ContinuousUid != effect.Uid()))
			continue;
		const uint64_t before = effect.CurDuration();
		effect.ChangeDuration(node.ChangedDuration);
		node.AddDetailLog("ChangeContinuosDuration:HP({0}) Change To ({1}) by ({2}) in ({3})", before, effect.CurDuration(),
		                  node.ChangedDuration, effect.Name());
		node.ChangedContinuousIds.push_back(effect.ObjectId);
	}
	return true;
}

bool DoInterrupt(const SkillComp &comp, Unit &target, InterruptSkillCompLogNode &node)
{
	if(!target.IsCasting() && !target.IsChanneling())
		return false;
	if(target.InterruptCasting(comp.Owner, node)) {
		const EventTeller tell(comp.Owner, &comp, node);
		tell(target, CombatEventType::OnCastingCancel);
		tell(comp.Owner, CombatEventType::OnCastingInterrupt);
	}
	return true;
}

bool DoChangeCurHP(const SkillComp &comp, Unit &target, ChangeCurHPPercentSelfLogNode &node)
{
	if(&target != &comp.Owner)
		return false;
	node.PreHP = target.CurHP;
	node.CurHP = target.ResetHP(TruncToInt64(comp.BaseFactor() * float(target.MaxHP())));
	node.AddDetailLog("ChangeHPPercent:HP({0}) Change To ({1}) rate by ({2})", node.PreHP, node.CurHP, comp.BaseFactor());
	return true;
}

bool DoSummon(const SkillComp &comp, Unit &target, SummonLogNode &node)
{
	if(target.CombatSideType == CombatSideType::Player || &target != &comp.Owner)
		return false;
	if(!comp.Owner.Dungeon.SummonMonster(comp.Owner, comp.Active->MonsterUids, node))
		TavroCombatLog::LogError(CombatLogCategory::Skill, "Summon Skill Comp Failed");
	return true;
}

} // namespace

SkillCompLogNode *CreateLogNode(const SkillComp &comp, Unit &target, CombatLogNode &at)
{
	const auto make = [&]<class T>(T *) -> T & { return MakeCompNode<T>(at, comp.Owner, &target, &comp); };
#define MAKE(Class) make((Class *)nullptr)
	if(comp.Effect) {
		auto &node = MAKE(AddContinuousLogNode);
		node.BenefitType = comp.Effect->BenefitType;
		return &node;
	}
	const ActiveDef &def = *comp.Active;
	if(def.IsDamage) {
		auto &node = MAKE(DamageSkillCompLogNode);
		node.ForceHit = def.ForceHit;
		node.IgnoreDefence = def.IgnoreDefence;
		node.IgnoreEnhance = def.IgnoreEnhance;
		node.IgnoreCritical = def.IgnoreCritical || comp.IgnoreCritical;
		node.IgnoreEvent = def.IgnoreEvent || comp.IgnoreEvent;
		return &node;
	}
	const auto count = uint32_t(comp.BaseAmount());
	using Type = ActiveSkillCompType;
	switch(def.Type) {
	case Type::HealAtkFactor:
	case Type::HealMaxHPPercent: {
		auto &node = MAKE(HealSkillCompLogNode);
		if(def.Type == Type::HealAtkFactor) {
			node.IgnoreCritical = comp.IgnoreCritical;
			node.IgnoreEvent = comp.IgnoreEvent;
		}
		return &node;
	}
	case Type::DispelBuff:
	case Type::DispelDebuff:
	case Type::DispelSelfContinuous: {
		auto &node = MAKE(DispelSkillCompLogNode);
		node.DispelCount = count;
		return &node;
	}
	case Type::AbsorbBuff:
	case Type::AbsorbDebuff: {
		auto &node = MAKE(AbsorbContinuousSkillCompLogNode);
		node.AbsorbCount = count;
		return &node;
	}
	case Type::ChangeContinuousDuration: {
		auto &node = MAKE(ChangeContinuousDurationLogNode);
		node.ChangedDuration = def.BaseAmount;
		return &node;
	}
	case Type::RestoreMana: {
		auto &node = MAKE(RestoreManaSkillCompLogNode);
		node.RestoreCount = count;
		return &node;
	}
	case Type::ConsumeMana: {
		auto &node = MAKE(ConsumeManaSkillCompLogNode);
		node.ConsumeCount = count;
		return &node;
	}
	case Type::AbsorbMana: {
		auto &node = MAKE(AbsorbManaSkillCompLogNode);
		node.AbsorbCount = count;
		return &node;
	}
	case Type::RestoreNextMana: {
		auto &node = MAKE(RestoreNextManaSkillCompLogNode);
		node.RestoreCount = count;
		return &node;
	}
	case Type::DecreaseManaCostSelf: {
		auto &node = MAKE(DecreaseManaCostSkillCompLogNode);
		node.DecreaseCount = count;
		return &node;
	}
	case Type::Interrupt:
		return &MAKE(InterruptSkillCompLogNode);
	case Type::ChangeCurHPPercentSelf:
		return &MAKE(ChangeCurHPPercentSelfLogNode);
	default:
		return &MAKE(SummonLogNode);
	}
#undef MAKE
}

bool DoApplyInner(const SkillComp &comp, Unit &target, SkillCompLogNode &node)
{
	using Type = ActiveSkillCompType;
	const auto mana = int32_t(comp.BaseAmount());
	switch(comp.Active->Type) {
	case Type::DamageAtkFactor:
		return DoDamageAtkFactor(comp, target, *node.As<DamageSkillCompLogNode>());
	case Type::DamageDefFactor:
		return DoDamageDefFactor(comp, target, *node.As<DamageSkillCompLogNode>());
	case Type::DamageMaxHPPercent:
	case Type::DamageCurHPPercent:
	case Type::DamageReducedHPPercent:
	case Type::DamageMaxHPPercentWorldBoss:
	case Type::DrainDamageHPPercent:
		return DoDamagePercent(comp, target, *node.As<DamageSkillCompLogNode>());
	case Type::DamageSkillOutput:
		return DoDamageSkillOutput(comp, *node.As<DamageSkillCompLogNode>());
	case Type::DamageTransfered:
		return DoDamageTransfered(comp, *node.As<DamageSkillCompLogNode>());
	case Type::DamageTransferedDOT:
		return DoDamageTransferedDOT(comp, *node.As<DamageSkillCompLogNode>());
	case Type::HealAtkFactor:
	case Type::HealMaxHPPercent:
		return DoHeal(comp, *node.As<HealSkillCompLogNode>());
	case Type::DispelBuff:
	case Type::DispelDebuff:
	case Type::DispelSelfContinuous:
		return DoDispel(comp, target, *node.As<DispelSkillCompLogNode>());
	case Type::AbsorbBuff:
	case Type::AbsorbDebuff:
		return DoAbsorb(comp, target, *node.As<AbsorbContinuousSkillCompLogNode>());
	case Type::ChangeContinuousDuration:
		return DoChangeDuration(comp, target, *node.As<ChangeContinuousDurationLogNode>());
	case Type::RestoreMana:
		node.As<RestoreManaSkillCompLogNode>()->Result = target.ApplyMana(mana);
		return true;
	case Type::ConsumeMana:
		node.As<ConsumeManaSkillCompLogNode>()->Result = target.ApplyMana(-mana);
		return true;
	case Type::AbsorbMana: {
		auto &absorb = *node.As<AbsorbManaSkillCompLogNode>();
		absorb.TargetResult = target.ApplyMana(-mana);
		if(absorb.TargetResult < 0)
			absorb.OwnerResult = comp.Owner.RestoreNextMana(-absorb.TargetResult);
		return true;
	}
	case Type::RestoreNextMana:
		node.As<RestoreNextManaSkillCompLogNode>()->Result = target.RestoreNextMana(mana);
		return true;
	case Type::DecreaseManaCostSelf:
		if(&target != &comp.Owner || comp.Actor.ActorType != SkillActorType::Skill || comp.Actor.SkillType == SkillType::Attack)
			return false;
		node.As<DecreaseManaCostSkillCompLogNode>()->Result = target.ChangeManaCost(-mana);
		return true;
	case Type::Interrupt:
		return DoInterrupt(comp, target, *node.As<InterruptSkillCompLogNode>());
	case Type::ChangeCurHPPercentSelf:
		return DoChangeCurHP(comp, target, *node.As<ChangeCurHPPercentSelfLogNode>());
	case Type::Summon:
		return DoSummon(comp, target, *node.As<SummonLogNode>());
	default:
		return false;
	}
}

bool DoApplyDamage(Unit &owner, const SkillComp *comp, DamageSkillCompLogNode &node)
{
	using enum CombatEventType;
	const EventTeller tell(owner, comp, node);
	Unit *const target = tell.Param.Target, *const caster = tell.Param.Caster;
	if(!caster || !target || !target->IsLive())
		return false;
	const float before = target->CurHPRate();
	if(comp)
		DoApplyPreFeature(*comp, node);
	if(!target->ApplyHit(*caster, node)) {
		node.Damage = 0;
		return true;
	}
	if(target->ApplyImmune(comp, node))
		return true;
	if(node.IgnoreEvent)
		node.AddDetailLog("Ignored Event by Feature");
	else
		tell(*target, OnBeingPreHit);
	caster->ApplyCritical(*target, node);
	if(comp)
		DoApplyPostFeature(*comp, node);
	tell(*target, OnBeingHitAlways);
	if(!node.IgnoreEvent) {
		tell(*target, OnBeingHit);
		tell(*caster, OnActiveHit);
		if(node.IsCritical)
			tell(*caster, OnCriticalHit);
	}
	owner.Dungeon.ApplyDungeonFeature(node);

	const int64_t damage = TruncToInt64(node.Damage);
	node.PreHP = target->CurHP;
	target->ApplyDamage(damage);
	node.CurHP = target->CurHP;
	node.AddDetailLog("FinalDamage : {0}", damage);
	node.AddDetailLog("PreHP: {0}, CurHP : {1}", node.PreHP, node.CurHP);
	if(!node.IgnoreEvent) {
		tell(*caster, OnActivePostHit);
		tell(*target, OnBeingPostHit);
	}

	const EventParam param = EventParam::OfUnit(*target);
	if(target->IsLive()) {
		constexpr std::pair<float, CombatEventType> nearDeath[] = {{0.1f, OnNearDeath10},  {0.2f, OnNearDeath20},
		                                                           {0.25f, OnNearDeath25}, {0.3f, OnNearDeath30},
		                                                           {0.4f, OnNearDeath40},  {0.5f, OnNearDeath50}};
		for(const auto &[share, eventType] : nearDeath)
			if(target->IsNearDeath(share)) {
				target->OnEvent(eventType, param, node);
				break;
			}
		constexpr std::pair<float, CombatEventType> lost[] = {
		    {0.1f, OnDamagedHP10}, {0.2f, OnDamagedHP20}, {0.25f, OnDamagedHP25}, {0.4f, OnDamagedHP40}, {0.5f, OnDamagedHP50}};
		for(const auto &[share, eventType] : lost)
			for(int32_t i = target->IsDamageHPPercent(before, share); i > 0; --i)
				target->OnEvent(eventType, param, node);
		return true;
	}
	target->OnEvent(OnDead, param, node);
	if(!target->IsLive()) {
		caster->OnEvent(OnKill, param, node);
		target->OnEvent(OnDeadCompletely, param, node);
	}
	return true;
}

bool DoApplyHeal(Unit &owner, const SkillComp *comp, HealSkillCompLogNode &node)
{
	const EventTeller tell(owner, comp, node);
	Unit *const target = tell.Param.Target, *const caster = tell.Param.Caster;
	if(!caster || !target || !target->IsLive())
		return false;
	if(comp)
		DoApplyPreFeature(*comp, node);
	if(!node.IgnoreEnhance) {
		caster->ApplyEnhance(std::array{EnhanceType::Heal}, node);
		target->ApplyEnhance(std::array{EnhanceType::IncomingHeal}, node);
	}
	caster->ApplyCritical(node);
	if(comp)
		DoApplyPostFeature(*comp, node);
	node.AppliedHeal = target->ApplyHeal(TruncToInt64(node.Heal));
	node.AddDetailLog("FinalHeal : {0}", node.FinalHeal());
	if(node.IgnoreEvent)
		return true;
	tell(*target, CombatEventType::OnHealed);
	tell(*caster, CombatEventType::OnHeal);
	if(target->CurHP == target->MaxHP())
		tell(*target, CombatEventType::OnHealedMaxHp);
	if(caster == target)
		tell(*target, CombatEventType::OnHealedSelf);
	if(float(node.AppliedHeal) > node.Heal)
		tell(*target, CombatEventType::OnHealedOver);
	return true;
}

// Dispelling and stealing stacks

uint32_t DispelSkillCompLogNode::DoDispel(SkillEffectInst &inst)
{
	if(!inst.Def->IsDispel || !DispelCount || !inst.StackCount())
		return 0;
	DispelList.push_back(inst.ObjectId);
	DispelUidList.push_back(inst.Uid());
	const uint32_t taken = inst.DoOver(DispelCount);
	DispelCount -= taken;
	Result += taken;
	AddDetailLog("Dispel {0}, stackCount {1}", inst.Name(), taken);
	return taken;
}

uint32_t AbsorbContinuousSkillCompLogNode::DoAbsorb(Unit &caster, Unit &target, SkillEffectInst &inst)
{
	if(!inst.Def->IsDispel || !AbsorbCount || !inst.StackCount())
		return 0;
	if(IsRecordingDetails())
		AddDetailLog("Try Absorb {0}'s {1}, stackCount {2}", target.Name(), inst.Name(), AbsorbCount);
	const uint32_t taken = inst.DoOver(AbsorbCount);
	if(!taken)
		return 0;
	ContinuousList.push_back(inst.ObjectId);
	ContinuousUidList.push_back(inst.Uid());
	AbsorbCount -= taken;
	Result += taken;

	if(!ResultInst && !inst.Def->IsUniqueInUnit)
		for(size_t i = 0; i < caster.ContinuousList.size() && !ResultInst; ++i)
			if(caster.ContinuousList[i]->Uid() == inst.Uid())
				ResultInst = caster.ContinuousList[i];
	if(ResultInst) {
		if(ResultInst->Def->Stackable)
			ResultInst->DoStack(int32_t(taken));
		ResultInst->ResetDuration();
	}
	else {
		ResultInst = &inst.Clone(caster, taken);
		ResultInst->ResetDuration();
		caster.ApplySkillEffect(*ResultInst, *this);
		ResultInst->OnDoApply(*this);
	}
	if(IsRecordingDetails())
		AddDetailLog("Apply to {0} with {1}, stackCount {2} : {3}", caster.Name(), ResultInst->Name(), ResultInst->StackCount(),
		             ResultInst->CurDuration());
	AddDetailLog("Absorb {0}, stackCount {1}", inst.Name(), taken);
	return taken;
}

} // namespace Tavro
