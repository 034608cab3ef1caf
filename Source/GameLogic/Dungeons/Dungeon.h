#pragma once

#include "GameLogic/Definitions.h"
#include "GameLogic/Dungeons/CombatBridge.h"
#include "GameLogic/Dungeons/Stage.h"
#include "GameLogic/Log/FlowLogNodes.h"
#include "GameLogic/Units/Unit.h"
#include "Utils/CombatRandom.h"
#include "Utils/TavroTime.h"
#include "Utils/TavroTimer.h"
#include "Utils/TavroValue.h"

#include <optional>

namespace Tavro {

class Npc;
struct SharedMemberInfo;

/// The simulation of one party's fights. It owns the party, the stage with its monsters, the invisible structures and the
/// random generator, and advances them all in steps of 300 ms. Each step produces one log record.
///
/// The host creates a dungeon, loads it, creates the party's units and enters. After that it calls UpdateState regularly to get
/// the new records. Only one thread at a time may use a dungeon; different dungeons are independent of each other.
class Dungeon {
public:
	static constexpr uint64_t StepTime = 300;

	Dungeon(ICombatBridge &bridge, Tavro::DungeonType type, ObjectClass objectClass);
	Dungeon(const Dungeon &) = delete;
	Dungeon &operator=(const Dungeon &) = delete;
	virtual ~Dungeon();

	ICombatBridge &Bridge;
	const Tavro::DungeonType DungeonType;
	const Tavro::ObjectId ObjectId;
	std::string DbId;
	uint64_t Uid = 0;
	GameData::AreaType AreaType = {};
	CombatRandom Random;
	/// Declared before the units, whose destructors return their effects to it.
	EffectPool Effects;
	/// The definitions of the data revision with which the current stage began.
	const Definitions &Defs() const { return *_definitions.back(); }

	// Control by the host

	virtual std::shared_ptr<DungeonLogNode> EnterDungeon(std::vector<UnitPtr> units, uint64_t curStageUid);
	/// Runs the steps that are due, ten at most, and returns their log nodes in order.
	std::vector<std::shared_ptr<DungeonLogNode>> UpdateState(uint64_t now = TavroTime::UtcNowULong());
	/// The same, appending to a list that the caller reuses.
	void UpdateState(uint64_t now, std::vector<std::shared_ptr<DungeonLogNode>> &steps);
	void Pause(uint64_t nextGuideUid, DungeonLogNode *step);
	void Resume() { _isPause = false; }
	bool IsPause() const { return _isPause; }
	/// The host's answer to a result: the next stage. Throws when the dungeon is in neither Win nor Lose, unless a challenge has
	/// begun meanwhile.
	void OnStageCompleted(uint64_t stageUid);
	virtual void UpdateStage(uint64_t curStageUid) { _nextStageUid = curStageUid; }
	/// Cancels a wait that is running.
	void ResetDungeonState()
	{
		_waitingTime = 0;
		_waitNextState = DungeonState::None;
	}
	/// True for a fight that this process displays: each record has a snapshot object and detail lines. A server only sends the
	/// records, so it encodes the snapshot at once and writes no details.
	bool IsLocal = true;

	// State

	DungeonState State() const { return _state; }
	bool IsInCombat() const { return State() == DungeonState::InCombat; }
	uint64_t CurStageTick() const { return _curStageTick; }
	/// Milliseconds of combat in this stage.
	uint64_t CurCombatTick() const { return _curCombatTick; }
	int32_t CurStageIndex() const { return _curStageIndex; }
	Stage *CurStage() const { return _curStage.get(); }
	std::vector<UnitPtr> CharList, StructureList;
	std::vector<uint64_t> AffixList, PartyBuffList;
	bool IsWin = false;
	virtual int32_t GetStageCount() const { return 0; }
	virtual bool GetIsChallenging() const { return false; }
	virtual uint32_t GetChallengeCount() const { return 0; }
	/// Whether a developer decides how fights end.
	bool Test_OutcomeControl() { return Bridge.Test_BoolValue(); }
	/// Whether test characters can die.
	virtual bool GetAllowExtermination() const { return true; }

	// Scaling of its monsters

	virtual uint32_t GetMonsterLevel() const { return 0; }
	virtual float GetMonsterMod() const { return 0; }
	virtual float GetAttributeModifier() const { return 1; }
	/// Which units the tutorial allows to use skills now.
	virtual PauseTargetType GetPauseTargetType() const { return PauseTargetType::PauseTarget_None; }

	// Queries by units, skills and selectors

