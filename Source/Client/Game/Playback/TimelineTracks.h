#pragma once

#include "Client/Game/Combat/ActionType.h"
#include "Client/Game/Effects/VfxActor.h"
#include "Engine/Animation/Curve.h"
#include "Engine/Animation/Shaker.h"
#include "Engine/Animation/Timeline.h"

namespace Tavro {

// What the clips of a fight's timelines say. Their tracks are named after them: `<VfxTrack> <Clip at="0" length=".8"
// vfxAddressable="FX_Stun" vfxAnchor="Target Head"/> </VfxTrack>`.

/// An effect between the actor and its target.
struct VfxBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	std::string VfxAddressable;
	/// Notes of whoever wrote the clip; playback reads none of them.
	std::string VfxFolder, VfxName, SoundKey;
	float SoundDelay = 0;
	VfxAnchorInfo VfxAnchor;
	/// It hangs on its place, and begins there, turned like it.
	bool UseAnchorByRoot = true, UseAnchorPosition = true, UseAnchorRotation = true, UseLocalScaleOne = false;
	/// Of the effect on its way.
	std::string Id;
	/// In seconds; a negative duration lasts until the effect is hidden.
	float Duration = 0;
};

/// A beam effect. Each further one starts where the last one ended, a little later.
struct ChainVfxBehaviour : VfxBehaviour {
	void Describe(Description &d) override;

	VfxAnchorInfo SecondaryVfxAnchor;
	bool SequentialChain = true;
	float SequentialDelay = 0;
};

NAMED_ENUM(ProjectileLookAtType, None = 0, Target = 1, Direction = 2)

/// A projectile. The curves bend its path sideways and upwards, over its normalized time.
struct ProjectileVfxBehaviour : VfxBehaviour {
	void Describe(Description &d) override;

	VfxAnchorInfo SecondaryVfxAnchor;
	Ease MovementType = Ease::Linear;
	ProjectileLookAtType LookAtOnFrame = ProjectileLookAtType::None;
	float StartTimeDelay = 0;
	Curve OrbitCurveX{{{0, 0}, {1, 0}}}, OrbitCurveY{{{0, 0}, {1, 0}}};
	float OrbitCurveXScale = 1, OrbitCurveYScale = 1;
	/// A longer way is bent higher.
	bool ProportionalOrbitCurveY = false;
};

NAMED_ENUM(PlayableUnitType, Actor = 0, Target = 100)

struct UnitAnimationBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	PlayableUnitType UnitType = PlayableUnitType::Actor;
	Tavro::ActionType ActionType = Tavro::ActionType::None;
	PlayableUnitSubActionType SubActionType = PlayableUnitSubActionType::None;
};

/// The same for the unit view that the track is bound to, whatever it does.
struct UnitModelViewAnimationBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	Tavro::ActionType ActionType = Tavro::ActionType::None;
	PlayableUnitSubActionType SubActionType = PlayableUnitSubActionType::None;
};

/// The moment in which a skill's results are seen, each with a timeline of its own.
struct ActiveSkillCompBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	/// The path is a note; playback goes by the key.
	std::string PlayableKey, PlayablePath;
	bool ApplyToDamageSkillComp = true, ApplyToHealSkillComp = true, ApplyToEtcActiveSkillComp = true;
};

/// Shakes of the camera that many clips share, by name.
struct CameraShake : ShakeParameters {
	static const CameraShake Drunk, Earthquake, Electrocute, OffRoad, Explosion, Punch, Shock, SmallExplosion;
};
/// The name of one of those, or type, strength, roughness, fade-in, fade-out and both influences:
/// "OneShot .5 15 .05 .3, .5 .5 1, 5 5 5".
void ReadValue(CameraShake &value, const std::string &text);

struct CameraShakeBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	int ShakerIndex = 0, Priority = 0;
	bool TerminatePreviousShake = true, FadeOutOnLeave = false;
	/// Without them nothing shakes.
	CameraShake ShakeParams;
};

/// Hides the bars over the units.
struct HpDeactivateBehaviour : TimelineBehaviour {};

struct TimeScaleBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	float TimeScale = 1;
};

} // namespace Tavro
