#pragma once

#include "Client/Game/Combat/ActionType.h"
#include "Client/Game/Effects/VfxActor.h"
#include "Engine/Animation/Curve.h"
#include "Engine/Animation/Shaker.h"
#include "Engine/Animation/Timeline.h"

namespace Tavro {

// The data of the clips in a fight's timelines. Their tracks are named after them: `<VfxTrack> <Clip at="0" length=".8"
// vfxAddressable="FX_Stun" vfxAnchor="Target Head"/> </VfxTrack>`.

/// An effect between the actor and its target.
struct VfxBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	std::string VfxAddressable;
	/// The author's notes; playback doesn't read them.
	std::string VfxFolder, VfxName, SoundKey;
	float SoundDelay = 0;
	VfxAnchorInfo VfxAnchor;
	/// Whether the effect is parented to its anchor, and takes over the anchor's position and rotation.
	bool UseAnchorByRoot = true, UseAnchorPosition = true, UseAnchorRotation = true, UseLocalScaleOne = false;
	/// The id of the running effect.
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
	/// Scales the upward curve with the distance.
	bool ProportionalOrbitCurveY = false;
};

NAMED_ENUM(PlayableUnitType, Actor = 0, Target = 100)

struct UnitAnimationBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	PlayableUnitType UnitType = PlayableUnitType::Actor;
	Tavro::ActionType ActionType = Tavro::ActionType::None;
	PlayableUnitSubActionType SubActionType = PlayableUnitSubActionType::None;
};

/// Animates the unit view that the track is bound to, whatever that plays now.
struct UnitModelViewAnimationBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	Tavro::ActionType ActionType = Tavro::ActionType::None;
	PlayableUnitSubActionType SubActionType = PlayableUnitSubActionType::None;
};

/// The moment at which a skill's results are shown, each with a timeline of its own.
struct ActiveSkillCompBehaviour : TimelineBehaviour {
	void Describe(Description &d) override;

	/// Playback uses the key; the path is only the author's note.
	std::string PlayableKey, PlayablePath;
	bool ApplyToDamageSkillComp = true, ApplyToHealSkillComp = true, ApplyToEtcActiveSkillComp = true;
};

/// Presets for camera shakes.
struct CameraShake : ShakeParameters {
	static const CameraShake Drunk, Earthquake, Electrocute, OffRoad, Explosion, Punch, Shock, SmallExplosion;
};
/// Reads the name of a preset, or type, strength, roughness, fade-in, fade-out and both influences:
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
