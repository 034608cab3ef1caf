#pragma once

#include "GameLogic/Dungeons/SoloDungeon.h"

#include <nlohmann/json_fwd.hpp>

namespace Tavro {

/// A fight of a chosen grade, level and list of affixes: in the labyrinth, a bastion, a chapter's dungeon or the mine. Set
/// the fields and load it by its record, or load all of it from the settings that a client sends.
class DungeonInstance : public SoloDungeon {
public:
	explicit DungeonInstance(ICombatBridge &bridge, ObjectClass type = ObjectClass::DungeonInstance);

	uint64_t CurStageUid = 0;
	GameData::DungeonCriteriaType DungeonCriteriaType = {};
	uint32_t Grade = 0, Level = 1;
	float MonsterMod = 0;

	/// Requires all of these keys: {"characterId", "dungeonId", "dungeonUid", "stageUid", "dungeonType", "grade", "level",
	/// "affix"}.
	virtual bool Load(const nlohmann::json &settings);
	bool Load(uint64_t uid);

	void OnInstanceDungeonCompleted(uint64_t stageUid) { OnStageCompleted(stageUid); }
	void OnInstanceDungeonStop() { Stop(); }

	uint32_t GetMonsterLevel() const override { return Level; }
	float GetMonsterMod() const override { return MonsterMod; }
	float GetAttributeModifier() const override;

protected:
	std::shared_ptr<Stage> CreateNewStage(uint64_t nextStageUid) override;
	void TellResult(bool isStopped) override;
};

/// A dungeon for developers. Its party can't die unless the settings allow it ("allowExtermination"), and it ends after one
/// stage.
class DungeonTest : public DungeonInstance {
public:
	DungeonTest(ICombatBridge &bridge, bool withParty) : DungeonInstance(bridge, ObjectClass::DungeonTest), _withParty(withParty)
	{
	}

	using DungeonInstance::Load;
	bool Load(const nlohmann::json &settings) override;
	bool GetAllowExtermination() const override { return _allowExtermination; }
	std::unique_ptr<Deck> GetCurrentDeck(Unit &unit) override { return Bridge.GetCoPartyDeck(unit); }
	std::vector<UnitPtr> FillNpc(std::vector<UnitPtr> units) override;

protected:
	std::shared_ptr<Stage> CreateNewStage(uint64_t nextStageUid) override;
	void OnFinishStage(CombatLogNode &logNode) override;

private:
	bool _withParty, _allowExtermination = false;
};

/// A party without stages or enemies.
class DungeonDummy : public Dungeon {
public:
	explicit DungeonDummy(ICombatBridge &bridge) : Dungeon(bridge, DungeonType::Dummy, ObjectClass::DungeonDummy) {}
};

} // namespace Tavro
