#pragma once

#include "GameLogic/Formulas.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Skills/Skill.h"
#include "GameLogic/Skills/SkillComps.h"
#include "GameLogic/Skills/SkillEffectInst.h"
#include "GameLogic/Units/EventParam.h"
#include "GameLogic/Units/TavroFSM.h"
#include "Utils/TavroCombatLog.h"

#include <array>

namespace Tavro {

class Dungeon;

/// One of a unit's nine stats: the base value at its level, the permanent bonuses, and the final value after all effects on
/// the unit.
struct UnitStat {
	int64_t OrigStat = 0, AddStat = 0;
	/// The bonus of the relics in the current deck, which the next deck replaces.
	int64_t RelicStat = 0;
	/// The final value.
	int64_t Stat = 0;

	int64_t BaseStat() const { return OrigStat + AddStat + RelicStat; }
	void SetOrig(int64_t value)
	{
		OrigStat = value;
		Stat = BaseStat();
	}
	void Add(int64_t value)
	{
		AddStat += value;
		Stat = BaseStat();
	}
	void SetRelic(int64_t value)
	{
		RelicStat = value;
		Stat = BaseStat();
	}
};

/// The base of everything that fights: characters, monsters, companions and invisible structures. A unit belongs to one
/// dungeon and to the thread that steps it. Keep its id, not its address, from one step to the next.
class Unit {
public:
	Unit(Tavro::Dungeon &dungeon, ObjectClass type);
	Unit(const Unit &) = delete;
	Unit &operator=(const Unit &) = delete;
	virtual ~Unit();

	Tavro::Dungeon &Dungeon;
	const Tavro::ObjectId ObjectId;
	/// The server's id of the character. Monsters and companions have an empty one, which matches no character.
	std::string DbId;
	/// Its record in the game data.
	uint64_t Uid = 0;
	uint32_t Level = 0;
	GameData::ClassType ClassType = {};
	GameData::RoleType RoleType = {};
	Tavro::CombatSideType CombatSideType = Tavro::CombatSideType::None;
	/// Its radius, and the range of its attacks beyond both radii.
	float UnitSize = 0, AttackRange = 0;
	TavroPosition InitialPosition, Position, ArrivalPosition;

	bool IsLoaded() const { return _isLoaded; }
	virtual std::string Name() const { return {}; }
	virtual std::string CharName() const { return {}; }
	virtual std::string ModelName() const { return {}; }
	virtual std::string PortraitName() const { return {}; }
	/// Distance per second.
	virtual float MoveSpeed() const { return 2; }
	void InitStartPosition(const TavroPosition &pos);
	void ResetPosition(const TavroPosition &initial, const TavroPosition &current, const TavroPosition &arrival);
	float GetRange(const Unit &target) const { return AttackRange + UnitSize + target.UnitSize; }
	bool IsFriend(const Unit &other) const { return CombatSideType == other.CombatSideType; }

	// Stats

	std::array<UnitStat, 10> StatMap;
	std::array<uint32_t, 7> AttributePowerMap{};
	int64_t GetStat(GameData::StatType type) const { return size_t(type) < StatMap.size() ? StatMap[size_t(type)].Stat : 0; }
	int64_t MaxHP() const { return StatMap[1].Stat; }
	int64_t AttackSpeed() const { return StatMap[2].Stat; }
	int64_t AttackPower() const { return StatMap[3].Stat; }
	int64_t Defence() const { return StatMap[4].Stat; }
	int64_t Hit() const { return StatMap[5].Stat; }
	int64_t Evasion() const { return StatMap[6].Stat; }
	int64_t CritRate() const { return StatMap[7].Stat; }
	int64_t Resilience() const { return StatMap[8].Stat; }
	int64_t CritDmg() const { return StatMap[9].Stat; }
	uint32_t GetAttributePower(GameData::SkillAttributeType type) const
	{
		return size_t(type) < AttributePowerMap.size() ? AttributePowerMap[size_t(type)] : 0;
	}
	/// Recalculates all stats with the effects on the unit.
	void OnUpdateStat(CombatLogNode &logNode);

	// Life

