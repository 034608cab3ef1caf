/*
 * Shows one unit of the fight: it loads the unit's model, moves and animates it, and plays the
 * effects and boss entrance that belong to it. Binding an id registers the view and requests the
 * model, which arrives later in a callback. _modelKey names the model that is wanted now, so a
 * callback with another key is out of date. Until the model is there, calls on it do nothing or
 * leave a flag that is read on arrival. After that, PerformTick and OnFrame move the unit,
 * InvalidateUnitState compares its data with what was last shown, and most actions pass a check on
 * what they may interrupt.
 */
#include "UnitModelView.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/BossAppearanceCamera.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/Combat/UnitReference.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Effects/WorldVfxAnchorManager.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/Playback/TavroResourceHelper.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Time/Tween.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroRandom.h"
#include "Utils/TavroTime.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(UnitModelView, VfxActor, ModelAnchorTrans, TurnIndicator, UnitCameraAnchor, DecalGo, Ring, Outline, BossHeight)

// ---- The unit

const SharedUnit *UnitModelView::Unit() const
{
	// Looked up anew on each call instead of being kept, so the result can become null while the
	// view is still bound. Callers test it.
	return UnitReference::GetUnit(_unitId);
}

Ref<UnitHpView> UnitModelView::HpView() const
{
	return _unitId ? UnitReference::GetUnitHpView(_unitId) : nullptr;
}

// True means that the unit is bound, not that its model is there: the load may still be running.
// An invalid id returns false and leaves the present unit in place.
bool UnitModelView::BindUnit(const ObjectId &unitId)
{
	if(!UnitReference::IsValid(unitId))
		return false;
	// A reservation that is still waiting would take the place away again.
	CancelInvoke(&UnitModelView::RetryBindUnit);
	const std::string model = UnitReference::GetUnitModel(unitId);
	// Binding the same unit again is cheap. The model is loaded anew only if it is absent or its
	// key has changed; otherwise just the asset caches are refreshed.
	if(unitId == _unitId) {
		if(!_model || _modelKey != model)
			SetupBoundModel(model);
		else
			AddUnitAssetCache(false);
		return true;
	}
	// The view leaves the registry before its id changes and returns to it only after the new unit
	// has been found and placed.
	UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::UnitModelView, *this);
	_unitId = unitId;
	// What was last shown belonged to the former unit. With it forgotten, the next
	// InvalidateUnitState starts the new unit's state and lasting effects instead of taking them
	// for already shown.
	_lastUnitState = UnitState::None;
	IsBossAppearAvailable = false;
	_prevContinuousUids.clear();
	const SharedUnit *unit = Unit();
	if(!unit)
		return false;
	IsBossAppearAvailable = UnitReference::IsBossMonster(unitId);
	SetupBoundModel(model);
	const TavroPosition &place = unit->Position;
	// The logic is flat: its X and Y become x and z in the world, and the height is 0.
	Owner().SetLocalPosition({place.X, 0, place.Y});
	// A zero direction gives nothing to look along, so the former rotation stays.
	if(place.DirX != 0 || place.DirY != 0)
		Owner().SetLocalRotation(Quat::Look({place.DirX, 0, place.DirY}));
	UnitReferenceManager::Instance().AddUnitReferenceComponent(UnitReferenceType::UnitModelView, *this);
	return true;
}

// Binds as soon as the unit becomes valid. A later reservation replaces the id of an earlier one,
// and a retry that is already waiting picks up the new id, so there is just one timer.
void UnitModelView::BindUnitReserve(const ObjectId &unitId)
{
	if(!unitId)
		return;
	_reservedUnitId = unitId;
	if(!IsInvoking(&UnitModelView::RetryBindUnit))
		RetryBindUnit();
}

void UnitModelView::RetryBindUnit()
{
	// BindUnit receives a reference to _reservedUnitId, so the id is cleared only after the call
	// has returned. Until it succeeds, it is tried again every tenth of a second.
	if(BindUnit(_reservedUnitId))
		_reservedUnitId = {};
	else
		InvokeAfter(&UnitModelView::RetryBindUnit, .1f);
}

bool UnitModelView::UnbindUnit()
{
	// The order matters: the entrance and the lasting effects are stopped while _unitId and
	// _prevContinuousUids still say whose they are. Dispose clears the list, and the id goes last.
	HideBossAppear();
	UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::UnitModelView, *this);
	for(const auto &performer : {_unitStatePerformer, _barrierPerformer, _commonPerformer})
		if(performer)
			performer->StopPerform();
	// What lasted on this unit would stay here for the next.
	for(const uint64_t uid : _prevContinuousUids)
		if(const auto *effect = GameDataManager::GetData<GameData::SkillContinuousInfoSpec>(uid))
			CombatLogPlayer::Instance().StopPerformContinuousDirector(_unitId, effect->OnEnterDirectorName());
	Dispose();
	_unitId = {};
	_lastUnitState = UnitState::None;
	IsBossAppearAvailable = false;
	return true;
}

