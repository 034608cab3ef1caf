#pragma once

#include "Client/Game/Combat/ActionType.h"
#include "Client/Game/Effects/VfxActor.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Rendering/BoxCollider.h"
#include "Engine/Rendering/FigureBody.h"
#include "GameLogic/ObjectId.h"

namespace Tavro {

/// Places from which previews look at a model.
NAMED_ENUM(RenderCameraAnchorType, Adventure = 0, CombatSetting = 1, Instance = 2, InstanceDead = 3, None = 999)

/// The controller on every unit model, in fights and elsewhere: animates, flashes and dissolves it, and holds its effect anchors.
/// A model without an animator just stands still.
class UnitModelResource : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	/// Mirrors the figure to the side that its object faces on the screen.
	void OnFrame(float seconds) override;
	void OnDestroy() override { Dispose(); }

	static constexpr ParameterName AnimActionType = "ActionType", AnimAttackType = "AttackType", AnimHitType = "HitType",
	                               AnimMezType = "MezType", AnimDeadState = "DeadState", AnimOffset = "AnimOffset",
	                               AnimActionTrigger = "action", AnimAnimationSpeed = "AnimationSpeed";

	/// A flash runs from the first power to the second: the less power, the more of the body is lit.
	static constexpr float MinHitEffectPower = 10, MaxHitEffectPower = .5f;
	static constexpr float MinDissolveEffectAmount = 0, MaxDissolveEffectAmount = 1.5f;

	/// Binds the model to a unit and resets its look and animation.
	void Init(const ObjectId &unitId);
	void Dispose();
	ObjectId UnitId;

	Ref<Animator> UnitAnimator() const;
	Tavro::ActionType ActionType() const;
	int DeadAnimationState() const;
	void SetDeadState(DeadState state);
	/// Starts an action from its beginning. The offset, a fraction of the clip, desynchronizes units of one kind.
	void InitUnitAnimation(Tavro::ActionType actionType, float animOffset = 0);
	void PlayActionAnimation(Tavro::ActionType actionType);
	void SetAttackTypeParameter(int value);
	/// How high the figure is jumping, in world units.
	float JumpHeight() const;
	/// Called by clips to play a sound. Other keys are ignored.
	void PlayAnimationSound(std::string soundKey);

	void ShowModel(bool show);
	void ShowAnchors(bool show);
	void SetModelLayer(const std::string &layerName);
	void SetTeam(Color ring, Color outline);
	/// At the lowest graphic quality a model of the lobby is not shaded.
	void UpdateShadowThreshold();

	/// A short flash, red or green. It cancels any other tween of the look, even a dissolve.
	void PlayHitEffect() { Flash(_hitEffectColor, .3f, true); }
	void PlayHealEffect() { Flash(_healEffectColor, .5f, false); }
	void StopHitEffect();
	void StopHealEffect() { StopHitEffect(); }
	/// Pauses the animation for half a second.
	void PlayFreezeEffect();
	void StopFreezeEffect();
	void EnableDissolve(bool enable, Color dissolveColor);
	/// At its end the unit leaves its view.
	void PlayDissolveEffect(Color dissolveColor, float time);
	void DisableDissolve();

	/// By type; without one, by its own name.
	Ref<VfxAnchor> GetAnchor(VfxAnchorType vfxAnchorType, const std::string &anchorName = "");
	Ref<Object> GetAnchorTransform(VfxAnchorType vfxAnchorType, const std::string &anchorName = "");
	Ref<Object> GetRenderCameraAnchorTransform(RenderCameraAnchorType anchorType) const;
	/// The first object of this name, depth first from the root.
	static Ref<Object> FindTransform(const std::string &boneName, Object &rootGo);
	Ref<BoxCollider> GetUnitCollider() const { return Owner().Get<BoxCollider>(); }

	std::vector<Ref<Object>> UnitRenderCameraAnchors;

private:
	void Flash(Color color, float time, bool goesBack);
	void OnDissolved();

	Color _hitEffectColor{255, 0, 0}, _healEffectColor{0, 255, 0};
	std::vector<Ref<VfxAnchor>> _unitAnchors;
	std::vector<Ref<FigureBody>> _bodies;
	bool _init = false;
};

} // namespace Tavro
