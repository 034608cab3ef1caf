#include "GameLogic/Dungeons/DungeonArena.h"

#include "GameLogic/Log/TakeSnapshot.h"
#include "GameLogic/Units/Npc.h"

namespace Tavro {

DungeonArena::DungeonArena(ICombatBridge &bridge) : SoloDungeon(bridge, DungeonType::Arena, ObjectClass::DungeonArena)
{
	AreaType = GameData::Area_Arena;
}

std::shared_ptr<Npc> DungeonArena::CreateNpcInstance()
{
	return std::make_shared<Npc>(*this, ObjectClass::NpcArena);
}

std::string DungeonArena::GetFormationKey(const std::vector<UnitPtr> &units) const
{
	return units[0]->CombatSideType == CombatSideType::Player ? "art_formation.pvp.1" : "art_formation.pvp.2";
}

void DungeonArena::SetCharPositions(const std::vector<UnitPtr> &units)
{
	if(!units.empty())
		Dungeon::SetCharPositions(units);
}

std::shared_ptr<DungeonLogNode> DungeonArena::EnterArena(std::vector<UnitPtr> characters, std::vector<UnitPtr> enemies)
{
	std::erase(characters, nullptr);
	std::erase(enemies, nullptr);
	if(characters.empty() || enemies.empty())
		return nullptr;
	std::shared_ptr<DungeonLogNode> step = NewFirstStep();
	UpdateCharacters(std::move(characters));
	UpdateEnemies(std::move(enemies));
	_curStage = std::make_shared<Stage>(*this, ObjectClass::StageInstanceArena);
	_curStage->MonsterList = EnemyList;
	_nextStageUid = _curStageTick = _curCombatTick = 0;
	step->SharedInstance = GetSharedInstance();
	SetState(DungeonState::Exploration);
	return step;
}

void DungeonArena::UpdateEnemies(std::vector<UnitPtr> enemies)
{
	EnemyList = FillNpc(std::move(enemies));
	MatchNpcs(EnemyList, EnemyList);
	for(const UnitPtr &unit : EnemyList)
		if(dynamic_cast<const Npc *>(unit.get()))
			unit->CombatSideType = CombatSideType::Enemy;
	SortByClass(EnemyList);
	SetCharPositions(EnemyList);
}

void DungeonArena::Exploration(DungeonLogNode &step)
{
	for(const UnitPtr &enemy : EnemyList)
		enemy->OnExploration(step);
	Dungeon::Exploration(step);
}

void DungeonArena::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	switch(State()) {
	case DungeonState::Exploration:
		Exploration(step);
		SetState(DungeonState::Exploring);
		break;
	case DungeonState::Exploring:
		TickInExplore(deltaTime, step);
		break;
	case DungeonState::Destroy:
		LogUnsupportedState();
		break;
	default:
		SoloDungeon::Tick(deltaTime, step);
	}
}

void DungeonArena::TickInExplore(uint64_t deltaTime, DungeonLogNode &step)
{
	auto &tick = step.Make<TickLogNode>();
	tick.DeltaTime = deltaTime;
	DoUnitAction([&](Unit &unit) { unit.Tick(deltaTime, tick); });
	step.SetCombatLog(&tick);
	_exploreTime -= std::min(_exploreTime, deltaTime);
	if(!_exploreTime)
		SetState(DungeonState::EnterCombat);
}

void DungeonArena::ApplyDungeonFeature(DamageSkillCompLogNode &node)
{
	constexpr uint64_t start = 30000, interval = 10000;
	if(CurCombatTick() < start)
		return;
	SuddenDeathCount = uint32_t((CurCombatTick() - start) / interval) + 1;
	const auto factor = int32_t(std::min<int64_t>(int64_t(1) << std::min(SuddenDeathCount, 31u), INT32_MAX));
	const float before = node.Damage;
	node.Damage *= float(factor);
	node.AddDetailLog("Sudden Death: PreDamage[{0}] / Factor[{1}] / Damage[{2}]", before, factor, node.Damage);
}

void DungeonArena::TellResult(bool isStopped)
{
	Bridge.ArenaFinish(DungeonKey, CharacterId, TargetId, IsWin && !isStopped ? CharacterId : TargetId);
}

void DungeonArena::TakeSnapshot(std::shared_ptr<SharedInstance> &snapshot) const
{
	if(!snapshot)
		snapshot = std::make_shared<SharedArena>();
	Tavro::TakeSnapshot(*this, EnemyList, SuddenDeathCount, static_cast<SharedArena &>(*snapshot));
}

} // namespace Tavro