// If the view has moved on to another unit, that one stays bound. Only a leftover registry entry
// that still leads from the old id to this view is removed.
void UnitModelView::CheckUnbindUnit(const ObjectId &unitId)
{
	if(_unitId == unitId)
		UnbindUnit();
	else if(UnitReference::GetUnitModelView(unitId).Get() == this)
		UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::UnitModelView, unitId);
}

// Looks up the grade for monsters only, so a character, or a monster missing from the table, gets
// no boss entrance.
void UnitModelView::BindUnitTestId(const std::string &uidString, bool isCharacter)
{
	const auto *monster = isCharacter ? nullptr : GameDataManager::GetData<GameData::MonsterInfoSpec>(UidOf(uidString));
	BindUnitTestId(uidString, isCharacter, monster && monster->MonsterGrade() == "boss");
}

// Gives the view an id and registers it without checking that the unit exists. No model is loaded
// here, and the position stays as it is.
void UnitModelView::BindUnitTestId(const std::string &uidString, bool, bool isBossAppearAvailable)
{
	UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::UnitModelView, *this);
	_unitId = ObjectId(uidString);
	_lastUnitState = UnitState::None;
	IsBossAppearAvailable = isBossAppearAvailable;
	UnitReferenceManager::Instance().AddUnitReferenceComponent(UnitReferenceType::UnitModelView, *this);
}

void UnitModelView::OnSetModelTest(std::string modelKey, Object &modelGo, const std::string &layerName)
{
	modelGo.Destroy();
	// The layer is set before the load because InitUnitModelResource applies _modelLayerName when
	// the model arrives.
	SetModelLayer(layerName);
	SetupModel(modelKey);
}

void UnitModelView::OnDestroy()
{
	HideBossAppear();
	UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::UnitModelView, *this);
	Dispose();
}

// ---- The model

void UnitModelView::Dispose()
{
	// The resource lets go of its unit while its object still exists; the object itself is given
	// back last.
	_unitModelResource.If([](UnitModelResource &resource) { resource.Dispose(); });
	_unitModelResource = nullptr;
	// An empty key also turns away a load that is still running, since both load callbacks compare
	// their key with this one.
	_modelKey.clear();
	_prevContinuousUids.clear();
	if(const Ref<Object> model = std::exchange(_model, nullptr)) {
		// The object comes from a pool, so a tween left running could go on moving it for its next
		// user.
		Tween::Cancel(*model);
		AddressableManager::Instance().Destroy(model);
	}
}

// The argument must not be _modelKey itself: Dispose empties that string before it is copied back.
// An empty name leaves the present model untouched.
void UnitModelView::SetupBoundModel(const std::string &modelResourceName)
{
	if(modelResourceName.empty())
		return TavroLog::LogError("Failed to load a model Resource. : " + _unitId.Text());
	Dispose();
	// Set after Dispose, which clears it, and before the request, whose callback checks it.
	_modelKey = modelResourceName;
	AddressableManager::Instance().InstantiatePool(
	    _modelKey, 1, ModelAnchorTransform(), true,
	    {this, [this](const std::string &key, const std::string &, Ref<Object> model) { OnBoundModel(key, model); }});
}

// Runs when the load ends, perhaps long after the request, so it asks for the unit again and
// decides by its present state.
void UnitModelView::OnBoundModel(const std::string &key, Ref<Object> model)
{
	// Another unit may have been bound meanwhile. Dead enemies get no model.
	const SharedUnit *unit = Unit();
	const bool isEnemy = dynamic_cast<const SharedMonster *>(unit), isDead = unit && !unit->IsLive();
	// A refused model is destroyed at once. The key is cleared only if it is still the wanted one,
	// because otherwise it belongs to a newer load. With the key cleared, binding the same unit
	// again starts a new load.
	if(key != _modelKey || !_unitId || (isEnemy && isDead)) {
		AddressableManager::Instance().Destroy(model);
		if(key == _modelKey) {
			_modelKey.clear();
			Hide();
		}
		return;
	}
	TakeModel(key, model);
	// A SharedCharacterArena can count as an enemy, and then gets no model when dead, but it is
	// not treated as a monster and so has no animation offset.
	const bool isMonster = isEnemy && !dynamic_cast<const SharedCharacterArena *>(unit);
	// A dead unit that still gets a model starts in DeadComplete instead of playing its death
	// again. Monsters are set apart by .2 of the clip per model index: index 3 starts at .6.
	InitUnitModelResource(isDead ? ActionType::DeadComplete : ActionType::Idle,
	                      isMonster ? .2f * float(CombatModelView::GetMonsterModelIndex(key)) : 0);
	const Ref<BoxCollider> box = GetUnitCollider();
	// Bosses are enlarged towards BossHeight but never shrunk. With a BossHeight of 4, a box 2.5
	// high gives 1.6, one 5 high gives .8 and is held at 1, and one 1 high gives 4 and is held at
	// 1.9. Other units go back to 1, as the anchor may still carry the scale of a former boss.
	const float size = box && UnitReference::IsBossMonster(_unitId) ? std::clamp(BossHeight / box->Size.y, 1.f, 1.9f) : 1;
	ModelAnchorTrans.If([=](Object &anchor) { anchor.SetLocalScale({size, size, size}); });
	// ShowBossAppear was called before there was a model, so the entrance starts now.
	if(IsBossAppearAvailable && _bossAppearanceReserved)
		ShowBossAppear();
	AddUnitAssetCache(true);
}

