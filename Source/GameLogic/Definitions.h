#pragma once

#include "GameLogic/Enums.h"
#include "GameLogic/GameDataTypes.h"
#include "GameLogic/Position.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Tavro {

class GameDataTables;

/// Game data describes skills by names, keys and pieces of JSON. Reading those during a fight would be too slow, so each
/// revision of the data is converted once into the definitions below: numbers, members of enumerations and pointers.
/// Invalid records are reported then, and left out.

/// Decides whether a component, a feature or a passive applies, and how many times. Each type uses only some of the fields.
struct ConditionDef {
	uint64_t Uid = 0;
	ConditionCompType Type = ConditionCompType::None;
	/// The unit that the condition looks at.
	SkillTargetType Criteria = SkillTargetType::None;
	/// It applies as often as its count says; otherwise once for any count above 0.
	bool Countable = false;
	/// How it joins the conditions before it in a group.
	GameData::ConditionCaseType CaseType = {};

	/// The value to compare with: a DungeonType, RoleType, ClassType, ImmuneType, MezType, SkillType, SkillAttributeType,
	/// SkillActorType, SkillAreaType or SkillResultType, or a number of hits.
	int32_t Value = 0;
	float Percent = 0;
	CompareCriteriaType Compare = CompareCriteriaType::None;
	SelectCriteriaType Select = SelectCriteriaType::None;
	/// Milliseconds of combat.
	uint64_t DungeonTime = 0;
	/// A skill's base uid or an effect's uid; 0 for any.
	uint64_t WantedUid = 0;
	/// Filters over continuous effects.
	ContinuousBenefitType BenefitType = ContinuousBenefitType::None;
	ContinuousGroupType GroupType = ContinuousGroupType::None;
	ContinuousDispelType IsDispel = ContinuousDispelType::None, IsOwner = ContinuousDispelType::None;
};
using ConditionDefs = std::vector<ConditionDef>;

/// Changes one application of an active component.
struct FeatureDef {
	uint64_t Uid = 0;
	SkillFeatureType Type = SkillFeatureType::None;
	ConditionDefs Conditions;

	/// The factor of an amplification or a drain, or the part of the defence that still counts.
	float Factor = 1;
	Tavro::EnhanceType EnhanceType = Tavro::EnhanceType::None;
	int32_t BaseAbsolute = 0;
	float BasePercent = 0;
	SkillFeatureIgnoreType IgnoreType = SkillFeatureIgnoreType::None;
	SkillFeatureForceType ForceType = SkillFeatureForceType::None;
};

/// A component with an immediate result: damage, a heal, mana, a dispel ...
struct ActiveDef {
	uint64_t Uid = 0;
	std::string Name;
	ActiveSkillCompType Type = ActiveSkillCompType::None;
	uint32_t BaseAmount = 0;
	float LevelModifier = 0, ApFactor = 0;
	/// Its amount and factor are multiplied by the stacks of the effect that applies it.
	bool Stackable = false;
	/// The log gets a result node for each target; otherwise one for all of them.
	bool IsEachTarget = true;
	std::vector<FeatureDef> FeatureList;

	/// Flags that follow from the type.
	bool IsDamage = false, CanAreaEffect = false, ForceHit = false, IgnoreDefence = false, IgnoreCritical = false,
	     IgnoreEvent = false, IgnoreEnhance = false;

	/// The part of a drain's damage that heals; 0 for none.
	float DrainFactor = 0;
	/// Filters for the effects that an absorb or a change of duration acts on; None or 0 for any.
	uint64_t ContinuousUid = 0;
	ContinuousBenefitType BenefitType = ContinuousBenefitType::None;
	ContinuousGroupType GroupType = ContinuousGroupType::None;
	std::vector<uint64_t> MonsterUids;
};

struct EffectDef;

