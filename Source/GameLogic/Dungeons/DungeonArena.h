#pragma once

#include "GameLogic/Dungeons/SoloDungeon.h"

namespace Tavro {

/// A fight between the parties of two players. They approach each other for eight seconds, then fight until one side is dead.
/// After half a minute all damage is doubled, and again every ten seconds.
class DungeonArena : public SoloDungeon {
public:
	explicit DungeonArena(ICombatBridge &bridge);

	/// The character whose party is the enemy.
	std::string TargetId;
	bool Load(uint64_t) { return true; }
	/// Pass the enemies with their defence decks and on the enemy side. None when one of the parties is empty.
	std::shared_ptr<DungeonLogNode> EnterArena(std::vector<UnitPtr> characters, std::vector<UnitPtr> enemies);
	void OnArenaDungeonCompleted(uint64_t stageUid) { OnStageCompleted(stageUid); }
	void OnArenaDungeonStop() { Stop(); }

	std::vector<UnitPtr> EnemyList;
	/// How many times the damage has been doubled.
	uint32_t SuddenDeathCount = 0;

	std::unique_ptr<Deck> GetCurrentDeck(Unit &unit) override { return Bridge.GetSoloOffenseDeck(CharacterId, unit); }
	std::string GetFormationKey(const std::vector<UnitPtr> &units) const override;
	void ApplyDungeonFeature(DamageSkillCompLogNode &node) override;

protected:
	std::shared_ptr<Npc> CreateNpcInstance() override;
	void SetCharPositions(const std::vector<UnitPtr> &units) override;
	void Exploration(DungeonLogNode &step) override;
	void TellResult(bool isStopped) override;
	void TakeSnapshot(std::shared_ptr<SharedInstance> &snapshot) const override;
	void Tick(uint64_t deltaTime, DungeonLogNode &step) override;

private:
	void UpdateEnemies(std::vector<UnitPtr> enemies);
	void TickInExplore(uint64_t deltaTime, DungeonLogNode &step);

	/// Milliseconds left of the approach.
	uint64_t _exploreTime = 8000;
};

} // namespace Tavro