void UnitModelView::TakeModel(const std::string &key, Ref<Object> model)
{
	// Two requests for the same key both pass the key check. The model that arrives later replaces
	// the earlier one, which would otherwise stay behind.
	if(_model)
		AddressableManager::Instance().Destroy(_model);
	_model = model;
	_modelKey = key;
	Show();
}

// Loads a model by name, whether or not a unit is bound. The callback runs only if this model is
// still wanted when it arrives and the name was not empty.
void UnitModelView::SetupModel(const std::string &modelResourceName, Callback<Ref<UnitModelResource>> callback)
{
	if(modelResourceName.empty())
		return TavroLog::LogError("Failed to load a model Resource. : ");
	Dispose();
	_modelKey = modelResourceName;
	AddressableManager::Instance().InstantiatePool(
	    _modelKey, 1, ModelAnchorTransform(), true,
	    {this, [this, callback = std::move(callback)](const std::string &key, const std::string &, Ref<Object> model) {
		     if(key != _modelKey)
			     return AddressableManager::Instance().Destroy(model);
		     TakeModel(key, model);
		     InitUnitModelResource(ActionType::Idle, 0);
		     if(_unitId)
			     AddUnitAssetCache(false);
		     callback(_unitModelResource);
	     }});
}

// Finds the controller below the model anchor and prepares it. Init resets the look, so the team
// colours, the layer and the first action have to follow it.
void UnitModelView::InitUnitModelResource(ActionType actionType, float animOffset)
{
	_unitModelResource = ModelAnchorTransform()->Below<UnitModelResource>(true);
	if(!_unitModelResource)
		return TavroLog::LogError(" *** UnitModelResource is null. : {0} / {1}", _unitId.Text(), _modelKey);
	_unitModelResource->Init(_unitId);
	_unitModelResource->SetTeam(Ring, Outline);
	_unitModelResource->SetModelLayer(_modelLayerName);
	// KeepRunning wins over the requested action, even over DeadComplete.
	if(KeepRunning)
		actionType = ActionType::Move;
	if(actionType != ActionType::None)
		_unitModelResource->InitUnitAnimation(actionType, animOffset);
	// HideModelResource was called before the model was there. The flag is left set, so a model
	// loaded after this one is hidden too until something shows it.
	if(_hideModelResourceOnLoad)
		_unitModelResource->ShowModel(false);
}

// Registers the model and the timelines of the unit's skills in the cache for monsters or the one
// for characters. Only a freshly bound model also preloads the timelines; without a unit just the
// model is registered.
void UnitModelView::AddUnitAssetCache(bool preload)
{
	const bool isMonster = UnitReference::IsMonster(_unitId) && !dynamic_cast<const SharedCharacterArena *>(Unit());
	const auto add = [=](const std::string &key) {
		AssetMaintenanceManager &assets = AssetMaintenanceManager::Instance();
		if(isMonster)
			assets.AddMonsterAssetCache(key);
		else
			assets.AddCharacterAssetCache(key);
	};
	add(_modelKey);
	const SharedUnit *unit = Unit();
	for(const SharedSkill &skill : unit ? unit->Skills : TavroList<SharedSkill>())
		if(const auto *spec = GameDataManager::GetData<GameData::SkillInfoSpec>(skill.uid);
		   spec && !spec->PlayableDirectorName().empty()) {
			if(preload)
				AddressableManager::Instance().Preload(spec->PlayableDirectorName());
			add(spec->PlayableDirectorName());
		}
}

void UnitModelView::SetParentOfModel(Ref<Object> parent)
{
	_model.If([&](Object &model) { model.SetParent(parent.Get(), true); });
}

void UnitModelView::ShowModelResource()
{
	_hideModelResourceOnLoad = false;
	_unitModelResource.If([](UnitModelResource &resource) { resource.ShowModel(true); });
	// The bar is brought back only if HideModelResource was what hid it, and only once.
	if(std::exchange(_hideHpViewOnLoad, false))
		HpView().If([](UnitHpView &bar) {
			bar.Owner().SetActive(true);
			// It was hidden while it opened.
			if(bar.IsOpen() && bar.RootAnimation)
				bar.RootAnimation->Play(bar.GaugeClips + "Open");
		});
}

