#pragma once

#include "GameLogic/Dungeons/SoloDungeon.h"

namespace Tavro {

/// One character's fight against a boss that many players fight at the same time, each in a dungeon of their own. The host
/// keeps the boss's hit points. This dungeon has a copy of the boss, reports the damage of its party and gets the hit points
/// that the others have left.
class DungeonWorldBoss : public SoloDungeon {
public:
	explicit DungeonWorldBoss(ICombatBridge &bridge);

	static const GameData::DungeonCriteriaType DungeonCriteriaType;

	/// Call it before the stage is entered.
	void InitBossHP(int64_t maxHP, int64_t curHP) { _bossHP = {maxHP, curHP}; }
	bool Load(uint64_t uid);

	/// The host's answer to a damage report: the boss's remaining HP, and the part of its loss that is this party's damage.
	void OnWorldBossDamage(int64_t newHP, int64_t myDamage);
	void OnWorldBossDungeonCompleted(uint64_t stageUid) { OnStageCompleted(stageUid); }
	void OnWorldBossDungeonStop() { Stop(); }
	/// The boss's HP in the host's last answer.
	int64_t CurBossHP() const { return _bossHP.Cur; }

	uint32_t GetMonsterLevel() const override;
	/// The formation depends on the number of mages.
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
