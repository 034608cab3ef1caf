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
/// One of a character's skill places. The skill in it grows with its mastery.
struct SkillSlot {
	std::string DbId;
	uint32_t Mastery = 0;

	static SkillSlot Create(const DBSchema::DBSkillSlot &record);
	static SkillSlot Create(const SharedSkillSlot &record);
};
} // namespace GameLogic

/// One thing that a unit can do: its basic attack, a skill that fires when its mana is full, with or without a cast
/// or a channel, a relic that rides along with another skill, or a passive skill that lays effects on the unit when
/// a fight begins. The kinds differ in how their time runs; what they do stands in the definition.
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
	/// Level and mastery are among these values.
	SkillActor Actor;

	const std::string &Name() const { return Def.Name; }
	/// Whether the unit can use it: all kinds but the passive ones.
	bool IsUsable() const { return !IsPassive(); }
	bool IsPassive() const { return Def.Type == SkillType::Passive || Def.Type == SkillType::External; }
	SkillActionType GetSkillActionType() const;
	bool IsImmune() const { return Def.IsImmune; }
	uint32_t Level() const { return Actor.Level; }
	/// Refuses more than 100,000.
	void SetLevel(uint32_t level);
	void AddLevel() { ++Actor.Level; }

	int32_t GetManaCost() const { return _manaCost + _changedManaCost; }
	/// A relic adds its cost to the skill that it rides on; a monster's timed skill costs nothing.
	void SetChanagedManaCost(int32_t change) { _changedManaCost = change; }
	void ResetManaCost() { _manaCost = 0; }

	/// Starts a use; none when it can't start. The relic that rides on this skill acts at once.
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

	/// The relic that acts whenever this skill is used.
	std::shared_ptr<Skill> Relic;
	/// An external skill's end, in epoch milliseconds; 0 for none.
	uint64_t ValidTimestamp = 0;

private:
	void TickChannel(uint64_t deltaTime, TickLogNode &tick);
	/// The components fire, in their fixed order.
	void InvokeSkill(SkillActionLogNode &node);
	void InvokeSkillComp(const std::vector<SkillCompInfo> &list, SkillActionLogNode &node);
	/// Raises an event of this use on the owner.
	void Tell(CombatEventType eventType, SkillActionLogNode &node);
	/// Lays the passive components' effects on the owner.
	bool OnActive(CombatLogNode &logNode);

	int32_t _manaCost, _changedManaCost = 0;
	uint64_t _invokeTime, _actionTime;
	/// The clock of this use.
	uint64_t _curTime = 0;
	bool _isInvoked = false, _isActioned = false;
	Tavro::ObjectId _target;

	bool _isCasting = false, _isChanneling = false;
	/// Of the cast or the channel.
	uint64_t _timeLeft = 0;
	/// Of a channel: time to the next tick, lengths after all enhancements, and the ticks that began so far.
	uint64_t _nextTick = 0, _enhancedChannelingTime = 0, _enhancedChannelingTick = 0;
	uint32_t _tickCount = 0;
	struct ChannelTick {
		uint64_t CurTime = 0;
		bool IsInvoked = false;
	};
	std::vector<ChannelTick> _ticks;
};

} // namespace Tavro
