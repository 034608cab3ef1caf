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

/// The view of one unit on the battlefield. A fight has a fixed number of them and binds them to units as they appear. Each loads
/// its unit's model and plays what the log says (moving, attacking, casting, being hit, dying), and is then free for the next
/// unit.
class UnitModelView : public VfxActor, public IUnitReferenceComponent {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void OnDestroy() override;

	/// The model is loaded below `ModelAnchorTrans`.
	Ref<Object> ModelAnchorTrans, TurnIndicator, UnitCameraAnchor, DecalGo;
	/// The colours of the team: its ring on the ground, and the line around its fighters.
	Color Ring{0, 0, 0, 0}, Outline{0, 0, 0, 0};
	/// A smaller boss grows to this height, as far as one can grow.
	float BossHeight = 0;

	// The unit

	const ObjectId &UnitId() const override { return _unitId; }
	/// False for an unknown unit. A model that is already loaded is kept.
	bool BindUnit(const ObjectId &unitId) override;
	/// Binds the unit as soon as it exists.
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

	/// Loads a model without a unit. The callback gets an absent reference for a model that cannot be animated.
	void SetupModel(const std::string &modelResourceName, Callback<Ref<UnitModelResource>> callback = {});
	/// Sets the layer of the next model that is loaded.
	void SetModelLayer(const std::string &modelLayerName) { _modelLayerName = modelLayerName; }
	void SetParentOfModel(Ref<Object> parent);
	void SetPosition(Vec3 position) { Owner().SetLocalPosition(position); }
	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	void ShowModelResource();
	/// Hides the loaded model and, if asked, the unit's HP bar.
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
	/// Plays the action if the current one allows it: a cast is not interrupted for walking, and the dead stay dead.
	void PlayActionAnimation(ActionType actionType, PlayableUnitSubActionType subActionType = {});
	/// Plays the action regardless of the current one.
	void PlayActionAnimationForce(ActionType actionType, PlayableUnitSubActionType subActionType = {});
	void PlayMoveAnimation(float moveSpeedScale);
	/// For the walk to the next stage.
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

	/// Moves to the position within `deltaTime` milliseconds. False when it is there already.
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

	/// Begins the boss's entrance, or reserves it until the model is loaded.
	void ShowBossAppear();
	void HideBossAppear();
	bool IsBossAppearAvailable = false, IsBossAppearing = false;

	// Effect anchors

	Ref<Object> GetAnchorTransform(VfxAnchorType vfxAnchorType, const std::string &anchorName = "") override;
	Vec3 GetAnchorPosition(VfxAnchorType vfxAnchorType, const std::string &anchorName = "") override;
	float GetScale() override;
	/// Null for a target type without an actor.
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
	/// The unit's own performers: for its state (stunned, running), its barrier, and occasional effects.
	std::shared_ptr<StayingPlayablePerformer> _unitStatePerformer, _barrierPerformer, _commonPerformer;
	std::vector<uint64_t> _prevContinuousUids, _currentContinuousUids;
};

} // namespace Tavro