	int64_t CurHP = 1, CurBarrier = 0;
	bool IsLive() const { return CurHP > 0; }
	float CurHPRate() const { return float(CurHP) / float(MaxHP()); }
	/// Draws whether the caster's action hits this unit, and marks a miss in the node.
	bool ApplyHit(Unit &caster, ActiveSkillCompLogNode &node);
	/// Whether the unit is immune. The node, if any, is marked.
	bool ApplyImmune(ImmuneType type);
	bool ApplyImmune(const SkillComp *comp, ActiveSkillCompLogNode &node);
	bool ApplyImmune(SkillEffectInst &effect, AddContinuousLogNode *node);
	/// Draws whether this unit's hit or heal is critical, and raises its amount. False when it can't be critical at all.
	bool ApplyCritical(Unit &target, DamageSkillCompLogNode &node);
	bool ApplyCritical(HealSkillCompLogNode &node);
	/// The defence that counts against this hit, after penetration.
	int64_t ApplyDefence(Unit *caster, DamageSkillCompLogNode &node);
	/// Takes HP, down to 0, and returns `damage`.
	int64_t ApplyDamage(int64_t damage);
	/// Restores HP up to the maximum and returns how much.
	int64_t ApplyHeal(int64_t heal);
	/// Sets the HP; a negative or too large value means full HP.
	int64_t ResetHP(int64_t hp);
	/// Takes a part of the current HP as a price, but never the last one. Returns how much.
	int64_t ConsumeHP(float hpRate, DamageSkillCompLogNode &node);
	bool IsNearDeath(float percent) const;
	/// How many times the lost HP passed another `percent` of the maximum since the HP stood at `preHPRate`.
	int32_t IsDamageHPPercent(float preHPRate, float percent) const;
	/// Whether the unit has a barrier.
	bool ApplyBarrier();
	void OnUpdateBarrier(CombatLogNode &logNode);
	bool InterruptCasting(Unit &caster, InterruptSkillCompLogNode &node);
	/// Handles a death that nothing prevented. Test units override it to stay alive.
	virtual bool OnDeadCompletely(const EventParam &param, CombatLogNode &logNode);
	/// A hit is about to take HP.
	virtual void OnBeingHit(const EventParam &, CombatLogNode &) {}

	// Enhancements: amounts that are added, increases that add up, decreases that multiply

	void GetEnhanceValue(EnhanceType type, float &abs, float &plus, float &minus, CombatLogNode &node);
	/// The value after the enhancements by the features in `node` and by the effects on this unit. It stays unchanged unless
	/// the node is that of a component or an action.
	float ApplyEnhance(std::span<const EnhanceType> types, float value, CombatLogNode *node);
	float ApplyEnhance(EnhanceType type, float value, CombatLogNode *node)
	{
		return ApplyEnhance(std::span(&type, 1), value, node);
	}
	/// The same for the damage or heal of the node itself.
	void ApplyEnhance(std::span<const EnhanceType> types, ActiveSkillCompLogNode &node);

	// Skills and mana

	std::shared_ptr<Skill> Attack;
	std::vector<std::shared_ptr<Skill>> ActiveSkills, PassiveSkills;
	/// The skill in use, until its IsActioned is true.
	std::shared_ptr<Skill> CurAction;
	/// The skill that the unit uses next, when its mana is full.
	std::shared_ptr<Skill> CurActiveSkill;
	int32_t CurMana = 0, MaxMana = 0, CurSkillIndex = 0;
	Tavro::ObjectId Summoner;

	bool IsCasting() const { return CurAction && CurAction->IsCasting(); }
	bool IsChanneling() const { return CurAction && CurAction->IsChanneling(); }
	/// Moves on in the row of skills: each call returns the one after the last.
	virtual std::shared_ptr<Skill> GetNextActiveSkill();
	/// A timed skill that is due. With `isInstant`, only one that is used in place of the next action.
	virtual std::shared_ptr<Skill> GetInstantSkill(bool isInstant);
	Skill *GetSkill(const Tavro::ObjectId &skillId) const;
	void AddSkill(std::shared_ptr<Skill> skill);
	/// None when the unit has no such skill. The list is empty: selectors choose the targets.
	std::optional<TargetList> GetAvailableTarget(const Tavro::ObjectId &skillId) const;
	/// Appends the unit when it is alive, or dead, as `state` asks.
	static void AddTarget(ActivateTargetState state, Unit &unit, TargetList &list);
	SkillActionLogNode *DoAction(Unit &target, CombatLogNode &at);
	SkillActionLogNode *DoAttack(Unit &target, CombatLogNode &at);
	virtual SkillActionLogNode *DoSkill(std::shared_ptr<Skill> skill, Unit &target, CombatLogNode &at);
	/// A skill, or the basic attack, was invoked.
	void OnSkill(Skill &skill, CombatLogNode &logNode);
	void OnAttack(Skill &skill, CombatLogNode &logNode);
	bool OnCancelCasting(CombatLogNode &logNode);
	void AddMana(int32_t count, CombatLogNode &logNode);
	int32_t ApplyMana(int32_t mana);
	int64_t ResetMana(int32_t value) { return CurMana = value; }
	int32_t RestoreNextMana(int32_t cost) { return _restoreNextMana += cost; }
	/// The mana that the unit gets when its current skill completes.
	int32_t NextMana() const { return _restoreNextMana; }
	int32_t ChangeManaCost(int32_t diff)
	{
		_maxManaDiff += diff;
		return diff;
	}

	// Effects and events