void UnitModelView::HideModelResource(bool hideHpView)
{
	if(hideHpView)
		HpView().If([this](UnitHpView &bar) {
			// Set only if there is a bar to hide, so that ShowModelResource later wakes just what
			// was put to sleep here.
			_hideHpViewOnLoad = true;
			bar.Owner().SetActive(false);
		});
	if(_unitModelResource)
		_unitModelResource->ShowModel(false);
	else
		_hideModelResourceOnLoad = true;
}

void UnitModelView::EnableDecal(bool enable)
{
	SetActive(DecalGo, enable);
}
void UnitModelView::SetIsTurn(bool isTurn)
{
	SetActive(TurnIndicator, isTurn);
}
void UnitModelView::SetIsEnabled(bool isEnabled)
{
	SetActive(ModelAnchorTrans, isEnabled);
}

Ref<BoxCollider> UnitModelView::GetUnitCollider() const
{
	return _unitModelResource ? _unitModelResource->GetUnitCollider() : nullptr;
}

// ---- Movement

void UnitModelView::InitUnitAnimation(ActionType actionType, float animOffset)
{
	_unitModelResource.If([=](UnitModelResource &resource) { resource.InitUnitAnimation(actionType, animOffset); });
}

/// Whether the current action may be interrupted by the wanted one.
static bool IsAllowed(ActionType now, ActionType wanted, bool keepsRunning)
{
	using enum ActionType;
	const auto isOneOf = [](ActionType action, std::initializer_list<ActionType> all) {
		return std::ranges::find(all, action) != all.end();
	};
	// Endings are judged first and by the action they end: MezEnd needs a mez action,
	// ChannelingEnd a channeling and Interrupt a cast or a channeling. The mez test compares
	// numbers, so it relies on the order of the values in ActionType. Death is refused to a unit
	// that keeps running and otherwise goes on to the second switch.
	switch(wanted) {
	case MezEnd:
		return int(now) >= int(Mez) && int(now) < int(MezEnd);
	case ChannelingEnd:
		return isOneOf(now, {ChannelingStart, Channeling2Start});
	case Interrupt:
		return isOneOf(now, {CastingStart, Casting2Start, ChannelingStart, Channeling2Start});
	case Dead:
		if(keepsRunning)
			return false;
		break;
	default:
		break;
	}
	// Everything else depends on what the current action tolerates. An Attack may follow an
	// Attack, but Idle can't cut one short; Mez refuses Move but lets Dead through. Victory and
	// the two dead states refuse whatever gets this far, so leaving them takes InitUnitAnimation
	// or PlayActionAnimationForce, which don't ask here.
	switch(now) {
	case Idle:
	case Attack:
	case Appear:
	case CastingStart:
	case Casting2Start:
		return wanted != Idle;
	case Move:
		return wanted != Move;
	case Mez:
	case Fortify:
	case Exhausted:
		return !isOneOf(wanted, {Idle, Move, now});
	case ChannelingStart:
	case Channeling2Start:
		return !isOneOf(wanted, {Idle, Attack, Move, now});
	case ChannelingEnd:
		return !isOneOf(wanted, {Idle, ChannelingStart, Channeling2Start});
	case Victory:
	case Dead:
	case DeadComplete:
		return false;
	default:
		return true;
	}
}

bool UnitModelView::PlayActionAnimationInner(ActionType actionType)
{
	if(!_unitModelResource || !IsAllowed(_unitModelResource->ActionType(), actionType, KeepRunning))
		return false;
	_unitModelResource->PlayActionAnimation(actionType);
	return true;
}

// Heal and Hit only light up the model here and leave the current action running. Other actions
// can be refused by IsAllowed, without notice to the caller.
void UnitModelView::PlayActionAnimation(ActionType actionType, PlayableUnitSubActionType subActionType)
{
	if(!_unitModelResource)
		return;
	if(actionType == ActionType::Heal)
		return PlayHealEffect(subActionType);
	if(actionType == ActionType::Hit)
		return PlayHitEffect(subActionType);
	// The last digit selects the attack, so 23 gives 3. It is set before the action starts.
	if(actionType == ActionType::Attack)
		_unitModelResource->SetAttackTypeParameter(int(subActionType) % 10);
	PlayActionAnimationInner(actionType);
}

// Skips IsAllowed, so it can also break off a death. Unlike PlayActionAnimation, it goes on to
// play the action itself after the flash of a Heal or a Hit.
void UnitModelView::PlayActionAnimationForce(ActionType actionType, PlayableUnitSubActionType subActionType)
{
	if(!_unitModelResource)
		return;
	if(actionType == ActionType::Heal)
		PlayHealEffect(subActionType);
	else if(actionType == ActionType::Hit)
		PlayHitEffect(subActionType);
	else if(actionType == ActionType::Attack)
		_unitModelResource->SetAttackTypeParameter(int(subActionType) % 10);
	_unitModelResource->PlayActionAnimation(actionType);
}

