#include "CombatCamera.h"

#include "Engine/Time/Tween.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroString.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(CombatCamera, Component, StageAnimationList, CharacterActionCameraTarget, SkillEffectCameraTarget,
         ActionCameraFocalPoint, PlayStageStartAnimation)
DESCRIBE(CombatCameraEventListener, Component, OnEnterDungeonAnimationStart, OnEnterDungeonAnimationFinish,
         OnNextStageAnimationStart, OnNextStageAnimationFinish)

void CombatCamera::OnStart()
{
	for(Ref<Object> *target : {&CharacterActionCameraTarget, &SkillEffectCameraTarget})
		if(!*target)
			*target = Owner();
}

void CombatCamera::SetActionCameraFocalPoint(const std::vector<float> &monsterZDepthList)
{
	if(monsterZDepthList.empty())
		return;
	const Vec3 before = ActionCameraFocalPoint;
	ActionCameraFocalPoint.z = *std::ranges::min_element(monsterZDepthList);
	WritePlatformLog(LogChannel::Warning, TavroString::Format("SetActionCameraFocalPoint::focalPoint: ({0}, {1}, {2}) / {3}",
	                                                          before.x, before.y, before.z, ActionCameraFocalPoint.z));
}

Routine CombatCamera::SetCharacterActionCamera(int currentUnitIndex)
{
	if(!CharacterActionCameraTarget)
		co_return;
	while(Tween::IsRunning(*CharacterActionCameraTarget) ||
	      (SkillEffectCameraTarget && Tween::IsRunning(*SkillEffectCameraTarget)))
		co_await NextFrame();
	const float angle = std::clamp(4.8f - 3 * float(currentUnitIndex), -4.2f, 3.8f);
	_prevTargetAngleValue = 0;
	Tween::Value(*CharacterActionCameraTarget, 0, angle - _prevTargetAngle, .5f, [this](float value) {
		RotateCharacterActionCamera(value);
	}).SetEase(Ease::InOutCubic);
	co_await NextFrame();
	_prevTargetAngle = angle;
}

void CombatCamera::RotateCharacterActionCamera(float targetAngleValue)
{
	CharacterActionCameraTarget.If([=, this](Object &target) {
		target.TurnAbout(ActionCameraFocalPoint, {0, 1, 0},
		                 targetAngleValue - std::exchange(_prevTargetAngleValue, targetAngleValue));
	});
}

Routine CombatCamera::InitCharacterActionCamera(float duration)
{
	if(!CharacterActionCameraTarget)
		co_return;
	while(Tween::IsRunning(*CharacterActionCameraTarget))
		co_await NextFrame();
	_prevTargetAngle = _prevTargetAngleValue = 0;
	Tween::MoveLocal(*CharacterActionCameraTarget, {}, duration);
	Tween::Turn(*CharacterActionCameraTarget, {}, duration);
	co_await NextFrame();
}

Routine CombatCamera::CrtPlayStageStartAnimation()
{
	constexpr const char *clip = "_stage_start_in_animation";
	for(const auto &animation : StageAnimationList)
		animation.If([=](ClipPlayer &clips) {
			SetAnimationSpeed(clips, .8f);
			if(!clips.IsPlaying(clip))
				clips.Play(clip);
		});
	co_await WaitForAnimationFinished();
}

Routine CombatCamera::Fade(const char *clip, float speed, bool playsOnce, const char *warning)
{
	for(const auto &animation : StageAnimationList)
		animation.If([=](ClipPlayer &clips) {
			SetAnimationSpeed(clips, speed);
			// A loop ends for a clip that waits behind it, also for one that doesn't exist.
			if(clips.Play(clip) && playsOnce)
				clips.Queue("none");
		});
	co_await WaitForAnimationFinished();
	WritePlatformLog(LogChannel::Warning, warning);
}

Routine CombatCamera::WaitForAnimationFinished()
{
	for(bool isPlaying = true; isPlaying;) {
		isPlaying = std::ranges::any_of(StageAnimationList, [](const auto &clips) { return clips && clips->IsPlaying(); });
		co_await NextFrame();
	}
}

} // namespace Tavro
