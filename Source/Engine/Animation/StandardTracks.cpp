/*
 * Defines two kinds of track and registers them under their element names during static
 * initialisation. One keeps its object active while a clip has weight; the other samples an
 * animation clip on it. Both read the weights and times that the player writes into Inputs before
 * each OnFrame.
 */
#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Animation/Clip.h"
#include "Engine/Animation/TimelineMixer.h"

#include <algorithm>

namespace Tavro {

namespace {

/// Shows its object while one of its clips lasts.
struct ActivationMixer : TimelineMixer {
	void OnStart() override
	{
		if(Bound)
			_wasActive = Bound->IsActiveSelf();
	}
	void OnFrame() override
	{
		// With an ease-in the weight is still 0 at the clip's exact start, so the object appears
		// just after it.
		Switch(std::ranges::any_of(Inputs, [](const Input &input) { return input.Weight > 0; }));
	}
	void OnStop() override { Switch(_wasActive); }

private:
	void Switch(bool active)
	{
		Bound.If([active](Object &object) { object.SetActive(active); });
	}
	bool _wasActive = false;
};

struct AnimationBehaviour : TimelineBehaviour {
	void Describe(Description &d) override{DESCRIBE_FIELDS(AnimationBehaviour, Clip)} std::string Clip;
};

/// Plays clips on its object: <AnimationTrack of="Title"> <Clip at="1" length=".5" clip="ani_open"/> </AnimationTrack>
struct AnimationMixer : TimelineMixer {
	void OnFrame() override
	{
		for(size_t i = 0; i < Inputs.size(); ++i) {
			const Input &input = Inputs[i];
			const bool isOn = Bound && input.Weight > 0;
			// _playing is the index of the input that owns _run, or -1. A new run is built when
			// another input takes over.
			if(isOn && _playing != int(i)) {
				const auto clip = AnimationFiles::Find<Clip>(static_cast<const AnimationBehaviour &>(*input.Behaviour).Clip);
				_run = clip ? std::make_unique<ClipRun>(clip, *Bound) : nullptr;
				_playing = int(i);
			}
			if(_playing != int(i))
				continue;
			// Also reached once after the clip has ended: .6 s into a clip of .5 s is clamped to
			// .5, so the final pose is shown before _playing is reset.
			if(_run)
				_run->Show(float(std::clamp(input.Time, 0., input.Clip->Duration)));
			if(!isOn)
				_playing = -1;
		}
	}

private:
	int _playing = -1;
	std::unique_ptr<ClipRun> _run;
};

const TrackKind activation("ActivationTrack", TrackKind::Of<TimelineBehaviour, ActivationMixer>());
const TrackKind animation("AnimationTrack", TrackKind::Of<AnimationBehaviour, AnimationMixer>());

} // namespace

} // namespace Tavro
