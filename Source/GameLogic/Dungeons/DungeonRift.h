#pragma once

#include "GameLogic/Dungeons/SoloDungeon.h"

namespace Tavro {

/// One member's fight in a rift. The boss's hit points are in the rift's record, which the dungeons of all members share, so
/// one thread must run them all.
class DungeonRift : public SoloDungeon {
public:
	explicit DungeonRift(ICombatBridge &bridge) : SoloDungeon(bridge, DungeonType::Rift, ObjectClass::DungeonRift) {}

	static const GameData::DungeonCriteriaType DungeonCriteriaType;

	void InitBossHP(int64_t maxHP, int64_t curHP) { _bossHP = {maxHP, curHP}; }
	bool Load(std::shared_ptr<SharedRift> record);

	/// Adds the party buff of each class among these characters.
	bool SetPartyBuff(const std::vector<std::string> &characterIds);
	/// Queues the members whose arrival the next combat step announces.
	void UpdatePartyMemberEnterQueue(const std::vector<std::string> &characterIds);
	/// Sets the boss's HP to that of the shared pool.
	void OnUpdateRiftInfo(int64_t curHP);
	void OnRiftDungeonCompleted(uint64_t stageUid) { OnStageCompleted(stageUid); }
	void OnRiftDungeonStop() { Stop(); }

	/// The damage dealt since the last relay to the other members.
	int64_t CumulativeDamage = 0;
	/// Keeps another member's damage for the log of the next combat step.
	void RelayDamage(const std::string &characterId, int64_t damage);

	uint32_t GetMonsterLevel() const override { return _sharedRift ? _sharedRift->level : 0; }
	float GetMonsterMod() const override { return _monsterMod; }

protected:
	std::shared_ptr<Stage> CreateNewStage(uint64_t nextStageUid) override;
	void TellResult(bool isStopped) override;
	void Tick(uint64_t deltaTime, DungeonLogNode &step) override;

private:
	/// The uid of the buff that a member's class brings, once for each class; 0 for none.
	uint64_t TakePartyBuff(const SharedCharInfo &member);
	void UpdatePartyBuff(CombatLogNode &logNode);
	void CreateCumulativeDamageLogNode(CombatLogNode &logNode);

	std::shared_ptr<SharedRift> _sharedRift;
	BossHP _bossHP;
	float _monsterMod = 0;
	int64_t _totalDamage = 0;
	std::vector<std::pair<std::string, int64_t>> _cumulativeDamageMap;
	/// A bit for each class whose buff was added.
	uint32_t _buffedClasses = 0;
	std::vector<std::string> _enterQueue;
};

} // namespace Tavro
