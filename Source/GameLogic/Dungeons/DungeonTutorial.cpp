#include "GameLogic/Dungeons/DungeonTutorial.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Units/Npc.h"
#include "Utils/TavroException.h"

namespace Tavro {

bool DungeonTutorial::Load(uint64_t uid)
{
	const auto fail = [](std::string_view format, const auto &...args) {
		LogError(format, args...);
		return false;
	};
	_spec = GameDataManager::GetData<GameData::TutorialDungeonInfoSpec>(uid);
	if(!_spec)
		return fail("Invalid sub stage uid : {0}", uid);
	Uid = uid;
	if(_spec->StagePrefix().empty())
		return fail("Invalid stage prefix : {0}\n", uid);
	_stageList.clear();
	for(uint32_t i = 1; i <= _spec->StageCount(); ++i) {
		_stageList.push_back(UidOf(_spec->StagePrefix(), ".", i));
		if(!GameDataManager::GetData<GameData::TutorialStageInfoSpec>(_stageList.back()))
			return fail("Invalid stage uid : {0}.{1}\n", _spec->StagePrefix(), i);
	}
	_pauses.Steps.clear();
	for(uint32_t i = 1; i <= _spec->PauseCount() && !_stageList.empty(); ++i) {
		const auto *pause = GameDataManager::GetData<GameData::GuidePauseInfoSpec>(UidOf(_spec->PausePrefix(), ".", i));
		if(!pause)
			return fail("Invalid pause uid : {0}.{1}\n", _spec->PausePrefix(), i);
		if(PauseComp step; step.Load(*pause))
			_pauses.Steps.push_back(step);
	}
	return !_stageList.empty();
}

std::shared_ptr<DungeonLogNode> DungeonTutorial::EnterDungeon(std::vector<UnitPtr> units, uint64_t)
{
	_unitList = units;
	_pauses.OnEnterDungeon();
	return Dungeon::EnterDungeon(std::move(units), _stageList.empty() ? 0 : _stageList[0]);
}

std::shared_ptr<Npc> DungeonTutorial::CreateNpcInstance()
{
	return std::make_shared<Npc>(*this, ObjectClass::NpcTutorial);
}

std::vector<UnitPtr> DungeonTutorial::FillNpc(std::vector<UnitPtr> units)
{
	const auto *stage = CurStage() ? CurStage()->TutorialSpec : nullptr;
	const bool isSolo = stage ? stage->IsSolo() : !CurStage() && _spec && _spec->IsSolo();
	return isSolo ? units : Dungeon::FillNpc(std::move(units));
}

std::shared_ptr<Stage> DungeonTutorial::CreateNewStage(uint64_t)
{
	if(_curStageIndex < 0 || _curStageIndex >= GetStageCount()) {
		LogError("invalid stage index.{0} ", _curStageIndex);
		return nullptr;
	}
	std::shared_ptr<Stage> stage = Stage::Load(*this, ObjectClass::StageTutorial, _stageList[size_t(_curStageIndex)]);
	if(!stage)
		LogError("failed Initializing stage instance. {0}", GameDataManager::GetStrByUid(Uid));
	return stage;
}

void DungeonTutorial::Exploration(DungeonLogNode &step)
{
	if(CurStage())
		return LogError("invalid state. prev stage was not over yet.");
	_curStage = CreateNewStage(_nextStageUid);
	if(!_curStage)
		throw TavroException("Critical!, Invalid stage uid[{0}] when Enter Stage.", GameDataManager::GetStrByUid(_nextStageUid));
	// The stage says whether companions come along.
	UpdateCharacters(_unitList);
	Dungeon::Exploration(step);
}

void DungeonTutorial::EnterStage(DungeonLogNode &)
{
	SetState(_curStage && _curStage->BossSceneTime ? DungeonState::InBossScene : DungeonState::EnterCombat);
	_nextStageUid = _curStageTick = _curCombatTick = 0;
}

void DungeonTutorial::OnFinishCombat(CombatLogNode &)
{
	SetState(DungeonState::FinishStage);
}

void DungeonTutorial::OnFinishStage(CombatLogNode &logNode)
{
	Dungeon::OnFinishStage(logNode);
	SetState(DungeonState::Win);
}

void DungeonTutorial::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	switch(State()) {
	case DungeonState::Win:
	case DungeonState::Lose:
		SetState(DungeonState::RewardCompleted);
		break;
	case DungeonState::StageCompleted:
		ResetDungeonState();
		DropStage();
		if(++_curStageIndex >= GetStageCount()) {
			SetState(DungeonState::FinishDungeon);
			break;
		}
		_nextStageUid = _stageList[size_t(_curStageIndex)];
		DoWaiting(1000, DungeonState::Exploration);
		break;
	default:
		Dungeon::Tick(deltaTime, step);
	}
}

void DungeonTutorial::OnPauseEvent(Unit *unit, PauseCommandType command, DungeonLogNode &step,
                                   std::initializer_list<int32_t> args)
{
	if(const PauseComp *pause = _pauses.OnPauseEvent(unit, command, args))
		Pause(pause->NextUid, &step);
}

} // namespace Tavro
