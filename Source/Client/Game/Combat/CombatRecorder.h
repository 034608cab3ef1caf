#pragma once

#include "GameLogic/Log/SkillLogNodes.h"
#include "Utils/Mortal.h"

#include <map>
#include <unordered_map>

namespace Tavro {

struct SharedCharacter;

/// One skill on the timeline of a stage.
struct CombatRecordLogNode {
	/// Milliseconds since the fight began.
	uint64_t LogTime = 0;
	/// Keeps its step alive.
	std::shared_ptr<SkillActionLogNode> Node;

	std::string UidString() const;
};

/// What one of the party did, and what all of them did together.
struct DamageMeterValue {
	int64_t Damage = 0, Heal = 0, Hit = 0, TotalDamage = 0, TotalHeal = 0, TotalHit = 0;

	float DamageRatio() const { return Ratio(Damage, TotalDamage); }
	float HealRatio() const { return Ratio(Heal, TotalHeal); }
	float HitRatio() const { return Ratio(Hit, TotalHit); }

private:
	static float Ratio(int64_t part, int64_t total) { return total ? float(part) / float(total) : 0; }
};

/// The data of the combat record screens. The timeline is read incrementally: each entry is returned once, unless the reader
/// restarts from the beginning.
class ICombatRecordProvider {
public:
	virtual ~ICombatRecordProvider() = default;

	virtual uint64_t StageUid() const = 0;
	/// Both in milliseconds since the fight began. `EndTime` is 0 until the fight has ended.
	virtual uint64_t CurrentTime() const = 0;
	virtual uint64_t EndTime() const = 0;
	virtual bool IsFinished() const = 0;
	virtual const std::vector<CombatRecordLogNode> &LogNodes() const = 0;
	virtual const std::vector<std::shared_ptr<CombatLogNode>> &CombatLogNodes() const = 0;
	virtual void ReprocessFromTheFirst() = 0;
	virtual void OnProcessComplete() = 0;
	/// Null for a unit that was not in the party when the stage began.
	virtual const DamageMeterValue *GetDamageMeterValue(const ObjectId &unitId) const = 0;
	/// The unit that a character was when the stage began: each stage has units of its own. Empty if he was not there.
	virtual ObjectId UnitOf(const SharedCharacter &character) const = 0;
};

/// Records a stage's skills and damage while it is shown.
class CombatRecorder : public ICombatRecordProvider, public Mortal {
public:
	uint64_t StageUid() const override { return _stageUid; }
	uint64_t CurrentTime() const override { return _startTimestamp ? Since(_currentTimestamp) : 0; }
	uint64_t EndTime() const override { return Since(_endTimestamp); }
	bool IsRunning() const { return _startTimestamp && !_endTimestamp; }
	bool IsFinished() const override { return _startTimestamp && _endTimestamp; }
	const std::vector<CombatRecordLogNode> &LogNodes() const override { return _logNodes; }
	const std::vector<std::shared_ptr<CombatLogNode>> &CombatLogNodes() const override { return _combatLogNodes; }
	void ReprocessFromTheFirst() override;
	void OnProcessComplete() override;
	const DamageMeterValue *GetDamageMeterValue(const ObjectId &unitId) const override;
	ObjectId UnitOf(const SharedCharacter &character) const override;
	/// The party's total damage. It is kept until the first damage of the next stage.
	int64_t TotalDamageScore = 0;

	void Clear();
	void EnterStage(uint64_t stageUid);
	/// Only the first call after `Clear` sets the start time.
	void EnterCombat(uint64_t startTimestamp);
	void FinishStage(uint64_t endTimestamp) { _endTimestamp = endTimestamp; }
	void Update(const std::shared_ptr<DungeonLogNode> &dungeonLogNode);

private:
	uint64_t Since(uint64_t time) const { return time > _startTimestamp ? time - _startTimestamp : 0; }
	void Record(const std::shared_ptr<DungeonLogNode> &step, CombatLogNode &node, bool isOnTimeline, int depth);
	void UpdateHeal(const ObjectId &casterId, int64_t heal);
	void UpdateDamage(const ObjectId &casterId, const ObjectId &targetId, int64_t damage);

	std::vector<CombatRecordLogNode> _processedLogNodes, _logNodes;
	std::unordered_map<ObjectId, DamageMeterValue> _damageMeters;
	/// The party's units, by the ids of their records. Companions have no record of their own, only a kind.
	std::map<std::pair<std::string, uint64_t>, ObjectId> _units;
	std::vector<std::shared_ptr<CombatLogNode>> _combatLogNodes;
	uint64_t _startTimestamp = 0, _endTimestamp = 0, _currentTimestamp = 0, _stageUid = 0;
};

} // namespace Tavro