void UnitModelView::PlayMoveAnimation(float moveSpeedScale)
{
	// Idle is refused during an attack or a cast, so a unit that stops moving doesn't cut them
	// short.
	PlayActionAnimationInner(moveSpeedScale > 0 ? ActionType::Move : ActionType::Idle);
}

// Takes the member by reference and fills it on first use, so later calls get the same performer.
// Code that only wants to stop one tests the pointer instead and creates nothing.
StayingPlayablePerformer &UnitModelView::Performer(std::shared_ptr<StayingPlayablePerformer> &performer)
{
	if(!performer) {
		performer = std::make_shared<StayingPlayablePerformer>();
		performer->IsOccupied = true;
	}
	return *performer;
}

void UnitModelView::PlayUnitRunForwardAnimation()
{
	_tickMoveDistance = 1;
	_lastUnitState = UnitState::Moving;
	Owner().SetLocalRotation({});
	// Goes around IsAllowed, so the run starts from any action.
	InitUnitAnimation(ActionType::Move);
	StayingPlayablePerformer &performer = Performer(_unitStatePerformer);
	performer.StopPerform();
	if(Unit())
		performer.Perform(_unitId, TavroResourceHelper::DustDirectorKey, WrapMode::Hold);
}

void UnitModelView::StopUnitRunForwardAnimation()
{
	// With the state forgotten, the next InvalidateUnitState applies the unit's real state again.
	_lastUnitState = UnitState::None;
	if(_unitStatePerformer)
		_unitStatePerformer->StopPerform();
}

void UnitModelView::PlayTutorialPauseAnimation()
{
	PlayActionAnimationInner(KeepRunning ? ActionType::Move : ActionType::Idle);
}

void UnitModelView::ReadyToEnterStage()
{
	_unitModelResource.If([](UnitModelResource &resource) { resource.DisableDissolve(); });
	InitUnitAnimation(ActionType::Idle);
}

int UnitModelView::DeadAnimationState() const
{
	return _unitModelResource ? _unitModelResource->DeadAnimationState() : int(NoDeath);
}

void UnitModelView::PerformDead(uint64_t)
{
	PlayDeadAnimation(true);
}

void UnitModelView::PlayDeadAnimation(bool playVoice)
{
	const SharedUnit *unit = Unit();
	if(playVoice && TavroRandom::Prob() < .3f && unit && !unit->dbId.empty() &&
	   UserManager::Instance()->IsCurrentCharacter(unit->dbId))
		SoundManager::Instance().PlayVoice(17, 0, true);
	// May be refused, for a unit that keeps running or is dead already. The health bar shows the
	// death in either case.
	PlayActionAnimationInner(ActionType::Dead);
	HpView().If([](UnitHpView &bar) { bar.PerformDead(); });
}

// Starts one step of movement towards the given place, which OnFrame carries out. Returns false if
// the unit stands still.
bool UnitModelView::PerformTick(TavroPosition position, uint64_t deltaTime)
{
	// The step starts from where the figure is now, not from the goal of the last step, so an
	// unfinished step goes on without a jump.
	_startPos = Owner().LocalPosition();
	_movingVector = Vec3{position.X, 0, position.Y} - _startPos;
	_movingStartTimestamp = TavroTime::UtcNowULong();
	// This is the squared distance: a step of 3 by 4 gives 25. It is enough for the test against
	// zero.
	_tickMoveDistance = _movingVector.Dot(_movingVector);
	// A unit that keeps running goes on playing its Move action even when the step has no length.
	if(!(_tickMoveDistance > 0) && !KeepRunning) {
		_totalMoveTime = 0;
		PlayMoveAnimation(0);
		return false;
	}
	// The time comes in milliseconds: 250 becomes .25 seconds, and 0 is replaced by a tenth of a
	// second, which also keeps OnFrame from dividing by zero.
	_totalMoveTime = deltaTime ? float(deltaTime) * .001f : .1f;
	if(position.DirX != 0 || position.DirY != 0)
		Owner().SetLocalRotation(Quat::Look({position.DirX, 0, position.DirY}));
	PlayMoveAnimation(1);
	return true;
}

void UnitModelView::OnFrame(float)
{
	// Stays true after the goal is reached, until a step without length arrives. Meanwhile the
	// unit is held at the goal.
	KeepMoving = _totalMoveTime > 0 && _movingVector != Vec3();
	if(!KeepMoving)
		return;
	// The place follows from the clock and not from the sum of the frames, so slow frames don't
	// delay it. In a step of .2 seconds, 50 milliseconds after its start, the unit has covered a
	// quarter of the way; the clamp stops it exactly at the goal.
	const float time = float(TavroTime::UtcNowULong() - _movingStartTimestamp) * .001f;
	Owner().SetLocalPosition(_startPos + _movingVector * std::clamp(time / _totalMoveTime, 0.f, 1.f));
}