/// An entry of a skill or an effect: how its targets are selected, the conditions, and the components that it applies to
/// them. An array entry has several components for the same targets.
struct SkillCompInfo {
	Tavro::SkillCompType SkillCompType = Tavro::SkillCompType::None;
	SkillTargetType Target = SkillTargetType::None;
	ConditionDefs Conditions;
	std::vector<const ActiveDef *> Actives;
	std::vector<const EffectDef *> Effects;
	uint64_t ArrayCompUid = 0;
	/// The key of the component or the array, for detail lines.
	std::string Key;

	/// Whether it hits an area: both the component and the kind of target must allow it.
	bool IsAreaEffect() const;
};

/// An entry of an effect that is applied when an event happens. Its results raise no hit events, and those of a tick are
/// never critical.
struct OnEventSkillCompInfo {
	CombatEventType EventType = CombatEventType::EventNone;
	SkillCompInfo Info;
};

/// The stat that scales a passive ("statType", else "absorbFactorType"), if any. Skill descriptions ask for it, since
/// such a passive grows with mastery.
GameData::StatType GetStatFactorType(const GameData::SkillPassiveInfoSpec &spec);

/// A passive component of a continuous effect: it changes how a unit fights, or reacts to hits.
struct PassiveDef {
	uint64_t Uid = 0;
	std::string Key, Name;
	PassiveSkillCompType Type = PassiveSkillCompType::None;
	/// The type by which units search for it; None for those that only react to events.
	PassiveSkillCompType PassiveType = PassiveSkillCompType::None;
	bool Stackable = false;
	int32_t BaseAbsolute = 0;
	float BasePercent = 0, LevelModifier = 0;
	/// The percent grows with the level.
	bool IsPassiveLevel = false;
	ConditionDefs Conditions;

	/// The stat that a bonus goes to, and the one that scales it (ST_None: none).
	GameData::StatType StatType = {}, StatFactorType = {};
	Tavro::EnhanceType EnhanceType = Tavro::EnhanceType::None;
	/// True for chances, whose percents are added; other enhancements have an amount and a factor.
	bool IsProb = false;
	Tavro::SkillFactorType SkillFactorType = Tavro::SkillFactorType::None;
	Tavro::MezType MezType = Tavro::MezType::None;
	Tavro::ImmuneType ImmuneType = Tavro::ImmuneType::None;
	/// The part of the stat that makes up a barrier's size.
	float AbsorbFactor = 0;
	/// The targets of transferred damage, and the component that they receive.
	SkillCompInfo Transfer;
	float ReduceRate = 0;
};

/// A buff or a debuff.
struct EffectDef {
	uint64_t Uid = 0;
	std::string Name, IconName;
	ContinuousBenefitType BenefitType = ContinuousBenefitType::None;
	ContinuousGroupType GroupType = ContinuousGroupType::None;
	/// Milliseconds; 0 lasts until it is removed.
	uint32_t Duration = 0, TickDuration = 0;
	uint32_t CoolTime = 0;
	/// Every application adds another instance, instead of refreshing the one on the unit.
	bool IsUniqueInUnit = false;
	bool Stackable = false, IsDispel = false, IsVisible = false;
	uint32_t StackSpend = 0, InitStack = 0, MaxStack = 0, VisiblePriority = 0;
	std::vector<OnEventSkillCompInfo> OnEventList;
	std::vector<const PassiveDef *> Passives;
	/// The DamageTransferedDOT components of its entries and transfers; an instance has a damage pool for each.
	std::vector<const ActiveDef *> PooledActives;

	/// Bit masks of the kinds of passives, enhancements and events that the effect has, so that a search skips other
	/// effects with one test (see PassiveBit and EnhanceBit).
	uint32_t PassiveKinds = 0, EnhanceKinds = 0;
	uint64_t EventKinds[4] = {};
	void RegisterEvent(CombatEventType event);
	bool Handles(CombatEventType event) const;
};

uint32_t PassiveBit(PassiveSkillCompType type);
uint32_t EnhanceBit(EnhanceType type);

