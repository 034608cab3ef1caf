#pragma once

#include "GameLogic/Definitions.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Skills/SkillActor.h"
#include "GameLogic/SmallList.h"

#include <array>

namespace Tavro {

struct EventParam;
class SkillEffectInst;
class Unit;

/// A passive component of one effect on a unit.
struct PassiveSkillComp {
	const PassiveDef *Def = nullptr;
	int64_t BaseAbsolute = 0;
	float BasePercent = 0;
	/// Of a barrier: what is left of it, its size before enhancements, and what the last enhancement added.
	int64_t Amount = 0, OrigAmount = 0, EnhancedAmount = 0;
	/// An amount that one event of a hit stores for a later one: damage to reflect or to convert, or HP to heal.
	int64_t Carried = 0;
	ObjectId TauntTarget;
};

/// A buff or debuff on a unit, with or without a time limit. An aura belongs to its caster and acts on the members that were
/// selected when it began; a relic's effect is an aura that lasts for one skill.
///
/// The dungeon's EffectPool owns these objects and reuses them. One that was removed from its unit stays valid until the end
/// of the step.
class SkillEffectInst {
public:
	const EffectDef *Def = nullptr;
	Tavro::ObjectId ObjectId;
	SkillEffectInstType EffectInstType = SkillEffectInstType::Standard;
	/// For an aura both are its caster.
	Unit *Caster = nullptr, *Target = nullptr;
	/// What its components know about it.
	SkillActor Actor;
	std::vector<PassiveSkillComp> PassiveList;
	/// The units that an aura acts on.
	SmallList<Tavro::ObjectId, 4> Members;
	/// False for an aura whose members could not be selected.
	bool HasMemberList = false;
	/// The transferred damage that is still to be dealt, for each component that deals it over time.
	std::vector<std::pair<const ActiveDef *, int64_t>> DamagePools;
	int64_t *FindDamagePool(const ActiveDef &active);

	const std::string &Name() const { return Def->Name; }
	uint64_t Uid() const { return Def->Uid; }
	ContinuousBenefitType BenefitType() const { return Def->BenefitType; }
	bool IsAura() const { return EffectInstType != SkillEffectInstType::Standard; }
	uint32_t StackCount() const { return Def->Stackable ? _stackCount : 1; }
	bool IsMaxStack() const { return _stackCount == Def->MaxStack; }
	bool IsLive() const { return _state == SkillContinuousState::Alive && _stackCount; }
	bool IsDurationOver() const { return _isDurationExist && !_durationRemain; }
	uint64_t CurDuration() const { return _durationRemain; }
	uint64_t MaxDuration() const { return _durationMax; }
	/// The caster's stat when the effect began; attack speed and critical damage are 0.
	int64_t GetStat(GameData::StatType stat) const { return size_t(stat) < _stats.size() ? _stats[size_t(stat)] : 0; }

	/// Makes an effect that has no duration yet. The caller adds it to a unit.
	static SkillEffectInst &Create(const EffectDef &def, SkillEffectInstType type, Unit &caster, Unit &target,
	                               const SkillActor &actor);
	/// Copies the effect for another unit, with this number of stacks. It also restarts the duration of the original.
	SkillEffectInst &Clone(Unit &target, uint32_t stackCount);

	void SetDuration(uint64_t duration);
	void ResetDuration() { SetDuration(Def->Duration); }
	void SetDurationBigger(uint64_t duration);
	void ChangeDuration(int64_t diff);
	/// Adds or removes stacks at the unit's next update.
	void DoStack(int32_t diff) { _diffStackCount = diff; }

	void Tick(uint64_t deltaTime, TickLogNode &tick);
	bool OnEvent(CombatEventType eventType, const EventParam &param, CombatLogNode &logNode);
	void OnUpdateStack(CombatLogNode &logNode);
	/// Adds detail lines about the effect's components to the log.
	void OnDoApply(CombatLogNode &logNode);
	/// Ends the effect. Its unit removes it at the next update.
	void DoOver(CombatLogNode &logNode);
	/// Removes up to this many stacks and returns how many it removed.
	uint32_t DoOver(uint32_t stackCount);

	/// Whether it acts on this unit: it is the target, or a member of the aura.
	bool CheckActive(const Unit &unit) const;
	/// Adds the values of its passives for one kind of enhancement. `node` is a SkillActionLogNode or a SkillCompLogNode.
	void GetEnhanceValue(EnhanceType type, float &abs, float &plus, float &minus, CombatLogNode &node);

private:
	/// Adds the target's share of a damage transfer to the effect's pools and transfer barriers.
	bool OnUpdated(CombatEventType eventType, CombatLogNode &logNode);

	std::array<int64_t, 9> _stats{};
	SkillContinuousState _state = SkillContinuousState::Alive;
	uint32_t _stackCount = 0;
	int32_t _diffStackCount = 0;
	bool _isDurationExist = true;
	uint64_t _durationMax = 0, _durationRemain = 0, _tickRemain = 0;
};

/// Owns the effects of one dungeon and reuses their memory, since fights create them all the time.
class EffectPool {
public:
	SkillEffectInst &Make();
	/// Takes back an effect that its unit removed. It stays valid until EndStep, since callers may still use it.
	void Retire(SkillEffectInst &effect) { _retired.push_back(&effect); }
	/// Frees the retired effects for reuse.
	void EndStep();

private:
	std::vector<std::unique_ptr<SkillEffectInst>> _all;
	std::vector<SkillEffectInst *> _free, _retired;
};

inline uint32_t SkillActor::StackCount() const
{
	return Effect ? Effect->StackCount() : 1;
}

} // namespace Tavro