	Unit *GetUnit(const Tavro::ObjectId &objectId) const;
	/// All units of its side, including itself and the dead; none outside combat. A summon invalidates the span.
	std::optional<std::span<const UnitPtr>> GetFriends(const Unit &unit) const;
	std::optional<std::span<const UnitPtr>> GetEnemies(const Unit &unit) const;
	/// The nearest living (or dead) unit for `order` 1, the second nearest for 2, and so on; none when there are fewer.
	Unit *GetNearestEnemy(const Unit &actor, int32_t order, bool isAlive) const;
	Unit *GetNearestFriend(const Unit &actor, int32_t order, bool isAlive) const;
	float GetDistance(const Unit *actor, const Unit *target) const;
	/// Calls action(unit) for the party, the stage's monsters and the structures. Monsters that are summoned meanwhile are left
	/// out.
	template <class F> void DoUnitAction(F &&action);

	// Notifications from units

	/// Called after each skill and attack: all units update their effects.
	void OnAction(CombatLogNode &logNode);
	void OnDeadCompletely(Unit &unit, CombatLogNode &logNode);
	bool SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode);
	/// Changes a hit by the rules of this kind of dungeon, before it takes HP.
	virtual void ApplyDungeonFeature(DamageSkillCompLogNode &) {}
	virtual void OnPauseEvent(Unit *, PauseCommandType, DungeonLogNode &, std::initializer_list<int32_t> /*args*/) {}

	// The party

	/// The unit's deck for this kind of dungeon, from the host.
	virtual std::unique_ptr<Deck> GetCurrentDeck(Unit &) { return nullptr; }
	/// The key of the formation in which these units begin.
	virtual std::string GetFormationKey(const std::vector<UnitPtr> &units) const;
	void UpdateCharList(std::vector<UnitPtr> units);
	void UpdateCharacters(std::vector<UnitPtr> units);
	void UpdateCharacters(bool isDataUpdated);
	void UpdateMemberInfos(const std::vector<std::shared_ptr<SharedMemberInfo>> &memberInfos);
	UnitPtr CreateCharacter(const SharedMemberInfo &memberInfo);
	/// Accepts any unit. It joins the fight when the host next passes the whole party.
	bool JoinDungeon(const UnitPtr &joinUnit) const { return joinUnit != nullptr; }
	void LeaveDungeon(const std::string &dbId);
	/// Adds companions for the empty places of the party.
	virtual std::vector<UnitPtr> FillNpc(std::vector<UnitPtr> units);
	bool AddExternalSkill(uint64_t skillUid, uint64_t timestamp);
	bool RemoveExternalSkill(uint64_t skillUid);
	void UpdateAutoHuntingBuff(uint64_t buffEndTimestamp);

	// Per-step state and limits

	/// Components can trigger each other without end, so the depth of nesting and the number of applications in a step are
	/// counted and limited.
	uint32_t StackCount = 0, DoApplyCallCount = 0;
	static constexpr uint32_t DeepestStack = 1000, MostApplications = 10000;
	/// Removes a unit from the fight. Effects may still refer to it as their caster, so it is kept until the end of the next
	/// stage.
	void Retire(UnitPtr unit);

protected:
	static constexpr CombatErrorLog<CombatLogCategory::Dungeon> LogError{};

	virtual std::shared_ptr<Stage> CreateNewStage(uint64_t /*nextStageUid*/) { return nullptr; }
	virtual std::shared_ptr<Npc> CreateNpcInstance();
	virtual std::vector<RequestParam> GetRequireParams() { return {}; }
	virtual uint64_t GetExploreTime() { return 2000; }
	virtual void SetCharPositions(const std::vector<UnitPtr> &units);
	/// Fills the snapshot, or a new one when there is none yet.
	virtual void TakeSnapshot(std::shared_ptr<SharedInstance> &snapshot) const;
	std::shared_ptr<SharedInstance> GetSharedInstance() const;
	std::shared_ptr<DungeonLogNode> NewStep() const;
	/// The record that the host gets when it enters the dungeon, with the current time.
	std::shared_ptr<DungeonLogNode> NewFirstStep();
	/// Gives the companions among `units` the lowest level of the characters among them, and skills that mirror those of
	/// the first character in `models` with a full rotation.
	static void MatchNpcs(const std::vector<UnitPtr> &units, const std::vector<UnitPtr> &models);
	void LogUnsupportedState() const;

	// One step, by state
	virtual void Tick(uint64_t deltaTime, DungeonLogNode &step);
	virtual void TickInCombat(uint64_t deltaTime, DungeonLogNode &step);
	virtual void Exploration(DungeonLogNode &step);
	virtual void EnterStage(DungeonLogNode &step);
	void OnEnterCombat(DungeonLogNode &step);
	virtual void OnFinishCombat(CombatLogNode &logNode);
	void FinishStage(DungeonLogNode &step);
	virtual void OnFinishStage(CombatLogNode &logNode);
	void DoWaiting(uint64_t waitingTime, DungeonState nextState, const std::vector<RequestParam> &params = {});
	void TickWaiting(uint64_t deltaTime, DungeonLogNode &step);
	bool IsWaiting() const { return _waitingTime > StepTime || _isRequesting; }
	bool IsStageWin() const;
	bool IsStageLose() const;
	/// Ends the stage. Its monsters are kept for a while, since effects may still refer to them.
	void DropStage();
	/// Sets the kind of area from a dungeon's record.
	void SetArea(uint64_t areaUid);
	/// Enters Win or Lose and starts the five seconds that the host has to answer the result.
	void WaitForAnswer(bool isWin);
	void SetState(DungeonState state) { _state.Set(state); }

