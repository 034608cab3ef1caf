#pragma once

#include "Client/Game/Combat/ActionType.h"
#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/Game/Effects/VfxActor.h"
#include "Engine/Animation/Shaker.h"
#include "GameLogic/Enums.h"
#include "GameLogic/Position.h"

namespace Tavro {

class BossAppearanceCamera;
class BoxCollider;
class StayingPlayablePerformer;
class UnitHpView;
class UnitModelResource;
struct SharedUnit;

/// The place of one unit on the battlefield. A fight has a fixed number of them and binds them to whoever comes. Each
/// gets its unit's model, and shows with it what the log tells: it walks where the unit went, strikes, casts, suffers,
/// falls and fades, and then it is free for the next.
class UnitModelView : public VfxActor, public IUnitReferenceComponent {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void OnDestroy() override;

	/// The model stands below the first.
	Ref<Object> ModelAnchorTrans, TurnIndicator, UnitCameraAnchor, DecalGo;
	/// On the ground below whoever stands here: whose side he is on.
	Color Ring{0, 0, 0, 0};
	/// A smaller boss grows to this height, as far as one can grow.
	float BossHeight = 0;

	// The unit

	const ObjectId &UnitId() const override { return _unitId; }
	/// False for nobody. One whose model is there already keeps it.
	bool BindUnit(const ObjectId &unitId) override;
	/// As soon as there is such a unit.
	void BindUnitReserve(const ObjectId &unitId);
	bool UnbindUnit() override;
	void CheckUnbindUnit(const ObjectId &unitId);
	/// For developers: what the data says, without a fight.
	void BindUnitTestId(const std::string &uidString, bool isCharacter);
	void BindUnitTestId(const std::string &uidString, bool isCharacter, bool isBossAppearAvailable);
	/// The model of that key takes the place of what a developer's scene has put here.
	void OnSetModelTest(std::string modelKey, Object &modelGo, const std::string &layerName);
	bool IsVacant() const { return !_unitId; }
	const SharedUnit *Unit() const;
	Ref<UnitHpView> HpView() const;

	// The model

	/// One that no unit is behind. The callback gets none for a model that can't move.
	void SetupModel(const std::string &modelResourceName, Callback<Ref<UnitModelResource>> callback = {});
	/// Of the next one that comes.
	void SetModelLayer(const std::string &modelLayerName) { _modelLayerName = modelLayerName; }
	void SetParentOfModel(Ref<Object> parent);
	void SetPosition(Vec3 position) { Owner().SetLocalPosition(position); }
	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	void ShowModelResource();
	/// The model is there and not seen; with it, if asked for, the unit's bar.
	void HideModelResource(bool hideHpView);
	void EnableDecal(bool enable);
	void SetIsTurn(bool isTurn);
	void SetIsEnabled(bool isEnabled);
	void Dispose();
	Ref<UnitModelResource> Resource() const { return _unitModelResource; }
	Ref<Object> ModelAnchorTransform() { return ModelAnchorTrans ? ModelAnchorTrans : Ref<Object>(Owner()); }
	Ref<BoxCollider> GetUnitCollider() const;

	// Movement

	void InitUnitAnimation(ActionType actionType, float animOffset = 0);
	/// What the present action allows: a spell is not broken off to walk, and the dead stay dead.
	void PlayActionAnimation(ActionType actionType, PlayableUnitSubActionType subActionType = {});
	/// Whatever it does.
	void PlayActionAnimationForce(ActionType actionType, PlayableUnitSubActionType subActionType = {});
	void PlayMoveAnimation(float moveSpeedScale);
	/// On the way to the next stage.
	void PlayUnitRunForwardAnimation();
	void StopUnitRunForwardAnimation();
	void PlayTutorialPauseAnimation();
	void PlayDeadAnimation(bool playVoice);
	void PerformDead(uint64_t deltaTime);
	void ReadyToEnterStage();
	/// -1 while it lives; see `DeadState`.
	int DeadAnimationState() const;
	bool KeepRunning = false, KeepMoving = false;
	bool KeepRunningInPlace() const { return KeepRunning && !(_tickMoveDistance > 0); }

	// What a step of the log tells

	/// Goes there within so many milliseconds. False when it stands there already.
	bool PerformTick(TavroPosition position, uint64_t deltaTime);
	void InvalidateUnitState();
	void InvalidateBarrier();
	void InvalidateUnitEffect();

	// Effects

	void PlayHitEffect(PlayableUnitSubActionType subActionType);
	void PlayHealEffect(PlayableUnitSubActionType subActionType = {});
	void PlayAirborneEffect();
	void StopAirborneEffect();
	void PlayShakeEffect();
	void StopShakeEffect();
	void PlayFreezeEffect();
	void StopFreezeEffect();
	void PlayDissolveEffect(Color dissolveColor, float time);
	void ShowLevelUpEffect();
	void ShowSummonEffect();
	void ShowRiftBuffEffect();

	// A boss enters

	/// Once it has its model.
	void ShowBossAppear();
	void HideBossAppear();
	bool IsBossAppearAvailable = false, IsBossAppearing = false;

	// Places for effects

	Ref<Object> GetAnchorTransform(VfxAnchorType vfxAnchorType, const std::string &anchorName = "") override;
	Vec3 GetAnchorPosition(VfxAnchorType vfxAnchorType, const std::string &anchorName = "") override;
	float GetScale() override;
	/// None without an owner.
	static IVfxActor *GetVfxActor(VfxTargetType vfxTargetType, UnitModelView *actor, UnitModelView *target);

private:
	void SetupBoundModel(const std::string &modelResourceName);
	void OnBoundModel(const std::string &key, Ref<Object> model);
	void TakeModel(const std::string &key, Ref<Object> model);
	void InitUnitModelResource(ActionType actionType, float animOffset);
	/// The keys that this unit needs, so that they are not released; `preload`: they are loaded, too.
	void AddUnitAssetCache(bool preload);
	void RetryBindUnit();
	bool PlayActionAnimationInner(ActionType actionType);
	void StartBossAppear();
	void OnBossCamera(const std::string &key, Ref<Object> camera);
	void OnBossTimeline(Ref<Object> timeline);
	void ReleaseBossCamera();
	StayingPlayablePerformer &Performer(std::shared_ptr<StayingPlayablePerformer> &performer);

	Ref<UnitModelResource> _unitModelResource;
	Ref<Object> _model;
	std::string _modelKey, _modelLayerName = "Outline";
	Ref<BossAppearanceCamera> _appearanceCamera;
	Ref<Object> _appearanceTimelineGo;
	Ref<Shaker> _shaker;
	std::shared_ptr<ShakeInstance> _shakeInstance;
	ObjectId _unitId, _reservedUnitId;
	Vec3 _startPos, _movingVector;
	uint64_t _movingStartTimestamp = 0;
	float _totalMoveTime = 0, _tickMoveDistance = 1;
	bool _bossAppearanceReserved = false, _hideModelResourceOnLoad = false, _hideHpViewOnLoad = false;
	UnitState _lastUnitState = UnitState::None;
	/// Its own: stunned or running, behind a barrier, and whatever else happens now and then.
	std::shared_ptr<StayingPlayablePerformer> _unitStatePerformer, _barrierPerformer, _commonPerformer;
	std::vector<uint64_t> _prevContinuousUids, _currentContinuousUids;
};

} // namespace Tavro
