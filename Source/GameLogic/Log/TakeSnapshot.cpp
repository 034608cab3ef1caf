#include "GameLogic/Log/TakeSnapshot.h"

#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Units/Character.h"

namespace Tavro {

namespace {

void TakeObject(const auto &object, TavroSharedObject &snapshot)
{
	snapshot.objectId = object.ObjectId;
	snapshot.dbId = object.DbId;
	snapshot.uid = object.Uid;
}

void TakeUnit(const Unit &unit, SharedUnit &snapshot)
{
	TakeObject(unit, snapshot);
	snapshot.UnitState = unit.UnitState();
	snapshot.Level = unit.Level;
	snapshot.InitialPosition = unit.InitialPosition;
	snapshot.Position = unit.Position;
	snapshot.CurHP = unit.CurHP;
	snapshot.MaxHP = unit.MaxHP();
	snapshot.CurBarrier = unit.CurBarrier;
	snapshot.CurMana = unit.CurMana;
	snapshot.MaxMana = unit.MaxMana;
	snapshot.CurSkillIndex = unit.CurSkillIndex;
	snapshot.Skills.resize(unit.ActiveSkills.size());
	for(size_t i = 0; i < unit.ActiveSkills.size(); ++i) {
		const Skill &skill = *unit.ActiveSkills[i];
		snapshot.Skills[i].objectId = skill.ObjectId;
		snapshot.Skills[i].dbId = skill.DbId;
		snapshot.Skills[i].uid = skill.Def.Uid;
	}
	snapshot.ContinuousList.resize(unit.ContinuousList.size());
	for(size_t i = 0; i < unit.ContinuousList.size(); ++i) {
		const SkillEffectInst &effect = *unit.ContinuousList[i];
		SharedSkillEffectInst &shared = snapshot.ContinuousList[i];
		shared.objectId = effect.ObjectId;
		shared.uid = effect.Uid();
		shared.DurationRemain = effect.CurDuration();
		shared.VisiblePriority = effect.Def->VisiblePriority;
		shared.StackCount = effect.StackCount();
	}
}

/// For characters and companions, and for the monsters that an arena's enemies may have summoned.
void TakeMember(const Unit &unit, auto &snapshot)
{
	TakeUnit(unit, snapshot);
	const ObjectClass kind = unit.ObjectId.Class();
	snapshot.IsNpc = kind == ObjectClass::Npc || kind == ObjectClass::NpcTutorial || kind == ObjectClass::NpcArena;
	const auto *character = dynamic_cast<const Character *>(&unit);
	snapshot.Grade = character ? character->Grade : snapshot.IsNpc;
}

void TakeAll(const std::vector<UnitPtr> &units, auto &snapshots, auto take)
{
	snapshots.resize(units.size());
	for(size_t i = 0; i < units.size(); ++i)
		take(*units[i], snapshots[i]);
}

void TakeInstance(const Dungeon &dungeon, SharedInstance &snapshot)
{
	TakeObject(dungeon, snapshot);
	snapshot.State = dungeon.State();
	TakeAll(dungeon.CharList, snapshot.SharedCharacters,
	        [](const Unit &unit, SharedCharacter &shared) { TakeMember(unit, shared); });
	const Stage *stage = dungeon.CurStage();
	if(!stage) {
		snapshot.CurStage = nullptr;
		return;
	}
	if(!snapshot.CurStage)
		snapshot.CurStage = std::make_shared<SharedStage>();
	snapshot.CurStage->objectId = stage->ObjectId;
	snapshot.CurStage->uid = stage->Uid;
	TakeAll(stage->MonsterList, snapshot.CurStage->SharedMonsters, TakeUnit);
}

} // namespace

void TakeSnapshot(const Unit &unit, SharedCharacter &snapshot)
{
	TakeMember(unit, snapshot);
}

void TakeSnapshot(const Dungeon &dungeon, SharedDungeon &snapshot)
{
	TakeInstance(dungeon, snapshot);
	TakeAll(dungeon.StructureList, snapshot.SharedStructures, TakeUnit);
	snapshot.AffixList = dungeon.AffixList;
	snapshot.PartyBuffList = dungeon.PartyBuffList;
	snapshot.CurStageIndex = dungeon.CurStageIndex();
	snapshot.IsChallenging = dungeon.GetIsChallenging();
	snapshot.ChallengeCount = dungeon.GetChallengeCount();
}

void TakeSnapshot(const Dungeon &dungeon, const std::vector<UnitPtr> &enemies, uint32_t suddenDeathCount, SharedArena &snapshot)
{
	TakeInstance(dungeon, snapshot);
	TakeAll(enemies, snapshot.SharedEnemies, [](const Unit &unit, SharedCharacterArena &shared) { TakeMember(unit, shared); });
	snapshot.CurCombatTick = dungeon.CurCombatTick();
	snapshot.SuddenDeathCount = suddenDeathCount;
}

} // namespace Tavro
