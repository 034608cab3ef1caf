/*
 * Runs a timeline on its object. Play builds one mixer per track, OnFrame moves the playhead,
 * fires the signals it passed and then updates the mixers, and Stop ends them and raises Stopped.
 * Listeners and mixers may call Play or Stop in the middle of this, so the loops walk copies of
 * _mixers and compare _run, which Stop increments. Mixers point into the timeline, which _timeline
 * keeps alive.
 */
#include "Engine/Animation/TimelinePlayer.h"

#include "Engine/Animation/AnimationFiles.h"
#include "Engine/Objects/World.h"

#include <cmath>

namespace Tavro {

DESCRIBE(TimelinePlayer, Component, Asset, WrapMode, PlayOnStart, Speed, Stopped, Signalled, Play, Stop)

void TimelinePlayer::OnEnable()
{
	if(PlayOnStart)
		Play();
}

std::shared_ptr<const Tavro::Timeline> TimelinePlayer::Timeline() const
{
	// A timeline once found is kept, so changing Asset later has no effect; a failed search is
	// repeated on the next call.
	if(!_timeline)
		_timeline = AnimationFiles::Find<Tavro::Timeline>(Asset.empty() ? Owner().Name : Asset);
	return _timeline;
}

double TimelinePlayer::Duration() const
{
	const auto timeline = Timeline();
	return timeline ? timeline->Length : 0;
}

void TimelinePlayer::Play()
{
	// Ignored in the middle of a run, but a timeline held at its end may start again.
	if(!IsActiveAndEnabled() || (_isPlaying && Time < Duration()))
		return;
	Time = 0;
	_isFresh = true;
	// When restarted from a held end, the mixers stay and get no second OnStart; just the playhead
	// goes back.
	if(std::exchange(_isPlaying, true))
		return;
	const auto timeline = Timeline();
	for(size_t i = 0; timeline && i < timeline->Tracks.size(); ++i) {
		const Timeline::Track &track = timeline->Tracks[i];
		const auto &mixer = _mixers.emplace_back(track.Kind->Make.Mix());
		mixer->Track = &track;
		mixer->Player = this;
		mixer->Bound = Find(int(i), track.Of);
		for(const Timeline::Clip &clip : track.Clips)
			mixer->Inputs.push_back({&clip, track.Kind->Make.Copy(*clip.Template)});
	}
	for(const auto &mixer : std::vector(_mixers))
		World::Guard(*this, "start of a track", [&] { mixer->OnStart(); });
}

void TimelinePlayer::Bind(int track, Ref<Object> object)
{
	_bindings[track] = object;
	if(track >= 0 && size_t(track) < _mixers.size())
		_mixers[size_t(track)]->Bound = object;
}

/// The object that a track is bound to.
Ref<Object> TimelinePlayer::Find(int track, const std::string &name) const
{
	// An explicit binding wins over the name, and it outlasts Stop, so it also applies to later
	// runs.
	if(const auto bound = _bindings.find(track); bound != _bindings.end())
		return bound->second;
	if(name.empty())
		return Owner();
	if(const Ref<Object> child = Owner().Child(name))
		return child;
	for(const Ref<Object> &below : Owner().AllBelow<Object>(true))
		if(below->Name == name)
			return below;
	return {};
}

void TimelinePlayer::Stop()
{
	// Cleared first, so that a Stop called from OnStop or from a listener does nothing and Stopped
	// is raised once per run.
	if(!std::exchange(_isPlaying, false))
		return;
	++_run;
	for(const auto &mixer : std::exchange(_mixers, {}))
		World::Guard(*this, "end of a track", [&] { mixer->OnStop(); });
	Time = 0;
	// Last, when the mixers are gone, so a listener can call Play and begin a new run.
	Stopped.Fire(*this);
}

void TimelinePlayer::OnFrame(float seconds)
{
	if(!_isPlaying)
		return;
	// A listener may stop or restart the timeline.
	const unsigned run = _run;
	const auto timeline = Timeline();
	// The first frame shows time 0 without advancing. Starting from -1 lets a signal at 0 fire, as
	// the lower bound is exclusive.
	const double length = Duration(), from = _isFresh ? -1 : Time;
	if(!std::exchange(_isFresh, false))
		Time += seconds * Speed;
	const bool isAtEnd = Time >= length;
	if(timeline)
		Signal(*timeline, from, std::min(Time, length));
	if(isAtEnd && run == _run) {
		const bool isLoop = WrapMode == Tavro::WrapMode::Loop && length > 0;
		// With a length of 2 and the playhead at 2.3, the signals up to 2 have fired above; Time
		// becomes .3 and the signals from 0 to .3 follow.
		Time = isLoop ? std::fmod(Time, length) : length;
		if(isLoop)
			Signal(*timeline, -1, Time);
	}
	for(const auto &mixer : std::vector(_mixers)) {
		if(run != _run)
			return;
		for(TimelineMixer::Input &input : mixer->Inputs) {
			input.Weight = input.Clip->WeightAt(Time);
			input.Time = Time - input.Clip->Start;
		}
		World::Guard(*this, "track", [&] { mixer->OnFrame(); });
	}
	if(isAtEnd && WrapMode == Tavro::WrapMode::None && run == _run)
		Stop();
}

void TimelinePlayer::Signal(const Tavro::Timeline &timeline, double from, double to)
{
	const unsigned run = _run;
	// The range excludes from and includes to, so a signal exactly on a frame's time fires in that
	// frame and not again in the next. After a Stop the remaining ones are dropped.
	for(const Timeline::Signal &signal : timeline.Signals)
		if(signal.At > from && signal.At <= to && run == _run) {
			Signalled.Fire(*this, signal.Name);
			if(!signal.Do.IsEmpty())
				World::Guard(*this, "signal", [&] { signal.Do.Call(*this); });
		}
}

} // namespace Tavro