	TavroValue<DungeonState> _state = DungeonState::None;
	uint64_t _curTick = 0, _curStageTick = 15000, _curCombatTick = 0;
	bool _isFirst = true, _isPause = false, _isRequesting = false;
	int32_t _curStageIndex = 0;
	std::shared_ptr<Stage> _curStage;
	uint64_t _nextStageUid = 0, _waitingTime = 0;
	DungeonState _waitNextState = DungeonState::None;
	/// The wait for the host's answer after a stage, in real time.
	TavroTimer StopTimer;
	/// Whether the dungeon asks the host to destroy it when that wait is over.
	bool _asksForEnd = true;
	/// The last one is current. The older ones are kept for the skills that still refer to them.
	std::vector<std::shared_ptr<const Definitions>> _definitions;
	/// The units that left during this stage, and during the one before.
	std::vector<UnitPtr> _retired, _retiredBefore;

private:
	/// Runs one step: a wait, or the work of the current state.
	std::shared_ptr<DungeonLogNode> MakeStep();
	/// Switches to the current game data; true when it has changed.
	bool UpdateDefinitions();
	UnitPtr CreateNpc(GameData::ClassType classType, uint32_t level);
	void UpdateNpc(Npc &npc, uint32_t level);

	uint64_t _now = 0;
	/// Reused by a server to encode the snapshot of each step.
	std::shared_ptr<SharedInstance> _snapshot;
	PacketWriter _encoder;
};

/// Sorts units by class, warriors first. Units of the same class keep their order.
void SortByClass(std::vector<UnitPtr> &units);
/// Throws when the formation is broken or too small.
void PlaceUnits(const std::vector<UnitPtr> &units, const std::vector<std::optional<Vector2>> *positions,
                std::string_view formationKey, Vector2 direction);

/// Counts the nesting depth of components and effects, which trigger each other through events.
class TavroStackTrace {
public:
	explicit TavroStackTrace(Dungeon &dungeon) : _dungeon(dungeon) { ++_dungeon.StackCount; }
	TavroStackTrace(const TavroStackTrace &) = delete;
	~TavroStackTrace() { --_dungeon.StackCount; }
	bool IsValid() const { return _dungeon.StackCount <= Dungeon::DeepestStack; }

private:
	Dungeon &_dungeon;
};

template <class F> void Dungeon::DoUnitAction(F &&action)
{
	// Counted first, since a character's action can summon monsters, too.
	const std::shared_ptr<Stage> stage = _curStage;
	const size_t monsters = stage ? stage->MonsterList.size() : 0;
	for(size_t i = 0; i < CharList.size(); ++i)
		action(*CharList[i]);
	for(size_t i = 0; i < monsters; ++i)
		action(*stage->MonsterList[i]);
	for(size_t i = 0; i < StructureList.size(); ++i)
		action(*StructureList[i]);
}

template <class Wants, class F> void Unit::VisitEffects(Wants &&wants, F &&visit)
{
	const auto one = [&](SkillEffectInst *effect) {
		if(wants(*effect->Def) && effect->CheckActive(*this))
			visit(*effect);
	};
	for(size_t i = 0; i < ContinuousList.size(); ++i)
		one(ContinuousList[i]);
	Dungeon.DoUnitAction([&](Unit &other) {
		if(&other == this)
			return;
		for(size_t i = 0; i < other.ContinuousList.size(); ++i)
			if(other.ContinuousList[i]->IsAura())
				one(other.ContinuousList[i]);
		for(size_t i = 0; i < other.RelicPreContinuousList.size(); ++i)
			one(other.RelicPreContinuousList[i]);
		for(size_t i = 0; i < other.RelicPostContinuousList.size(); ++i)
			one(other.RelicPostContinuousList[i]);
	});
	// A relic's effect counts for its own character only while a skill is under way.
	const auto relic = [&](SkillEffectInst *effect) {
		if(CurAction && CurAction->Def.Type != SkillType::Relic)
			one(effect);
	};
	for(size_t i = 0; i < RelicPreContinuousList.size(); ++i)
		relic(RelicPreContinuousList[i]);
	for(size_t i = 0; i < RelicPostContinuousList.size(); ++i)
		relic(RelicPostContinuousList[i]);
}

template <class F> void Unit::VisitPassives(PassiveSkillCompType type, F &&visit)
{
	VisitEffects([bit = PassiveBit(type)](const EffectDef &def) { return def.PassiveKinds & bit; },
	             [&](SkillEffectInst &effect) {
		             for(PassiveSkillComp &passive : effect.PassiveList)
			             if(passive.Def->PassiveType == type)
				             visit(passive, effect);
	             });
}

} // namespace Tavro
