#pragma once

#include "GameLogic/Units/Unit.h"

namespace Tavro {

class Dungeon;

/// One fight of a dungeon: the monsters that the party meets, where they stand, and the places for those that are summoned.
/// The kinds of dungeons fill it from their own records.
class Stage {
public:
	explicit Stage(Tavro::Dungeon &dungeon) : Dungeon(dungeon), ObjectId(Tavro::ObjectId::Next(ObjectClass::Stage)) {}

	Tavro::Dungeon &Dungeon;
	const Tavro::ObjectId ObjectId;
	uint64_t Uid = 0;
	/// In the order of their places; summoned ones come behind.
	std::vector<UnitPtr> MonsterList;
	/// Milliseconds of the scene before a boss fight; 0 for none.
	uint64_t BossSceneTime = 0;
	/// The record of a tutorial's stage.
	const GameData::TutorialStageInfoSpec *TutorialSpec = nullptr;

	void AddMonster(UnitPtr monster);
	/// Puts the monsters where the formation says, facing the party. Throws when the formation is broken.
	void SetMonsterPositions();
	void SetMonsterPositions(std::string_view formationKey);
	/// Summons beside the owner, at its level. False only when the node is no summon node.
	bool SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode);

private:
	std::array<UnitPtr, 8> _summonedMonsters;
};

} // namespace Tavro
