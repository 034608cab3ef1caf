#pragma once

#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

/// The adventure: the party moves through the stages of a chapter without end. It explores, fights the minions of a stage, and
/// the host chooses the next stage. On request it challenges the boss of a stage instead, once or up to five times in a row.
class DungeonAdventure : public Dungeon {
public:
	explicit DungeonAdventure(ICombatBridge &bridge) : Dungeon(bridge, DungeonType::Adventure, ObjectClass::DungeonAdventure) {}

	bool Load(uint64_t uid);
	const GameData::AdventureDungeonInfoSpec *GetSpec() const { return _spec; }
	std::shared_ptr<DungeonLogNode> EnterDungeon(std::vector<UnitPtr> units, uint64_t curStageUid) override;
	/// Sets the next stage. A jump beyond the neighbours of the current stage is only possible this way.
	void UpdateStage(uint64_t curStageUid) override;

	bool IsChallenging = false;
	/// The stage finished last was lost.
	bool IsFailed = false;
	int32_t GetStageCount() const override { return int32_t(_stageList.size()); }
	bool GetIsChallenging() const override { return IsChallenging; }
	uint32_t GetChallengeCount() const override { return _challengeCount; }

	/// A stage uid of 1 stands for the current stage.
	void OnChallengeStarted(const std::string &characterId, uint64_t stageUid);
	/// The host's answer to a challenge's result.
	void OnChallengeCompleted(uint64_t stageUid);
	void OnAutoHuntingStart(const std::string &characterId, uint64_t stageUid, bool serialBoss, uint64_t buffEndTimestamp);
	/// Goes on with the challenges that the party began in another chapter.
	void ContinueChallenges(const DungeonAdventure &former);

	/// 1 for a later stage or chapter than the current one, -1 for an earlier one, else 0.
	int32_t IsStageChanged(uint64_t newStageUid) const;
	int32_t IsChapterChanged(uint64_t newStageUid) const;
	bool CheckStage(int32_t index, uint64_t stageUid) const;

	std::unique_ptr<Deck> GetCurrentDeck(Unit &unit) override;

protected:
	std::shared_ptr<Stage> CreateNewStage(uint64_t nextStageUid) override;
	std::vector<RequestParam> GetRequireParams() override;
	uint64_t GetExploreTime() override;
	void OnFinishCombat(CombatLogNode &logNode) override;
	void OnFinishStage(CombatLogNode &logNode) override;
	void Tick(uint64_t deltaTime, DungeonLogNode &step) override;

private:
	const GameData::AdventureDungeonInfoSpec *_spec = nullptr;
	std::vector<const GameData::AdventureStageInfoSpec *> _stageList;
	std::string _challengeCharacterId;
	/// The remaining wins of a repeated challenge; 0 for a single challenge.
	uint32_t _challengeCount = 0;
};

} // namespace Tavro
