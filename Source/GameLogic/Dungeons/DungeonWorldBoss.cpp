#include "GameLogic/Dungeons/DungeonWorldBoss.h"

#include "GameLogic/Units/Character.h"
#include "Utils/Uid.h"

namespace Tavro {

const GameData::DungeonCriteriaType DungeonWorldBoss::DungeonCriteriaType = GameData::DCT_WorldBoss;

DungeonWorldBoss::DungeonWorldBoss(ICombatBridge &bridge)
    : SoloDungeon(bridge, DungeonType::WorldBoss, ObjectClass::DungeonWorldBoss)
{
	_asksForEnd = false;
}

bool DungeonWorldBoss::Load(uint64_t uid)
{
	AreaType = GameData::Area_WorldBossCave;
	return LoadSpec(uid);
}

uint32_t DungeonWorldBoss::GetMonsterLevel() const
{
	uint32_t level = 0;
	for(const UnitPtr &unit : CharList)
		if(dynamic_cast<const Character *>(unit.get()))
			level = std::max(level, unit->Level);
	return level;
}

std::string DungeonWorldBoss::GetFormationKey(const std::vector<UnitPtr> &) const
{
	constexpr const char *keys[] = {"art_formation.worldboss.2", "art_formation.worldboss.1", "art_formation.worldboss.3"};
	const auto mages = size_t(std::count_if(CharList.begin(), CharList.end(),
	                                        [](const UnitPtr &unit) { return unit->ClassType == GameData::CT_Mage; }));
	if(mages < std::size(keys))
		return keys[mages];
	LogError("invalid mageNum[{0}]", mages);
	return keys[1];
}

void DungeonWorldBoss::EnterStage(DungeonLogNode &step)
{
	_nextStageUid = "instance_worldboss.stage.1"_uid;
	Dungeon::EnterStage(step);
}

std::shared_ptr<Stage> DungeonWorldBoss::CreateNewStage(uint64_t nextStageUid)
{
	std::shared_ptr<Stage> stage = Stage::Load(*this, ObjectClass::StageInstanceWorldBoss, nextStageUid, _bossHP);
	if(!stage)
		LogError("failed Initializing stage instance.");
	return stage;
}

void DungeonWorldBoss::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	const bool isInCombat = IsInCombat();
	SoloDungeon::Tick(deltaTime, step);
	if(!isInCombat)
		return;
	const int64_t damage = SharedBossScore(*this, step.CombatLogNode, false).Damage;
	_totalDamage += damage;
	_currentDamage += damage;
	if(_currentDamage >= 1 && !_isRequestingDamage) {
		_isRequestingDamage = true;
		Bridge.WorldBossDamage(DungeonKey, CharacterId, std::exchange(_currentDamage, 0));
	}
}

void DungeonWorldBoss::OnWorldBossDamage(int64_t newHP, int64_t myDamage)
{
	if(!IsInCombat() || !CurStage())
		return;
	_isRequestingDamage = false;
	if(CurStage()->MonsterList.empty())
		return LogError("{0} monsters in WorldBoss", 0);
	// The boss is the first monster; its summons follow it.
	Unit &boss = *CurStage()->MonsterList[0];
	const int64_t others = _bossHP.Cur - newHP - myDamage;
	if(others >= 1 && boss.IsLive()) {
		boss.ApplyDamage(others);
		if(!boss.IsLive()) {
			IsWin = true;
			ResetDungeonState();
			SetState(DungeonState::FinishStageByOther);
		}
	}
	_bossHP.Cur = newHP;
}

void DungeonWorldBoss::TellResult(bool isStopped)
{
	Bridge.WorldBossFinish(DungeonKey, CharacterId, _totalDamage, IsWin);
	if(IsWin && !isStopped)
		Bridge.WorldBossDead(DungeonKey);
}

} // namespace Tavro
