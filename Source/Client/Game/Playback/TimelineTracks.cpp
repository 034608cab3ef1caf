/*
 * Turns the clips of a fight's timelines into actions. The `Describe` methods list the fields of
 * each clip type, and a mixer per track compares the player's time with its clips. Most mixers
 * share one state machine, which reports a clip's begin and end; they pass that on to the
 * performer, a unit's view, the camera or the health bars. The time scale is blended anew in each
 * frame instead. The table at the end ties track names to clip types and mixers.
 */
#include "TimelineTracks.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/Game/Playback/TimeScaleManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Engine/Animation/TimelineMixer.h"

#include <algorithm>

namespace Tavro {

// ---- Clip data

void VfxBehaviour::Describe(Description &d)
{
	// `Id` and `Duration` are left out, since they belong to the running effect; the mixer fills
	// in the duration when the clip begins.
	DESCRIBE_FIELDS(VfxBehaviour, VfxAddressable, VfxFolder, VfxName, SoundKey, SoundDelay, VfxAnchor, UseAnchorByRoot,
	                UseAnchorPosition, UseAnchorRotation, UseLocalScaleOne)
}
void ChainVfxBehaviour::Describe(Description &d)
{
	// The base fields have to be described here too, or a chain clip would lose its effect and
	// anchor.
	VfxBehaviour::Describe(d);
	DESCRIBE_FIELDS(ChainVfxBehaviour, SecondaryVfxAnchor, SequentialChain, SequentialDelay)
}
void ProjectileVfxBehaviour::Describe(Description &d)
{
	VfxBehaviour::Describe(d);
	DESCRIBE_FIELDS(ProjectileVfxBehaviour, SecondaryVfxAnchor, MovementType, LookAtOnFrame, StartTimeDelay, OrbitCurveX,
	                OrbitCurveY, OrbitCurveXScale, OrbitCurveYScale, ProportionalOrbitCurveY)
}
void UnitAnimationBehaviour::Describe(Description &d)
{
	DESCRIBE_FIELDS(UnitAnimationBehaviour, UnitType, ActionType, SubActionType)
}
void UnitModelViewAnimationBehaviour::Describe(Description &d)
{
	DESCRIBE_FIELDS(UnitModelViewAnimationBehaviour, ActionType, SubActionType)
}
void ActiveSkillCompBehaviour::Describe(Description &d)
{
	DESCRIBE_FIELDS(ActiveSkillCompBehaviour, PlayableKey, PlayablePath, ApplyToDamageSkillComp, ApplyToHealSkillComp,
	                ApplyToEtcActiveSkillComp)
}
void CameraShakeBehaviour::Describe(Description &d)
{
	DESCRIBE_FIELDS(CameraShakeBehaviour, ShakerIndex, Priority, TerminatePreviousShake, FadeOutOnLeave, ShakeParams)
}
void TimeScaleBehaviour::Describe(Description &d)
{
	DESCRIBE_FIELDS(TimeScaleBehaviour, TimeScale)
}

constexpr ShakeType Lasting = ShakeType::Sustained, Once = ShakeType::OneShot;
// The outer braces are for `CameraShake`, the inner ones for its base, so the values follow the
// order of the fields in `ShakeParameters`.
const CameraShake CameraShake::Drunk{{Lasting, .1f, .5f, 2, 2, {}, {20, 90, 60}}},
    CameraShake::Earthquake{{Lasting, .1f, 10, 3, 3, {.5f, 1, .5f}, {15, 5, 15}}},
    CameraShake::Electrocute{{Lasting, .05f, 20, 0, 0, {}, {0, 40, 40}}},
    CameraShake::OffRoad{{Lasting, .25f, 3, 1, 1, {.1f, 1, .1f}, {20, 1, 1}}},
    CameraShake::Explosion{{Once, .3f, 20, .05f, .5f, {1, 1, 3}, {20, 20, 20}}},
    CameraShake::Punch{{Once, .5f, 2.5f, .05f, 1, {4, 0, 0}, {20, 90, 20}}},
    CameraShake::Shock{{Once, .05f, 50, 0, .5f, {}, {10, 60, 10}}},
    CameraShake::SmallExplosion{{Once, .5f, 15, .05f, .3f, {.5f, .5f, 1}, {5, 5, 5}}};

void ReadValue(CameraShake &value, const std::string &text)
{
	static const std::map<std::string, const CameraShake *> shakes = {{"Drunk", &CameraShake::Drunk},
	                                                                  {"Earthquake", &CameraShake::Earthquake},
	                                                                  {"Electrocute", &CameraShake::Electrocute},
	                                                                  {"OffRoad", &CameraShake::OffRoad},
	                                                                  {"Explosion", &CameraShake::Explosion},
	                                                                  {"Punch", &CameraShake::Punch},
	                                                                  {"Shock", &CameraShake::Shock},
	                                                                  {"SmallExplosion", &CameraShake::SmallExplosion}};
	// Names come first; only a text that is no preset is taken apart into numbers.
	if(const auto found = shakes.find(text); found != shakes.end()) {
		value = *found->second;
		return;
	}
	const std::vector<std::string> words = SplitWords(text);
	Vec3 &moves = value.PositionInfluence, &turns = value.RotationInfluence;
	// The order of this list is the text format: after the type come four single numbers, then x,
	// y, z of the movement and of the rotation. That makes 1 + 4 + 3 + 3 = 11 words, and any other
	// count is refused.
	float *const numbers[] = {&value.Strength, &value.Roughness, &value.FadeIn, &value.FadeOut, &moves.x,
	                          &moves.y,        &moves.z,         &turns.x,      &turns.y,       &turns.z};
	if(words.size() != 1 + std::size(numbers))
		Unreadable(text, "the name of a shake, such as Explosion, or a type and ten numbers");
	ReadValue(value.Type, words[0]);
	for(size_t i = 0; i < std::size(numbers); ++i)
		ReadValue(*numbers[i], words[i + 1]);
}

// ---- Mixers

namespace {

/// Reports when each clip begins and ends. A clip that a single frame passes over is skipped; when the timeline is stopped early,
/// the clips that had not begun do both at once.
template <class Behaviour> class BaseMixerBehaviour : public TimelineMixer {
public:
	void OnStart() override { _states.assign(Inputs.size(), Coming); }
	void OnFrame() override
	{
		for(size_t i = 0; i < _states.size() && i < Inputs.size(); ++i) {
			// A clip makes at most one step per frame. For one from 1.0 to 1.2, frames at .9, 1.1
			// and 1.3 give nothing, begin and end; frames at .9 and 1.3 lead straight to `Over`,
			// without a callback. A time before the start, as after a jump back, makes the clip
			// ready to begin again.
			const bool hasBegun = Player->Time >= Inputs[i].Clip->Start, isOver = Player->Time >= Inputs[i].Clip->End();
			if(!hasBegun)
				_states[i] = Coming;
			else if(_states[i] == Coming && isOver)
				_states[i] = Over;
			else if(_states[i] == Coming)
				Begin(i);
			else if(_states[i] == Running && isOver)
				End(i);
		}
	}
	void OnStop() override
	{
		for(size_t i = 0; i < _states.size(); ++i) {
			// Two separate tests, because `Begin` leaves the clip running and the second one must
			// then end it. So a skill's results are still shown when its timeline is cut short.
			// Afterwards all clips are over, and another stop does nothing.
			if(_states[i] == Coming)
				Begin(i);
			if(_states[i] == Running)
				End(i);
		}
	}

protected:
	using Clip = std::shared_ptr<Behaviour>;
	virtual void OnEnter(const Input &, const Clip &) {}
	virtual void OnLeave(const Clip &) {}
	/// Null for a timeline without a performer.
	std::shared_ptr<TavroPlayablePerformer> Performer() const
	{
		// Looked up for each event instead of being kept, since a pooled timeline object is linked
		// to another performer when it is used again.
		const Ref<PlayableDirectorCallback> callback = Player->Owner().Get<PlayableDirectorCallback>();
		return callback ? callback->Performer : nullptr;
	}

private:
	enum State { Coming, Running, Over };
	void Begin(size_t i)
	{
		// Set before the callback: if that stops the timeline, `OnStop` finds the clip running and
		// doesn't begin it a second time. `End` keeps the same order, so that a clip isn't ended
		// twice.
		_states[i] = Running;
		const Input input = Inputs[i];
		// The cast is unchecked and relies on the table of track kinds to pair this mixer with
		// clips of type `Behaviour` or derived from it.
		OnEnter(input, std::static_pointer_cast<Behaviour>(input.Behaviour));
	}
	void End(size_t i)
	{
		_states[i] = Over;
		const Clip clip = std::static_pointer_cast<Behaviour>(Inputs[i].Behaviour);
		OnLeave(clip);
	}

	std::vector<State> _states;
};

class VfxMixerBehaviour : public BaseMixerBehaviour<VfxBehaviour> {
	void OnEnter(const Input &input, const Clip &clip) override
	{
		// The performer is handed only the clip's data, not its place in the timeline, so the
		// length must be stored there before the call.
		clip->Duration = float(input.Clip->Duration);
		if(const auto performer = Performer())
			performer->PerformStartVfxBehaviour(clip);
	}
	void OnLeave(const Clip &clip) override
	{
		if(const auto performer = Performer())
			performer->PerformEndVfxBehaviour(*clip);
	}
};

class UnitAnimationMixerBehaviour : public BaseMixerBehaviour<UnitAnimationBehaviour> {
	void OnEnter(const Input &, const Clip &clip) override
	{
		if(const auto performer = Performer(); performer && clip->ActionType != ActionType::None)
			performer->PerformUnitAnimationBehaviour(*clip);
	}
};

class UnitModelViewAnimationMixerBehaviour : public BaseMixerBehaviour<UnitModelViewAnimationBehaviour> {
	void OnEnter(const Input &, const Clip &clip) override
	{
		// Goes to the view on the bound object and not through the performer, so this track also
		// works in a timeline that has none.
		const Ref<UnitModelView> view = Bound ? Bound->Get<UnitModelView>() : nullptr;
		if(view && clip->ActionType != ActionType::None)
			view->PlayActionAnimationForce(clip->ActionType, clip->SubActionType);
	}
};

class ActiveSkillCompMixerBehaviour : public BaseMixerBehaviour<ActiveSkillCompBehaviour> {
	void OnEnter(const Input &, const Clip &clip) override
	{
		if(const auto performer = Performer())
			performer->PerformActiveSkillCompBehaviour(*clip);
	}
};

class CameraShakeMixerBehaviour : public BaseMixerBehaviour<CameraShakeBehaviour> {
	void OnEnter(const Input &, const Clip &clip) override { _shake = CombatLogPlayer::Instance().StartShakingCamera(*clip); }
	void OnLeave(const Clip &clip) override
	{
		// Clears the member first, so that a shake is stopped only once. One that has run out by
		// itself needs no stop.
		if(const auto shake = std::exchange(_shake, nullptr); shake && !shake->IsFinished())
			CombatLogPlayer::Instance().StopShakingCamera(shake, *clip);
	}
	std::shared_ptr<ShakeInstance> _shake;
};

class HpDeactivateMixerBehaviour : public BaseMixerBehaviour<HpDeactivateBehaviour> {
	void OnEnter(const Input &, const Clip &) override { ShowBars(false); }
	void OnLeave(const Clip &) override { ShowBars(true); }
	static void ShowBars(bool show)
	{
		if(const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance)
			root->CombatViewManager().If([=](CombatViewManager &manager) { manager.ShowHpCanvas(show); });
	}
};

/// Sets the time scale while its clips last, and restores it afterwards, also when stopped early.
class TimeScaleMixerBehaviour : public TimelineMixer {
	void OnFrame() override
	{
		// Overlapping clips are blended by weight: scales of 1 and .2 with weights of .25 and .75
		// give .25 + .15 = .4.
		float weight = 0, scale = 0;
		for(const Input &input : Inputs) {
			weight += input.Weight;
			scale += static_cast<const TimeScaleBehaviour &>(*input.Behaviour).TimeScale * input.Weight;
		}
		// A gap between clips restores the scale as well, and the next clip reserves it afresh. In
		// the frames after that, `OnStop` finds nothing set and does nothing.
		if(weight <= 0 || AllStatesLeave())
			return OnStop();
		// Reserved only in the first frame. Later the present scale is the one set below, and
		// reserving that would lose the scale to return to.
		if(!std::exchange(_isSet, true))
			TimeScaleManager::Instance().ReserveTimeScale();
		TimeScaleManager::Instance().SetCurrentTimeScale(scale);
	}
	void OnStop() override
	{
		// Without the flag, a mixer that never set a scale would use up a reservation made
		// elsewhere.
		if(std::exchange(_isSet, false))
			TimeScaleManager::Instance().RestoreTimeScale();
	}
	/// The last clip is over; earlier ones are not looked at.
	bool AllStatesLeave() const { return !Inputs.empty() && Player->Time >= Inputs.back().Clip->End(); }
	bool _isSet = false;
};

// The mixers cast their clips unchecked, so each row must pair a mixer with its own clip type or a
// derived one. The three effect tracks share a mixer because their clips all derive from
// `VfxBehaviour`.
const TrackKind kinds[] = {
    {"VfxTrack", TrackKind::Of<VfxBehaviour, VfxMixerBehaviour>()},
    {"ChainVfxTrack", TrackKind::Of<ChainVfxBehaviour, VfxMixerBehaviour>()},
    {"ProjectileVfxTrack", TrackKind::Of<ProjectileVfxBehaviour, VfxMixerBehaviour>()},
    {"UnitAnimationTrack", TrackKind::Of<UnitAnimationBehaviour, UnitAnimationMixerBehaviour>()},
    {"UnitModelViewAnimationTrack", TrackKind::Of<UnitModelViewAnimationBehaviour, UnitModelViewAnimationMixerBehaviour>()},
    {"ActiveSkillCompTrack", TrackKind::Of<ActiveSkillCompBehaviour, ActiveSkillCompMixerBehaviour>()},
    {"CameraShakeTrack", TrackKind::Of<CameraShakeBehaviour, CameraShakeMixerBehaviour>()},
    {"HpDeactivateTrack", TrackKind::Of<HpDeactivateBehaviour, HpDeactivateMixerBehaviour>()},
    {"TimeScaleTrack", TrackKind::Of<TimeScaleBehaviour, TimeScaleMixerBehaviour>()},
};

} // namespace

} // namespace Tavro