struct SkillDef {
	uint64_t Uid = 0, BaseUid = 0;
	std::string Key, Name;
	SkillType Type = SkillType::None;
	GameData::EquipGradeType Grade = {};
	GameData::SkillAttributeType Attribute = {};
	GameData::SkillResultType ResultType = {};
	int32_t ManaCost = 0;
	/// Milliseconds from the start of a use until its components are applied, and until its end.
	uint64_t InvokeTime = 0, ActionTime = 0;
	uint64_t CastingTime = 0, ChannelingTick = 0;
	/// Can't be interrupted.
	bool IsImmune = false;
	bool IsAreaEffect = false;
	/// The entries are applied in this order.
	std::vector<SkillCompInfo> ArrayList, ActiveList, EffectList;
	/// Effects that a passive skill or a relic applies to its owner.
	std::vector<SkillCompInfo> PassiveList;
};

struct MonsterDef {
	const GameData::MonsterInfoSpec *Spec = nullptr;
	MonsterGrade Grade = MonsterGrade::None;
};

/// Starting positions. An invalid entry is empty.
struct FormationDef {
	std::vector<std::optional<Vector2>> CharPositions, MonsterPositions;
};

/// The numbers of the configuration table that fights depend on.
struct CombatConfig {
	int32_t SkillActiveFactor = 500, SkillPassiveFactor = 500;
	float MasteryIncreasePercent = 0.01f;
	int32_t MasteryLevel = 100;
	/// Divisors of the growth per level, by StatType, for monsters and for equipment.
	std::array<int32_t, 10> StatFactors{}, EquipFactors{};
	/// Synthesis bonuses of equipment: {value, growth}, and those of the highest grade.
	std::array<float, 2> Synthesis{}, SynthesisPlus{};
	float ArenaMaxHPFactor = 1;
	/// Milliseconds between two reports of damage to the other members of a rift.
	uint64_t RiftDamageInterval = 5000;
	/// The last stage of the adventure, which can't be challenged.
	uint64_t FinalStageUid = 0;
	/// The attribute power that a skill gives, by its grade; empty for a grade without a record.
	std::array<std::optional<uint32_t>, 32> SkillGradePower{};
};

/// Everything that fights need of one revision of the game data. Dungeons hold it for as long as they use it, since
/// new data may arrive between two stages.
class Definitions {
public:
	/// The definitions of the game data that is loaded now. Built on first use after each load.
	static std::shared_ptr<const Definitions> Current();

	/// Each returns null when the record is missing or invalid.
	const SkillDef *GetSkill(uint64_t uid) const { return Find(_skills, uid); }
	const EffectDef *GetEffect(uint64_t uid) const { return Find(_effects, uid); }
	const ActiveDef *GetActive(uint64_t uid) const { return Find(_actives, uid); }
	const PassiveDef *GetPassive(uint64_t uid) const { return Find(_passives, uid); }
	const MonsterDef *GetMonster(uint64_t uid) const { return Find(_monsters, uid); }
	const FormationDef *GetFormation(uint64_t uid) const { return Find(_formations, uid); }
	const CombatConfig &Config() const { return _config; }

private:
	friend class DefinitionBuilder;
	template <class T> using Map = std::unordered_map<uint64_t, std::unique_ptr<T>>;
	template <class T> static const T *Find(const Map<T> &map, uint64_t uid)
	{
		const auto found = map.find(uid);
		return found == map.end() ? nullptr : found->second.get();
	}

	/// Keeps the records alive: units still point to them after newer data is loaded.
	std::shared_ptr<const GameDataTables> _tables;
	Map<SkillDef> _skills;
	Map<EffectDef> _effects;
	Map<ActiveDef> _actives;
	Map<PassiveDef> _passives;
	Map<MonsterDef> _monsters;
	Map<FormationDef> _formations;
	CombatConfig _config;
};

} // namespace Tavro
