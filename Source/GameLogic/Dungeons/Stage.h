#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

class Dungeon;

/// The hit points of a boss that many players fight at once.
struct BossHP {
	int64_t Max = 0, Cur = 0;
};

/// One fight of a dungeon: its monsters, and the places for monsters that are summoned.
class Stage {
public:
	/// `type` is one of the stage classes, which differ in the table that lists their monsters and in a few settings. Logs an
	/// error and returns null when the record is missing or invalid.
	static std::shared_ptr<Stage> Load(Tavro::Dungeon &dungeon, ObjectClass type, uint64_t uid, BossHP bossHP = {});
	explicit Stage(Tavro::Dungeon &dungeon, ObjectClass type = ObjectClass::Stage)
	    : Dungeon(dungeon), ObjectId(ObjectManager::GetId(type))
	{
	}

	Tavro::Dungeon &Dungeon;
	const Tavro::ObjectId ObjectId;
	uint64_t Uid = 0;
	/// In the order of the record, followed by the summoned ones.
	std::vector<UnitPtr> MonsterList;
	/// The length of the scene before a boss fight in milliseconds; 0 for none.
	uint64_t BossSceneTime = 0;
	/// The record of a tutorial's stage.
	const GameData::TutorialStageInfoSpec *TutorialSpec = nullptr;

	/// Places the monsters by their formation, facing the party. Throws when the formation is invalid.
	void SetMonsterPositions();
	/// Summons monsters beside the owner, at its level. False only when the node isn't a SummonLogNode.
	bool SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode);

private:
	std::array<UnitPtr, 8> _summonedMonsters;
};

} // namespace Tavro