// ---- What a step of the log tells

void UnitModelView::InvalidateUnitState()
{
	// Barrier and lasting effects can change while the state stays the same, so they are handled
	// before the early return.
	InvalidateBarrier();
	InvalidateUnitEffect();
	const SharedUnit *unit = Unit();
	const UnitState state = unit ? unit->UnitState : UnitState::None;
	if(std::exchange(_lastUnitState, state) == state)
		return;
	struct Look {
		ActionType Action;
		const char *Timeline = "", *First = "";
	};
	// The default asks for MezEnd, which IsAllowed accepts only during a mez action. A unit that
	// is idle, attacking or running is therefore not disturbed by a change between ordinary
	// states.
	const Look look = state == UnitState::MezStun       ? Look{ActionType::Mez, TavroResourceHelper::StunDirectorKey}
	                  : state == UnitState::MezSleep    ? Look{ActionType::Mez, TavroResourceHelper::SleepDirectorKey}
	                  : state == UnitState::MezSilence  ? Look{ActionType::MezEnd, TavroResourceHelper::SilenceDirectorKey}
	                  : state == UnitState::MezFortify  ? Look{ActionType::Fortify}
	                  : state == UnitState::MezExausted ? Look{ActionType::Exhausted, TavroResourceHelper::ExhaustedDirectorKey,
	                                                           TavroResourceHelper::ExhaustedStartDirectorKey}
	                                                    : Look{ActionType::MezEnd};
	PlayActionAnimationInner(look.Action);
	// One performer serves all states, so the timeline of the last state has to end first.
	if(_unitStatePerformer)
		_unitStatePerformer->StopPerform();
	if(*look.Timeline)
		Performer(_unitStatePerformer).Perform(_unitId, look.Timeline, WrapMode::Hold);
	CombatLogPlayer::Instance().PerformContinuousDirector(_unitId, look.First, WrapMode::None);
}

void UnitModelView::InvalidateBarrier()
{
	const SharedUnit *unit = Unit();
	if(!unit || unit->CurBarrier <= 0) {
		if(_barrierPerformer)
			_barrierPerformer->StopPerform();
		return;
	}
	// This is called on each step, and a barrier that is already shown must not start over.
	if(_barrierPerformer && _barrierPerformer->IsPlaying())
		return;
	const bool isPhoenix = GameDataManager::GetStringByUid(unit->uid).find(".phoenix.") != std::string::npos;
	Performer(_barrierPerformer)
	    .Perform(_unitId, isPhoenix ? TavroResourceHelper::PhoenixBarrierDirectorKey : TavroResourceHelper::BarrierDirectorKey,
	             WrapMode::Hold);
}

// Compares the lasting effects of the unit with those of the previous call. If A and B were shown
// and now B and C last, C enters, A is stopped and plays its exit, and B goes on untouched.
void UnitModelView::InvalidateUnitEffect()
{
	using Spec = GameData::SkillContinuousInfoSpec;
	const SharedUnit *unit = Unit();
	if(!unit)
		return _prevContinuousUids.clear();
	_currentContinuousUids.clear();
	// Effects without an entry in the table are left out here, which is why the loop over the new
	// ones can use the entry without a null test.
	for(const SharedSkillEffectInst &effect : unit->ContinuousList)
		if(GameDataManager::GetData<Spec>(effect.uid))
			_currentContinuousUids.push_back(effect.uid);
	const auto isIn = [](const std::vector<uint64_t> &uids, uint64_t uid) { return std::ranges::find(uids, uid) != uids.end(); };
	CombatLogPlayer &player = CombatLogPlayer::Instance();
	for(const uint64_t uid : _currentContinuousUids)
		if(!isIn(_prevContinuousUids, uid))
			player.PerformContinuousDirector(_unitId, GameDataManager::GetData<Spec>(uid)->OnEnterDirectorName(), WrapMode::Hold);
	for(const uint64_t uid : _prevContinuousUids)
		if(const Spec *spec = isIn(_currentContinuousUids, uid) ? nullptr : GameDataManager::GetData<Spec>(uid)) {
			player.StopPerformContinuousDirector(_unitId, spec->OnEnterDirectorName());
			player.PerformContinuousDirector(_unitId, spec->OnExitDirectorName(), WrapMode::None);
		}
	// The new list becomes the previous one. The old one is cleared on the next call, and its
	// memory is used again.
	std::swap(_prevContinuousUids, _currentContinuousUids);
}

// ---- Effects