	std::vector<SkillEffectInst *> ContinuousList;
	Tavro::MezType MezState = Tavro::MezType::None;
	virtual void ApplySkillEffect(SkillEffectInst &effect, CombatLogNode &logNode);
	void CancelSkillEffect(SkillEffectInst &effect, CombatLogNode &logNode);
	/// Marks the effects as changed, for the next OnUpdateEffect.
	void IsUpdatedEffect() { _isUpdatedEffect = true; }
	/// Adds the pending effects, removes the ended ones, then recalculates stats, barrier and crowd control.
	void OnUpdateEffect(CombatLogNode &logNode);
	/// Whether the unit is under this kind of crowd control; MezType::All asks for any.
	bool ApplyMez(Tavro::MezType type);
	/// Passes an event to the effects that act on the unit; true when one of them reacted.
	bool OnEvent(CombatEventType eventType, const EventParam &param, CombatLogNode &logNode);
	/// Calls visit(effect) for each effect that acts on this unit: its own, then the others' auras in the dungeon's order,
	/// then its relic effects. Effects may be added during a visit. `wants(definition)` is a cheap filter that runs first.
	/// Both visitors are defined in Dungeon.h.
	template <class Wants, class F> void VisitEffects(Wants &&wants, F &&visit);
	template <class F> void VisitEffects(F &&visit)
	{
		VisitEffects([](const EffectDef &) { return true; }, visit);
	}
	/// Calls visit(passive, effect) for each passive component of a kind that acts on this unit.
	template <class F> void VisitPassives(PassiveSkillCompType type, F &&visit);
	/// Effects of a character's relics: in force during this skill, and waiting for the next one.
	std::vector<SkillEffectInst *> RelicPreContinuousList, RelicPostContinuousList;

	// The fight's course

	Tavro::UnitState UnitState() const { return FSM.CurState(); }
	TavroFSM FSM;
	void OnExploration(DungeonLogNode &step);
	virtual void OnEnterCombat(CombatLogNode &logNode);
	virtual void OnEnterCombatForSkill(CombatLogNode &logNode);
	virtual void Tick(uint64_t deltaTime, TickLogNode &tick);
	void OnFinishStage(CombatLogNode &logNode);
	void OnFinishCombat(CombatLogNode &logNode);
	void ResetUnitStatus();

protected:
	// Steps of loading

	/// Throws when the unit is loaded already. Only party members are loaded again, when new data arrives.
	void RefuseReload() const;
	/// Sets the stats from a row of a level table, such as "character.pc_level". Those tables have no critical damage.
	bool LoadBaseStats(std::string_view levelPrefix, uint32_t level, int64_t critDmg);
	bool LoadAttack(uint64_t skillUid);
	/// The last step: sets full HP and the position to the origin.
	void FinishLoading(uint64_t uid);
	/// Ticks the effects and then updates them. Invisible structures do nothing else in a step.
	void TickEffects(uint64_t deltaTime, TickLogNode &tick);
	void ReleaseEffects(std::vector<SkillEffectInst *> &effects);
	/// Adds the attribute power that the skill's grade gives.
	void AddAttributePower(const Skill &skill, CombatLogCategory category);
	void ActivatePassives(const std::vector<std::shared_ptr<Skill>> &skills, CombatLogNode &logNode);
	/// While the tutorial explains a class, only that class uses skills, apart from summoned monsters.
	bool MayUseSkill() const;
	void OnUpdateMez(CombatLogNode &logNode);
	void OnSkillStart(Skill &skill, CombatLogNode &logNode);

	std::vector<SkillEffectInst *> _tempList;
	bool _isLoaded = false, _isUpdatedEffect = false;
	int32_t _maxManaDiff = 0, _restoreNextMana = 0;
};

using UnitPtr = std::shared_ptr<Unit>;

/// Makes a node about a skill, an effect or an event, in the step of `at`. The caller adds it to the tree.
template <std::derived_from<SkillActorLogNode> T>
T &MakeActorNode(CombatLogNode &at, const Unit &owner, const Unit *caster, const Unit *target, const SkillActor *actor)
{
	T &node = at.Make<T>();
	node.OwnerId = owner.ObjectId;
	if(caster)
		node.CasterId = caster->ObjectId;
	if(target)
		node.TargetId = target->ObjectId;
	if(actor)
		node.SetSkillActorInfo(*actor);
	return node;
}
/// Makes the node for a component's result on one target. Without a component the result belongs to no skill.
template <std::derived_from<SkillCompLogNode> T>
T &MakeCompNode(CombatLogNode &at, const Unit &caster, const Unit *target, const SkillComp *comp)
{
	T &node = MakeActorNode<T>(at, caster, &caster, target, nullptr);
	node.ActiveCount = 1;
	if constexpr(std::derived_from<T, ActiveSkillCompLogNode>)
		node.IgnoreDefenceFactor = 0;
	if(comp) {
		node.SkillCompUid = comp->Uid();
		node.HasSkillComp = true;
		node.CompAttributeType = comp->Actor.AttributeType;
	}
	return node;
}

} // namespace Tavro
