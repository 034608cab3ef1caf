#include "GameLogic/Dungeons/DungeonAdventure.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroException.h"

namespace Tavro {

namespace {

constexpr uint32_t ChallengesInARow = 5;

} // namespace

bool DungeonAdventure::Load(uint64_t uid)
{
	_spec = GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(uid);
	if(!_spec) {
		LogError("Invalid adventure dungeon uid : {0}\n", GameDataManager::GetStrByUid(uid));
		return false;
	}
	Uid = uid;
	SetArea(_spec->AreaUid());
	if(_spec->StagePrefix().empty()) {
		LogError("Invalid stage prefix : {0}\n", uid);
		return false;
	}
	_stageList.clear();
	for(uint32_t i = 1; i <= _spec->StageCount(); ++i) {
		const auto *stage = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(UidOf(_spec->StagePrefix(), ".", i));
		if(!stage) {
			LogError("Invalid stage uid : {0}.{1}\n", _spec->StagePrefix(), i);
			return false;
		}
		_stageList.push_back(stage);
	}
	return true;
}

bool DungeonAdventure::CheckStage(int32_t index, uint64_t stageUid) const
{
	return index >= 0 && size_t(index) < _stageList.size() && _stageList[size_t(index)]->uid() == stageUid;
}

std::shared_ptr<DungeonLogNode> DungeonAdventure::EnterDungeon(std::vector<UnitPtr> units, uint64_t curStageUid)
{
	UpdateStage(curStageUid);
	return Dungeon::EnterDungeon(std::move(units), curStageUid);
}

void DungeonAdventure::UpdateStage(uint64_t curStageUid)
{
	_nextStageUid = curStageUid;
	for(int32_t i = 0; i < GetStageCount(); ++i)
		if(CheckStage(i, curStageUid)) {
			_curStageIndex = i;
			break;
		}
}

std::shared_ptr<Stage> DungeonAdventure::CreateNewStage(uint64_t nextStageUid)
{
	if(_curStageIndex < 0 || _curStageIndex >= GetStageCount()) {
		LogError("invalid stage index.{0} ", _curStageIndex);
		return nullptr;
	}
	if(nextStageUid) {
		if(CheckStage(_curStageIndex - 1, nextStageUid))
			--_curStageIndex;
		else if(CheckStage(_curStageIndex + 1, nextStageUid))
			++_curStageIndex;
		else if(!CheckStage(_curStageIndex, nextStageUid))
			throw TavroException("invalid stage index");
	}
	std::shared_ptr<Stage> stage =
	    Stage::Load(*this, IsChallenging ? ObjectClass::StageAdventureBoss : ObjectClass::StageAdventureMinion,
	                _stageList[size_t(_curStageIndex)]->uid());
	if(!stage) {
		LogError("failed Initializing stage instance. {0}", GameDataManager::GetStrByUid(Uid));
		return nullptr;
	}
	// The first boss of a series had its scene already.
	if(_challengeCount == ChallengesInARow)
		stage->BossSceneTime = 0;
	return stage;
}

std::vector<RequestParam> DungeonAdventure::GetRequireParams()
{
	std::vector<RequestParam> params;
	if(!CheckStage(_curStageIndex, _nextStageUid) && !CheckStage(_curStageIndex - 1, _nextStageUid) &&
	   !CheckStage(_curStageIndex + 1, _nextStageUid))
		params.push_back({RedisRequestType::RoomInfo, Bridge.Id()});
	for(const UnitPtr &unit : CharList)
		params.push_back({RedisRequestType::CharaterInfo, unit->DbId});
	params.push_back({RedisRequestType::RoomDeckInfo, Bridge.Id()});
	return params;
}

std::unique_ptr<Deck> DungeonAdventure::GetCurrentDeck(Unit &unit)
{
	return IsChallenging ? Bridge.GetCoPartyDeck(unit) : Bridge.GetPersonalDeck(unit);
}

uint64_t DungeonAdventure::GetExploreTime()
{
	if(IsChallenging)
		return _challengeCount == ChallengesInARow ? 4000 : 2000;
	// From one stage to the next it takes fifteen seconds at least, and thirteen of them are a walk.
	return std::max<uint64_t>(15000 - std::min<uint64_t>(CurStageTick(), 2000), 13000);
}

void DungeonAdventure::OnFinishCombat(CombatLogNode &)
{
	SetState(IsChallenging ? DungeonState::OnChallengeFinish : DungeonState::FinishStage);
}

void DungeonAdventure::OnFinishStage(CombatLogNode &logNode)
{
	Dungeon::OnFinishStage(logNode);
	const bool isWin = IsStageWin();
	// A stage that a challenge breaks off has no result.
	if(State() == DungeonState::OnChallengeFinish || State() == DungeonState::FinishStage) {
		const uint64_t stageUid = CurStage() ? CurStage()->Uid : 0;
		if(IsChallenging)
			Bridge.ChallengeFinish(_challengeCharacterId, stageUid, isWin);
		else
			Bridge.StageFinish(_challengeCharacterId, stageUid, isWin);
	}
	IsFailed = !isWin;
	WaitForAnswer(isWin);
}

void DungeonAdventure::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	if(!IsChallenging) {
		if(State() == DungeonState::Exploration)
			Bridge.UpdateUnit();
		return Dungeon::Tick(deltaTime, step);
	}
	switch(State()) {
	case DungeonState::RewardCompleted:
		if(!_challengeCount || (CurStage() && CurStage()->Uid == Defs().Config().FinalStageUid)) {
			_challengeCharacterId.clear();
			_challengeCount = 0;
			IsChallenging = false;
		}
		SetState(DungeonState::StageCompleted);
		break;
	case DungeonState::OnChallengeStart:
		if(CurStage())
			FinishStage(step);
		IsFailed = false;
		SetState(DungeonState::StageCompleted);
		break;
	case DungeonState::OnChallengeFinish:
		FinishStage(step);
		break;
	default:
		Dungeon::Tick(deltaTime, step);
	}
}