void UnitModelView::PlayHitEffect(PlayableUnitSubActionType subActionType)
{
	// A dissolving unit is not flashed: the flash would never be cleared.
	if(_unitModelResource && DeadAnimationState() < Dissolving)
		_unitModelResource->PlayHitEffect();
	if(subActionType == PlayableUnitSubActionType::Airborne)
		PlayAirborneEffect();
	else if(subActionType == PlayableUnitSubActionType::Shake)
		PlayShakeEffect();
	else if(subActionType == PlayableUnitSubActionType::Freeze)
		PlayFreezeEffect();
}

void UnitModelView::PlayHealEffect(PlayableUnitSubActionType)
{
	if(_unitModelResource && DeadAnimationState() < Dissolving)
		_unitModelResource->PlayHealEffect();
}

// Changes only the height and keeps x and z as they are at that moment.
static void Lift(Object &object, float height)
{
	const Vec3 place = object.LocalPosition();
	object.SetLocalPosition({place.x, height, place.z});
}

void UnitModelView::PlayAirborneEffect()
{
	// Lifts the object that holds the model, while OnFrame moves the owner, so a unit can be
	// thrown up while it walks.
	Object &lifted = *ModelAnchorTransform();
	// A second hit in the air starts again from the ground; two tweens would fight over the
	// height.
	Tween::Cancel(lifted);
	Tween::Value(lifted, 0, 1, .5f, [&lifted](float height) { Lift(lifted, height); })
	    .SetEase(Ease::InExpo)
	    .SetLoops(2, true)
	    .OnComplete({this, [this] { StopAirborneEffect(); }});
}

void UnitModelView::StopAirborneEffect()
{
	Lift(*ModelAnchorTransform(), 0);
}

void UnitModelView::PlayShakeEffect()
{
	static const ShakeParameters unitShake{ShakeType::OneShot, 1, 5, .15f, .35f, {.5f, .5f, .5f}, {}};
	// The shaker is fetched on first use and then kept. StopShakeEffect works on the latest shake,
	// whose handle is stored below.
	if(!_shaker)
		_shaker = ModelAnchorTransform()->Require<Shaker>();
	_shakeInstance = _shaker->Shake(unitShake);
}

void UnitModelView::StopShakeEffect()
{
	if(const auto shake = std::exchange(_shakeInstance, nullptr))
		shake->Stop(0);
}

void UnitModelView::PlayFreezeEffect()
{
	_unitModelResource.If([](UnitModelResource &resource) { resource.PlayFreezeEffect(); });
}
void UnitModelView::StopFreezeEffect()
{
	_unitModelResource.If([](UnitModelResource &resource) { resource.StopFreezeEffect(); });
}
void UnitModelView::PlayDissolveEffect(Color dissolveColor, float time)
{
	_unitModelResource.If([=](UnitModelResource &resource) { resource.PlayDissolveEffect(dissolveColor, time); });
}

void UnitModelView::ShowLevelUpEffect()
{
	Performer(_commonPerformer).Perform(_unitId, TavroResourceHelper::LevelUpDirectorKey, WrapMode::None);
}

void UnitModelView::ShowSummonEffect()
{
	Performer(_commonPerformer).Perform(_unitId, TavroResourceHelper::SummonDirectorKey, WrapMode::None);
	// The figure appears half a second into the effect. It has to be hidden beforehand with
	// HideModelResource for this to be seen.
	InvokeAfter(&UnitModelView::ShowModelResource, .5f);
}

void UnitModelView::ShowRiftBuffEffect()
{
	const SharedUnit *unit = Unit();
	// Without a unit the class is unknown, and CT_None chooses the timeline.
	const char *key =
	    TavroResourceHelper::GetRiftBuffPlayableDirectorName(unit ? UnitReference::GetClassType(unit->uid) : GameData::CT_None);
	Performer(_commonPerformer).Perform(_unitId, key, WrapMode::None);
}

// ---- A boss enters

void UnitModelView::ShowBossAppear()
{
	// Without a model the wish is only noted, and OnBoundModel calls here again once the model has
	// arrived.
	if(!_model)
		_bossAppearanceReserved = true;
	else if(IsBossAppearAvailable)
		StartBossAppear();
}

void UnitModelView::StartBossAppear()
{
	// Clearing IsBossAppearAvailable makes the entrance play once per binding. IsBossAppearing
	// becomes true only when the camera is there.
	_bossAppearanceReserved = IsBossAppearAvailable = IsBossAppearing = false;
	const size_t end = _modelKey.rfind('.');
	// The last part of the model key is cut off: "monster.ogre.prefab" leads to
	// "appearcamera.monster.ogre".
	const std::string key = end == std::string::npos ? "" : "appearcamera." + _modelKey.substr(0, end);
	AddressableManager::Instance().Instantiate(
	    key, ModelAnchorTransform(), false,
	    {this, [this](const std::string &camera, const std::string &, Ref<Object> made) { OnBossCamera(camera, made); }}, true);
}

