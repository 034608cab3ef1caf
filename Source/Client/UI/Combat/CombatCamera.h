#pragma once

#include "Engine/Animation/ClipPlayer.h"

namespace Tavro {

/// The way from one stage to the next, as clips on a list of objects, and a camera that swings to whoever acts.
class CombatCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	Ref<Object> GetSkillEffectCameraTarget() const { return SkillEffectCameraTarget; }
	/// The nearest of the enemies.
	void SetActionCameraFocalPoint(const std::vector<float> &monsterZDepthList);
	Routine SetCharacterActionCamera(int currentUnitIndex);
	void RotateCharacterActionCamera(float targetAngleValue);
	Routine InitCharacterActionCamera(float duration);

	void PlayStageStartAnimation() { StartRoutine(CrtPlayStageStartAnimation()); }
	// Each ends with its clips.
	Routine CrtPlayStageStartAnimation() { return Play("_stage_start_in_animation", .8f, true); }
	Routine PlayStageFadeOut() { return Play("_stage_out_animation", 1.6f); }
	Routine PlayStageFadeIn() { return Play("_stage_in_animation", 1.6f); }
	Routine PlayAbyssStageFadeOut() { return Play("_abyss_stage_in_ani", 1); }
	Routine PlayAbyssStageFadeIn() { return Play("_abyss_stage_out_ani", 1); }
	Routine WaitForAnimationFinished();

	std::vector<Ref<ClipPlayer>> StageAnimationList;
	/// Without others, its own object.
	Ref<Object> CharacterActionCameraTarget, SkillEffectCameraTarget;
	Vec3 ActionCameraFocalPoint;

private:
	/// `goesOn`: what is playing this already is left alone.
	Routine Play(const char *clip, float speed, bool goesOn = false);

	/// In degrees: where it stands, and how much of the present swing is done.
	float _prevTargetAngle = 0, _prevTargetAngleValue = 0;
};

/// Hears from the clips where they are.
class CombatCameraEventListener : public Component {
public:
	void Describe(Description &d) override;
	void OnEnterDungeonAnimationStart() {}
	void OnEnterDungeonAnimationFinish() {}
	void OnNextStageAnimationStart() {}
	void OnNextStageAnimationFinish() {}
};

} // namespace Tavro