void DungeonAdventure::OnChallengeStarted(const std::string &characterId, uint64_t stageUid)
{
	if(IsChallenging)
		return;
	// The final stage cannot be challenged.
	if(stageUid && stageUid == Defs().Config().FinalStageUid) {
		_challengeCount = 0;
		return;
	}
	_challengeCharacterId = characterId;
	if(stageUid == 1)
		stageUid = size_t(_curStageIndex) < _stageList.size() ? _stageList[size_t(_curStageIndex)]->uid() : 0;
	_nextStageUid = stageUid;
	IsChallenging = true;
	ResetDungeonState();
	SetState(DungeonState::OnChallengeStart);
}

void DungeonAdventure::OnChallengeCompleted(uint64_t stageUid)
{
	if(State() != DungeonState::Win && State() != DungeonState::Lose)
		throw TavroException("Invalid dungeon state[{0}]. Can't OnStageCompleted", State());
	_nextStageUid = stageUid;
	if(_challengeCount)
		_challengeCount = State() == DungeonState::Win ? _challengeCount - 1 : 0;
	SetState(DungeonState::RewardCompleted);
}

void DungeonAdventure::OnAutoHuntingStart(const std::string &characterId, uint64_t stageUid, bool serialBoss,
                                          uint64_t buffEndTimestamp)
{
	if(serialBoss) {
		_challengeCount = ChallengesInARow;
		if(IsChallenging)
			return LogError("Request AutoHunting but IsChallenging and SerialBoss is true");
	}
	if(buffEndTimestamp)
		UpdateAutoHuntingBuff(buffEndTimestamp);
	if(_challengeCount)
		OnChallengeStarted(characterId, stageUid);
}

void DungeonAdventure::ContinueChallenges(const DungeonAdventure &former)
{
	IsChallenging = former.IsChallenging;
	_challengeCharacterId = former._challengeCharacterId;
	_challengeCount = former._challengeCount;
}

/// Compares an index of two stages: 1 when the new one's is larger, -1 when it is smaller, 0 also for an unknown stage.
static int32_t Compare(const Stage *current, uint64_t newStageUid, uint32_t (GameData::AdventureStageInfoSpec::*index)() const)
{
	const auto *from = current ? GameDataManager::GetData<GameData::AdventureStageInfoSpec>(current->Uid) : nullptr;
	const auto *to = GameDataManager::GetData<GameData::AdventureStageInfoSpec>(newStageUid);
	return from && to ? ((to->*index)() > (from->*index)()) - ((to->*index)() < (from->*index)()) : 0;
}

int32_t DungeonAdventure::IsStageChanged(uint64_t newStageUid) const
{
	return Compare(CurStage(), newStageUid, &GameData::AdventureStageInfoSpec::stageindex);
}

int32_t DungeonAdventure::IsChapterChanged(uint64_t newStageUid) const
{
	return Compare(CurStage(), newStageUid, &GameData::AdventureStageInfoSpec::chapterindex);
}

} // namespace Tavro