void UnitModelView::OnBossCamera(const std::string &key, Ref<Object> camera)
{
	_appearanceCamera = camera ? camera->Get<BossAppearanceCamera>() : nullptr;
	if(!_appearanceCamera)
		return TavroLog::LogError("Failed to Load BossAppearCamera : " + key);
	// The camera stays off until the timeline is ready, so the view doesn't change before there is
	// something to see.
	camera->SetActive(false);
	// The fight may have begun meanwhile.
	if(DungeonManager::Instance().Dungeon() && DungeonManager::Instance().State() != DungeonState::InBossScene)
		return ReleaseBossCamera();
	IsBossAppearing = true;
	// Korean has its own timeline and every other language takes the English one. Dots become
	// underscores, so in Korean "monster.ogre.prefab" gives
	// "TL_Appearance_monster_ogre_prefab_ko".
	std::string timeline = "TL_Appearance_" + _modelKey + (SettingManager::Instance().CurrentLanguage() == "ko" ? "_ko" : "_en");
	std::ranges::replace(timeline, '.', '_');
	CombatLogPlayer::Instance().PerformBossAppear(_unitId, timeline, {this, [this](Ref<Object> made) { OnBossTimeline(made); }});
}

void UnitModelView::OnBossTimeline(Ref<Object> timeline)
{
	// HideBossAppear may have run while the timeline was loading. It resets the flag and gives up
	// the camera, and the entrance must not begin after that.
	if(!IsBossAppearing || !_appearanceCamera)
		return;
	_appearanceTimelineGo = timeline;
	// Forced, because the entrance has to start whatever the model is doing.
	PlayActionAnimationForce(ActionType::Appear);
	_appearanceCamera->Owner().SetActive(true);
	_appearanceCamera->Activate();
	_hideModelResourceOnLoad = false;
	// The figure is shown a little after the Appear action has begun, so its earlier pose isn't
	// seen.
	InvokeAfter(&UnitModelView::ShowModelResource, .1f);
}

void UnitModelView::ReleaseBossCamera()
{
	// Taking the camera out of the member first makes a second call do nothing.
	if(const Ref<BossAppearanceCamera> camera = std::exchange(_appearanceCamera, nullptr)) {
		camera->Owner().SetActive(false);
		camera->Deactivate();
		AddressableManager::Instance().DestroyAfter(camera->Owner(), .1f);
		// An entrance that ends before it is seen hasn't shown the boss yet.
		ShowModelResource();
	}
}

void UnitModelView::HideBossAppear()
{
	// Does nothing unless an entrance is running, so UnbindUnit and OnDestroy can call it for any
	// unit.
	if(!std::exchange(IsBossAppearing, false))
		return;
	ReleaseBossCamera();
	AddressableManager::Instance().Destroy(std::exchange(_appearanceTimelineGo, nullptr));
}

// ---- Places for effects

IVfxActor *UnitModelView::GetVfxActor(VfxTargetType vfxTargetType, UnitModelView *actor, UnitModelView *target)
{
	// Chooses among objects that others own. The actor and the target are passed through as they
	// are, so the result can be null for them as well as for an unknown type.
	switch(vfxTargetType) {
	case VfxTargetType::World:
		return &WorldVfxAnchorManager::Instance();
	case VfxTargetType::Actor:
		return actor;
	case VfxTargetType::Target:
		return target;
	default:
		return nullptr;
	}
}

Ref<Object> UnitModelView::GetAnchorTransform(VfxAnchorType vfxAnchorType, const std::string &anchorName)
{
	// Falls back to the model anchor only while there is no resource. A loaded model answers for
	// itself, whatever it finds.
	return _unitModelResource ? _unitModelResource->GetAnchorTransform(vfxAnchorType, anchorName) : ModelAnchorTransform();
}

Vec3 UnitModelView::GetAnchorPosition(VfxAnchorType vfxAnchorType, const std::string &anchorName)
{
	if(const Ref<Object> anchor =
	       _unitModelResource ? _unitModelResource->GetAnchorTransform(vfxAnchorType, anchorName) : nullptr)
		return anchor->Position();
	// Without an anchor the place is estimated from the height of the figure. At a height of 3,
	// Buff is at 3, Hit and Body are at 1.5, and other types are at the feet.
	const float share = vfxAnchorType == VfxAnchorType::Buff                                          ? 1
	                    : vfxAnchorType == VfxAnchorType::Hit || vfxAnchorType == VfxAnchorType::Body ? .5f
	                                                                                                  : 0;
	return Owner().Position() + Vec3{0, GetScale() * share, 0};
}

float UnitModelView::GetScale()
{
	const Ref<BoxCollider> box = GetUnitCollider();
	// Despite the name this is a height in world units: a box 2 high on an object scaled by 1.5
	// gives 3. Without a box it is 1.
	return box ? box->Size.y * box->Owner().WorldPose().scale.y : 1;
}

} // namespace Tavro
