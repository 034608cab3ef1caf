/*
 * Advances a dungeon's fight through a chain of states in fixed steps and returns one log record
 * per step. The host enters with a party and then calls UpdateState, which turns elapsed time into
 * steps; each step either counts down a wait or lets Tick do the work of the current state. A
 * stage runs from Exploration through EnterStage and combat to FinishStage, and after Win or Lose
 * it goes on only when the host calls OnStageCompleted with the next stage. Units report actions
 * and deaths back here during the step, and the units of ended stages are held for a while because
 * effects may refer to them.
 */
#include "GameLogic/Dungeons/Dungeon.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Log/TakeSnapshot.h"
#include "GameLogic/Units/Monster.h"
#include "GameLogic/Units/Npc.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroException.h"

#include <algorithm>

namespace Tavro {

namespace {

// Limits the work of one call to 3000 ms of simulated time. After a longer gap the remainder stays
// in _curTick and is worked off by later calls.
constexpr int StepsPerCall = 10;

bool IsAnyLive(const std::vector<UnitPtr> &units)
{
	return std::any_of(units.begin(), units.end(), [](const UnitPtr &unit) { return unit->IsLive(); });
}

} // namespace

Dungeon::Dungeon(ICombatBridge &bridge, Tavro::DungeonType type, ObjectClass objectClass)
    : Bridge(bridge), DungeonType(type), ObjectId(ObjectManager::GetId(objectClass))
{
	UpdateDefinitions();
	const int seed = int(TavroTime::UtcNow().Ticks() & 0xFFFF);
	// A generator with the seed 0 yields only 0.
	Random.SetSeed(seed ? seed : 7891);
}

Dungeon::~Dungeon() = default;

// Compares pointers, not contents. A new revision is appended and never replaces an old one,
// because skills may still refer to it. The constructor has to call this, since Defs() reads the
// last entry and needs at least one.
bool Dungeon::UpdateDefinitions()
{
	std::shared_ptr<const Definitions> current = Definitions::Current();
	if(!_definitions.empty() && _definitions.back() == current)
		return false;
	_definitions.push_back(std::move(current));
	return true;
}

// Driving

std::shared_ptr<DungeonLogNode> Dungeon::NewStep() const
{
	auto step = std::allocate_shared<DungeonLogNode>(StepAllocator<DungeonLogNode>(), State());
	// This is the host's time, not _curTick, so all records made in one UpdateState call carry the
	// same time.
	step->CurTick = _now;
	step->RecordDetails = IsLocal;
	return step;
}

std::shared_ptr<DungeonLogNode> Dungeon::NewFirstStep()
{
	// No UpdateState call has set the time yet when the party enters, so it is read here.
	_now = TavroTime::UtcNowULong();
	return NewStep();
}

// The record is created first and so carries the state from before the entry. Its snapshot is
// taken after sorting and placing, so that it shows the party in its starting formation.
std::shared_ptr<DungeonLogNode> Dungeon::EnterDungeon(std::vector<UnitPtr> units, uint64_t curStageUid)
{
	std::shared_ptr<DungeonLogNode> step = NewFirstStep();
	UpdateDefinitions();
	UpdateCharList(std::move(units));
	_nextStageUid = curStageUid;
	SortByClass(CharList);
	SetCharPositions(CharList);
	step->SharedInstance = GetSharedInstance();
	SetState(DungeonState::Exploration);
	return step;
}

std::vector<std::shared_ptr<DungeonLogNode>> Dungeon::UpdateState(uint64_t now)
{
	std::vector<std::shared_ptr<DungeonLogNode>> steps;
	UpdateState(now, steps);
	return steps;
}

// Time is consumed in whole steps and the rest is kept. If 700 ms have passed, two steps run and
// 100 ms remain for the next call. Exactly 300 ms is not yet enough, as the comparison is strict.
void Dungeon::UpdateState(uint64_t now, std::vector<std::shared_ptr<DungeonLogNode>> &steps)
{
	_now = now;
	// The first call starts the clock. A clock that was set back restarts it.
	if(_isFirst || now < _curTick) {
		_curTick = now;
		_isFirst = false;
		return;
	}
	for(int i = 0; i < StepsPerCall && now - _curTick > StepTime; ++i) {
		// A pause skips the step but still consumes its time, so there is no burst of overdue
		// steps after Resume. It is checked before each step, so a pause set during a step holds
		// back the next one.
		if(!_isPause)
			steps.push_back(MakeStep());
		_curTick += StepTime;
		_curStageTick += StepTime;
	}
}

std::shared_ptr<DungeonLogNode> Dungeon::MakeStep()
{
	_state.OnUpdated();
	// The limits on nesting and applications count per step, so both start again from zero.
	StackCount = DoApplyCallCount = 0;
	std::shared_ptr<DungeonLogNode> step = NewStep();
	step->IsChallenging = GetIsChallenging();
	if(IsWaiting())
		TickWaiting(StepTime, *step);
	else
		Tick(StepTime, *step);
	// The record names the state that the step handled, not the one that it moved on to.
	step->UpdateDungeonState(_state.Prev);
	if(IsLocal)
		step->SharedInstance = GetSharedInstance();
	else {
		TakeSnapshot(_snapshot);
		// The encoder is reused and must be emptied, or the previous step's bytes would remain in
		// it.
		_encoder.Clear();
		_snapshot->Serialize(_encoder);
		step->SetEncodedInstance(_encoder.Content());
	}
	step->SetRoot();
	Effects.EndStep();
	return step;
}

// An existing snapshot is overwritten, which saves a server an allocation per step. The cast
// requires it to be a SharedDungeon, so an override that creates another type must derive from
// that or do the filling itself.
void Dungeon::TakeSnapshot(std::shared_ptr<SharedInstance> &snapshot) const
{
	if(!snapshot)
		snapshot = std::make_shared<SharedDungeon>();
	Tavro::TakeSnapshot(*this, static_cast<SharedDungeon &>(*snapshot));
}

std::shared_ptr<SharedInstance> Dungeon::GetSharedInstance() const
{
	// Starting from null forces a new object each time, so records that were handed out earlier
	// don't change.
	std::shared_ptr<SharedInstance> snapshot;
	TakeSnapshot(snapshot);
	return snapshot;
}

void Dungeon::Pause(uint64_t nextGuideUid, DungeonLogNode *step)
{
	_isPause = true;
	if(step) {
		step->PauseLogNode = &step->Make<PauseLogNode>();
		step->PauseLogNode->NextGuideUid = nextGuideUid;
	}
}

// Only stores the stage and changes the state; the next steps do the rest. During a challenge an
// answer that comes outside Win and Lose is ignored.
void Dungeon::OnStageCompleted(uint64_t stageUid)
{
	if(State() == DungeonState::Win || State() == DungeonState::Lose) {
		_nextStageUid = stageUid;
		SetState(DungeonState::RewardCompleted);
	}
	else if(!GetIsChallenging())
		throw TavroException("invalid dungeon state({0}) in OnStageCompleted", State());
}

// One step

void Dungeon::Tick(uint64_t deltaTime, DungeonLogNode &step)
{
	// Takes the handled state as an argument because State() may already have moved on, as after
	// EnterStage.
	const auto tellPause = [&](DungeonState handled) {
		OnPauseEvent(nullptr, PauseCommandType::PauseCommand_Dungeon, step, {int32_t(handled)});
	};
	switch(State()) {
	case DungeonState::Exploration:
		Exploration(step);
		DoWaiting(GetExploreTime(), DungeonState::EnterStage, GetRequireParams());
		tellPause(DungeonState::Exploration);
		break;
	case DungeonState::EnterStage:
		EnterStage(step);
		tellPause(DungeonState::EnterStage);
		break;
	case DungeonState::InBossScene:
		DoWaiting(_curStage->BossSceneTime, DungeonState::EnterCombat);
		break;
	case DungeonState::EnterCombat:
		OnEnterCombat(step);
		tellPause(DungeonState::EnterCombat);
		SetState(DungeonState::InCombat);
		break;
	case DungeonState::InCombat:
		TickInCombat(deltaTime, step);
		break;
	case DungeonState::FinishStage:
		FinishStage(step);
		tellPause(DungeonState::FinishStage);
		break;
	case DungeonState::Win:
	case DungeonState::Lose:
		if(_asksForEnd && StopTimer.IsOver())
			Bridge.DoDestroy(6);
		else {
			Bridge.DungeonStateWaitLog(NamesOf<DungeonState>().NameOf(int(State())));
			StopTimer.Tick(_now);
		}
		break;
	case DungeonState::RewardCompleted:
		SetState(DungeonState::StageCompleted);
		tellPause(DungeonState::RewardCompleted);
		break;
	case DungeonState::StageCompleted:
		// The old stage must be gone before EnterStage runs again, since that refuses to start
		// while _curStage is set.
		ResetDungeonState();
		DropStage();
		DoWaiting(1000, DungeonState::Exploration);
		break;
	case DungeonState::FinishDungeon:
		SetState(DungeonState::Destroy);
		break;
	case DungeonState::Destroy:
		break;
	default:
		LogUnsupportedState();
	}
}

void Dungeon::LogUnsupportedState() const
{
	LogError("An Unsupported StageState : {0} -> {1}\n", _state.Prev, State());
}

void Dungeon::DoWaiting(uint64_t waitingTime, DungeonState nextState, const std::vector<RequestParam> &params)
{
	if(!waitingTime) {
		SetState(nextState);
		return;
	}
	_waitingTime = waitingTime;
	_waitNextState = nextState;
	if(params.empty())
		TavroCombatLog::Log(CombatLogCategory::Dungeon, "Waiting Start : {0}", waitingTime);
	else if(Bridge.RequestData("", params, "OnLoadRequestData"))
		_isRequesting = true;
	else
		throw TavroException("can't request data");
}

// Only the party ticks during a wait; monsters and structures stand still. A wait of 2000 ms
// shrinks to 1700, 1400 and so on, and at 200, after six steps, the next state is set. That state
// is handled in the following step.
void Dungeon::TickWaiting(uint64_t deltaTime, DungeonLogNode &step)
{
	TickLogNode &tick = step.Make<TickLogNode>();
	tick.DeltaTime = deltaTime;
	for(size_t i = 0; i < CharList.size(); ++i)
		CharList[i]->Tick(deltaTime, tick);
	// The time is unsigned, so subtracting more than is left would wrap to a huge wait.
	_waitingTime -= std::min(_waitingTime, deltaTime);
	// Data that is still being fetched prolongs the wait, even when its time is up.
	_isRequesting = !Bridge.IsRequestCompleted();
	if(_waitingTime <= StepTime && !_isRequesting && _waitNextState != DungeonState::None) {
		_waitingTime = 0;
		SetState(_waitNextState);
	}
	step.SetCombatLog(&tick);
}

void Dungeon::Exploration(DungeonLogNode &step)
{
	for(const UnitPtr &unit : CharList)
		unit->OnExploration(step);
}

void Dungeon::EnterStage(DungeonLogNode &)
{
	if(_curStage) {
		LogError("invalid state. prev stage was not over yet.");
		return;
	}
	// The game data is switched before the stage is created, so that the party and the new
	// monsters use the same revision.
	UpdateCharacters(UpdateDefinitions());
	_curStage = CreateNewStage(_nextStageUid);
	if(!_curStage)
		throw TavroException("Critical!, Invalid stage uid[{0}] when Enter Stage.", GameDataManager::GetStrByUid(_nextStageUid));
	SetState(_curStage->BossSceneTime ? DungeonState::InBossScene : DungeonState::EnterCombat);
	// Clearing the uid means that the host must name a stage again before the next one.
	// UpdateState adds 300 to _curStageTick right after this step.
	_nextStageUid = _curStageTick = _curCombatTick = 0;
}

void Dungeon::OnEnterCombat(DungeonLogNode &step)
{
	_curCombatTick = 0;
	StageLogNode &stage = step.Make<StageLogNode>();
	stage.StageUid = _curStage ? _curStage->Uid : 0;
	// Two passes, so that every unit has entered combat before the first one updates its effects.
	DoUnitAction([&](Unit &unit) { unit.OnEnterCombat(stage); });
	DoUnitAction([&](Unit &unit) { unit.OnUpdateEffect(stage); });
	step.SetCombatLog(&stage);
}

void Dungeon::TickInCombat(uint64_t deltaTime, DungeonLogNode &step)
{
	DoApplyCallCount = 0;
	_curCombatTick += deltaTime;
	TickLogNode &tick = step.Make<TickLogNode>();
	tick.DeltaTime = deltaTime;
	DoUnitAction([&](Unit &unit) { unit.Tick(deltaTime, tick); });
	// The state is tested again because a unit's tick may already have changed it; the end of
	// combat must not be handled twice.
	if(State() == DungeonState::InCombat && (IsStageWin() || IsStageLose())) {
		// When both sides fall in the same step, the party has lost.
		IsWin = !IsStageLose();
		OnFinishCombat(tick);
	}
	step.SetCombatLog(&tick);
}

// A missing stage or one without monsters counts as won.
bool Dungeon::IsStageWin() const
{
	return !_curStage || !IsAnyLive(_curStage->MonsterList);
}

// An empty party counts as lost.
bool Dungeon::IsStageLose() const
{
	return !IsAnyLive(CharList);
}

void Dungeon::OnFinishCombat(CombatLogNode &logNode)
{
	// Set before the units are told, so IsInCombat() is already false in their handlers.
	SetState(DungeonState::FinishStage);
	DoUnitAction([&](Unit &unit) { unit.OnFinishCombat(logNode); });
}

void Dungeon::FinishStage(DungeonLogNode &step)
{
	StageLogNode &stage = step.Make<StageLogNode>();
	stage.StageUid = _curStage ? _curStage->Uid : 0;
	OnFinishStage(stage);
	step.SetCombatLog(&stage);
}

void Dungeon::OnFinishStage(CombatLogNode &logNode)
{
	DoUnitAction([&](Unit &unit) { unit.OnFinishStage(logNode); });
}

void Dungeon::SetArea(uint64_t areaUid)
{
	const auto *area = GameDataManager::GetData<GameData::ArtAreaInfoSpec>(areaUid);
	AreaType = area ? area->AreaType() : GameData::Area_None;
	if(!area)
		LogError("Invalid Area Type : {0}\n", GameDataManager::GetStrByUid(areaUid));
}

void Dungeon::WaitForAnswer(bool isWin)
{
	SetState(isWin ? DungeonState::Win : DungeonState::Lose);
	// Uses the host's time, like the Tick of this timer in Win and Lose, so the five seconds don't
	// depend on the number of steps.
	StopTimer.StartTimer(5000, _now);
}

// Units pass through two lists and are let go when they drop out of the second. Monsters of stage
// 1 enter _retired when it ends, move to _retiredBefore at the end of stage 2 and are released at
// the end of stage 3. Without a stage nothing moves, so a repeated call releases nobody early.
void Dungeon::DropStage()
{
	if(!_curStage)
		return;
	_retiredBefore = std::move(_retired);
	_retired = std::move(_curStage->MonsterList);
	_curStage = nullptr;
}

// Only keeps the unit alive; taking it out of CharList is up to the caller.
void Dungeon::Retire(UnitPtr unit)
{
	_retired.push_back(std::move(unit));
}

// Notifications from units

void Dungeon::OnAction(CombatLogNode &logNode)
{
	DoUnitAction([&](Unit &unit) { unit.OnUpdateEffect(logNode); });
}

// Counts the survivors first and acts afterwards. The unit must already count as dead when this is
// called, or it would be taken for a survivor.
void Dungeon::OnDeadCompletely(Unit &unit, CombatLogNode &logNode)
{
	const EventParam param = EventParam::OfUnit(unit);
	bool hasBoss = false, hasLiveBoss = false;
	int liveMonsters = 0, liveCharacters = 0;
	Unit *lastMonster = nullptr, *lastCharacter = nullptr;
	// Holds the stage for the whole call, even if _curStage is reset meanwhile.
	const std::shared_ptr<Stage> stage = _curStage;
	const size_t monsters = stage ? stage->MonsterList.size() : 0;
	for(size_t i = 0; i < monsters; ++i) {
		// Entries that aren't a Monster are neither counted nor killed along with the boss.
		const auto *monster = dynamic_cast<const Monster *>(stage->MonsterList[i].get());
		if(!monster)
			continue;
		hasBoss |= monster->IsBoss();
		if(monster->IsLive()) {
			hasLiveBoss |= monster->IsBoss();
			++liveMonsters;
			lastMonster = stage->MonsterList[i].get();
		}
	}
	for(const UnitPtr &character : CharList)
		if(character->IsLive()) {
			++liveCharacters;
			lastCharacter = character.get();
		}

	// With two bosses, the first death changes nothing here, as one is still alive. When the
	// second falls, each remaining monster loses its HP and gets its own death record.
	if(hasBoss && !hasLiveBoss) {
		// The other monsters die with the last boss.
		for(size_t i = 0; i < monsters; ++i) {
			Unit &monster = *stage->MonsterList[i];
			if(!monster.IsLive() || !dynamic_cast<const Monster *>(&monster))
				continue;
			monster.ResetHP(0);
			DieLogNode &die = logNode.Make<DieLogNode>();
			die.DeadUnitId = monster.ObjectId;
			logNode.AddChild(die);
		}
	}
	else if(liveCharacters) {
		if(liveMonsters == 1)
			lastMonster->OnEvent(CombatEventType::OnFriendDeadAll, param, logNode);
		else if(liveCharacters == 1)
			lastCharacter->OnEvent(CombatEventType::OnFriendDeadAll, param, logNode);
	}
}

bool Dungeon::SummonMonster(Unit &owner, const std::vector<uint64_t> &monsterUids, CombatLogNode &logNode)
{
	// False outside a stage, as there is nowhere to put the monsters.
	return _curStage && _curStage->SummonMonster(owner, monsterUids, logNode);
}

} // namespace Tavro
