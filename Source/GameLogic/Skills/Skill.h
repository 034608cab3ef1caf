#pragma once

#include "GameLogic/Definitions.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Skills/SkillActor.h"

namespace Tavro::DBSchema {
class DBSkill;
class DBSkillSlot;
} // namespace Tavro::DBSchema

namespace Tavro {

struct EventParam;
struct SharedSkillInfo;
struct SharedSkillSlot;
class Unit;

namespace GameLogic {
/// One of a character's skill slots. Its mastery strengthens the skill in it.
struct SkillSlot {
	std::string DbId;
	uint32_t Mastery = 0;

	static SkillSlot Create(const DBSchema::DBSkillSlot &record);
	static SkillSlot Create(const SharedSkillSlot &record);
};
} // namespace GameLogic

/// A skill of a unit: its basic attack, an active skill that it uses when its mana is full (instantly, by casting or by
/// channeling), a relic that is used together with an active skill, or a passive skill that applies effects to the unit when
/// a fight begins. The kinds differ in their timing; the definition says what they do.
class Skill {
public:
	Skill(const SkillDef &def, Unit &owner, uint32_t level = 1, uint32_t mastery = 0);
	/// None, and a message, when the data has no such skill.
	static std::shared_ptr<Skill> Create(uint64_t uid, Unit &owner);
	/// From a record of the player's skill; `slot` may be none.
	static std::shared_ptr<Skill> Create(const DBSchema::DBSkill &record, Unit &owner, const GameLogic::SkillSlot *slot);
	static std::shared_ptr<Skill> Create(const SharedSkillInfo &record, Unit &owner, const GameLogic::SkillSlot *slot);

	const SkillDef &Def;
	Unit &Owner;
	Tavro::ObjectId ObjectId;
	std::string DbId;
	/// What its components know about it, such as its level and mastery.
	SkillActor Actor;

	const std::string &Name() const { return Def.Name; }
	/// Whether the unit can use it, which is true of all kinds except the passive ones.
	bool IsUsable() const { return !IsPassive(); }
	bool IsPassive() const { return Def.Type == SkillType::Passive || Def.Type == SkillType::External; }
	SkillActionType GetSkillActionType() const;
	bool IsImmune() const { return Def.IsImmune; }
	uint32_t Level() const { return Actor.Level; }
	/// Refuses more than 100,000.
	void SetLevel(uint32_t level);
	void AddLevel() { ++Actor.Level; }

	int32_t GetManaCost() const { return _manaCost + _changedManaCost; }
	/// Changes the mana cost: a skill with a relic costs the relic's mana too.
	void SetChanagedManaCost(int32_t change) { _changedManaCost = change; }
	/// Makes the skill free, as a monster's timed skills are.
	void ResetManaCost() { _manaCost = 0; }

	/// Starts a use; none when it can't start. The linked relic is used at once.
	SkillActionLogNode *DoSkill(Unit *target, CombatLogNode &at);
	/// One step of the use under way.
	void Tick(uint64_t deltaTime, TickLogNode &tick);
	/// Whether there was something to cancel. The use still ends at its action time.
	bool OnCancelCasting(CombatLogNode &logNode);
	bool IsCasting() const { return _isCasting; }
	bool IsChanneling() const { return _isChanneling; }
	/// The use is over.
	bool IsActioned() const { return _isActioned; }
	/// The attack speed changed by this many milliseconds.
	void ResetSkillActionTime(int64_t diff);
	uint64_t SkillInvokeTime() const { return _invokeTime; }
	uint64_t SkillActionTime() const { return _actionTime; }

	/// A passive skill applies its effects on OnEnterCombat. Other skills and other events are ignored.
	bool OnEvent(CombatEventType eventType, const EventParam &param, CombatLogNode &logNode);

	/// The linked relic, which is used whenever this skill is.
	std::shared_ptr<Skill> Relic;
	/// An external skill's end, in epoch milliseconds; 0 for none.
	uint64_t ValidTimestamp = 0;

private:
	void TickChannel(uint64_t deltaTime, TickLogNode &tick);
	/// Applies the components, in their fixed order.
	void InvokeSkill(SkillActionLogNode &node);
	void InvokeSkillComp(const std::vector<SkillCompInfo> &list, SkillActionLogNode &node);
	/// Raises an event of this use on the owner.
	void Tell(CombatEventType eventType, SkillActionLogNode &node);
	/// Applies a passive skill's effects to the owner.
	bool OnActive(CombatLogNode &logNode);

	int32_t _manaCost, _changedManaCost = 0;
	uint64_t _invokeTime, _actionTime;
	/// Milliseconds since this use began.
	uint64_t _curTime = 0;
	bool _isInvoked = false, _isActioned = false;
	Tavro::ObjectId _target;

	bool _isCasting = false, _isChanneling = false;
	/// Milliseconds until the cast or the channel ends.
	uint64_t _timeLeft = 0;
	/// Of a channel: the time until the next tick, the lengths of the channel and a tick after enhancements, and the number
	/// of ticks that have begun.
	uint64_t _nextTick = 0, _enhancedChannelingTime = 0, _enhancedChannelingTick = 0;
	uint32_t _tickCount = 0;
	struct ChannelTick {
		uint64_t CurTime = 0;
		bool IsInvoked = false;
	};
	std::vector<ChannelTick> _ticks;
};

} // namespace Tavro
