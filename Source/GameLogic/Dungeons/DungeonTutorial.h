#pragma once

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Dungeons/PauseManager.h"

namespace Tavro {

/// A new player's first fights: a fixed list of stages that can't be lost. At certain moments it pauses while the guide explains
/// something, until the host resumes it.
class DungeonTutorial : public Dungeon {
public:
	explicit DungeonTutorial(ICombatBridge &bridge) : Dungeon(bridge, DungeonType::Instance, ObjectClass::DungeonTutorial) {}

	/// The player's own character.
	void SetOwner(const Unit *owner) { _pauses.OwnerId = owner ? owner->DbId : std::string(); }
	bool Load(uint64_t uid);
	const GameData::TutorialDungeonInfoSpec *GetSpec() const { return _spec; }
	/// Always begins with the first stage.
	std::shared_ptr<DungeonLogNode> EnterDungeon(std::vector<UnitPtr> units, uint64_t curStageUid) override;

	int32_t GetStageCount() const override { return int32_t(_stageList.size()); }
	PauseTargetType GetPauseTargetType() const override { return _pauses.GetCurPauseTargetType(); }
	void OnPauseEvent(Unit *unit, PauseCommandType command, DungeonLogNode &step, std::initializer_list<int32_t> args) override;
	std::unique_ptr<Deck> GetCurrentDeck(Unit &unit) override { return Bridge.GetPersonalDeck(unit); }
	/// Some stages have no companions.
	std::vector<UnitPtr> FillNpc(std::vector<UnitPtr> units) override;

protected:
	std::shared_ptr<Npc> CreateNpcInstance() override;
	std::shared_ptr<Stage> CreateNewStage(uint64_t nextStageUid) override;
	uint64_t GetExploreTime() override { return 1000; }
	void Exploration(DungeonLogNode &step) override;
	void EnterStage(DungeonLogNode &step) override;
	void OnFinishCombat(CombatLogNode &logNode) override;
	void OnFinishStage(CombatLogNode &logNode) override;
	void Tick(uint64_t deltaTime, DungeonLogNode &step) override;

private:
	static constexpr CombatErrorLog<CombatLogCategory::Tutorial> LogError{};

	const GameData::TutorialDungeonInfoSpec *_spec = nullptr;
	std::vector<uint64_t> _stageList;
	/// The party without companions.
	std::vector<UnitPtr> _unitList;
	PauseManager _pauses;
};

} // namespace Tavro
