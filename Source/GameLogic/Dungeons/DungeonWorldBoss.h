#pragma once

#include "GameLogic/Dungeons/SoloDungeon.h"

namespace Tavro {

/// One character's fight against a boss that many fight at the same time, each in a dungeon of their own. The host keeps the
/// boss's hit points; this dungeon fights a copy of it, reports the damage that its party does and takes in what the
/// others did.
class DungeonWorldBoss : public SoloDungeon {
public:
	explicit DungeonWorldBoss(ICombatBridge &bridge);

	static const GameData::DungeonCriteriaType DungeonCriteriaType;

	/// Call it before the stage is entered.
	void InitBossHP(int64_t maxHP, int64_t curHP) { _bossHP = {maxHP, curHP}; }
	bool Load(uint64_t uid);

	/// The host's answer to a report of damage: what the boss has left, and how much of the drop was this party's.
	void OnWorldBossDamage(int64_t newHP, int64_t myDamage);
	void OnWorldBossDungeonCompleted(uint64_t stageUid) { OnStageCompleted(stageUid); }
	void OnWorldBossDungeonStop() { Stop(); }
	/// The boss's HP in the host's last answer.
	int64_t CurBossHP() const { return _bossHP.Cur; }

	uint32_t GetMonsterLevel() const override;
	/// One for each number of mages.
	std::string GetFormationKey(const std::vector<UnitPtr> &units) const override;

protected:
	std::shared_ptr<Stage> CreateNewStage(uint64_t nextStageUid) override;
	void EnterStage(DungeonLogNode &step) override;
	void TellResult(bool isStopped) override;
	void Tick(uint64_t deltaTime, DungeonLogNode &step) override;

private:
	BossHP _bossHP;
	/// In the whole fight, and since the last report.
	int64_t _totalDamage = 0, _currentDamage = 0;
	bool _isRequestingDamage = false;
};

} // namespace Tavro
