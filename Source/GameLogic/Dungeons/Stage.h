#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

class Dungeon;

/// The hit points of a boss that many players fight at once.
struct BossHP {
	int64_t Max = 0, Cur = 0;
};

/// One fight of a dungeon: the monsters that the party meets, where they stand, and the places for those that are summoned.
class Stage {
public:
	/// `type` is one of the stage classes; they differ in the record that lists their monsters and in a few settings. Logs an
	/// error and returns null when the record is missing or invalid.
	static std::shared_ptr<Stage> Load(Tavro::Dungeon &dungeon, ObjectClass type, uint64_t uid, BossHP bossHP = {});
	explicit Stage(Tavro::Dungeon &dungeon, ObjectClass type = ObjectClass::Stage)
	    : Dungeon(dungeon), ObjectId(ObjectManager::GetId(type))
	{
	}

	Tavro::Dungeon &Dungeon;
	const Tavro::ObjectId ObjectId;
	uint64_t Uid = 0;
	/// In the order of their places; summoned ones come behind.
	std::vector<UnitPtr> MonsterList;
	/// Milliseconds of the scene before a boss fight; 0 for none.
	uint64_t BossSceneTime = 0;
	/// The record of a tutorial's stage.
	const GameData::TutorialStageInfoSpec *TutorialSpec = nullptr;

	/// Puts the monsters where the formation says, facing the party. Throws when the formation is broken.
	void SetMonsterPositions();
	/// Summons beside the owner, at its level. False only when the node is no summon node.
	bool SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode);

private:
	std::array<UnitPtr, 8> _summonedMonsters;
};

} // namespace Tavro
