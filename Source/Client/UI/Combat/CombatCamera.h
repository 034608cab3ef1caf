#pragma once

#include "Engine/Animation/ClipPlayer.h"

namespace Tavro {

/// The way from one stage to the next, as clips on a list of objects, and a camera that swings to whoever acts.
class CombatCamera : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	Ref<Object> GetSkillEffectCameraTarget() const { return SkillEffectCameraTarget; }
	/// Moves the focal point to the depth of the nearest monster.
	void SetActionCameraFocalPoint(const std::vector<float> &monsterZDepthList);
	Routine SetCharacterActionCamera(int currentUnitIndex);
	void RotateCharacterActionCamera(float targetAngleValue);
	Routine InitCharacterActionCamera(float duration);

	void PlayStageStartAnimation() { StartRoutine(CrtPlayStageStartAnimation()); }
	// These routines end when their clips have ended.
	Routine CrtPlayStageStartAnimation();
	Routine PlayStageFadeOut() { return Fade("_stage_out_animation", 1.6f, false, "stageFadeOut over!!"); }
	Routine PlayStageFadeIn() { return Fade("_stage_in_animation", 1.6f, false, "stageFadeIn over!!"); }
	Routine PlayAbyssStageFadeOut() { return Fade("_abyss_stage_in_ani", 1, true, "stageFadeIn over!!"); }
	Routine PlayAbyssStageFadeIn() { return Fade("_abyss_stage_out_ani", 1, true, "stageFadeOut over!!"); }
	/// Sets the speed of all clips of this player.
	static void SetAnimationSpeed(ClipPlayer &animation, float speed) { animation.Speed = speed; }
	Routine WaitForAnimationFinished();

	std::vector<Ref<ClipPlayer>> StageAnimationList;
	/// Default to the object of this component.
	Ref<Object> CharacterActionCameraTarget, SkillEffectCameraTarget;
	Vec3 ActionCameraFocalPoint;

private:
	/// `playsOnce`: even a looping clip ends. The warning is logged at the end.
	Routine Fade(const char *clip, float speed, bool playsOnce, const char *warning);

	/// In degrees: where it stands, and how much of the present swing is done.
	float _prevTargetAngle = 0, _prevTargetAngleValue = 0;
};

/// Receives the camera clips' animation events.
class CombatCameraEventListener : public Component {
public:
	void Describe(Description &d) override;
	void OnEnterDungeonAnimationStart() {}
	void OnEnterDungeonAnimationFinish() {}
	void OnNextStageAnimationStart() {}
	void OnNextStageAnimationFinish() {}
};

} // namespace Tavro
