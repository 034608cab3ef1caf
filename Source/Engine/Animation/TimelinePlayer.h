#pragma once

#include "Engine/Animation/TimelineMixer.h"

namespace Tavro {

/// What a timeline does at its end: holds its last frame, loops, or stops.
NAMED_ENUM(WrapMode, Hold = 0, Loop = 1, None = 2)

/// Plays a timeline in game time. Whenever it ends, by its end, by `Stop`, or because its object is deactivated or destroyed,
/// `Stopped` is raised once.
class TimelinePlayer : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { Stop(); }
	void OnFrame(float seconds) override;

	/// The timeline's name; if empty, the object's name is used.
	std::string Asset;
	Tavro::WrapMode WrapMode = Tavro::WrapMode::None;
	/// Plays on each activation of the object.
	bool PlayOnStart = false;
	float Speed = 1;

	/// Starts from the beginning if stopped or at the end. The first frame is applied in the next update.
	void Play();
	void Stop();
	bool IsPlaying() const { return _isPlaying; }
	/// The playhead in seconds. Mixers are notified of the clips that a jump skips.
	double Time = 0;
	double Duration() const;
	/// The timeline, playing or not; null when there is none of that name.
	std::shared_ptr<const Tavro::Timeline> Timeline() const;
	/// Overrides the object that a track is bound to.
	void Bind(int track, Ref<Object> object);

	BoundEvent<> Stopped;
	/// Raised with the name of each signal that the playhead passes.
	BoundEvent<std::string> Signalled;

private:
	Ref<Object> Find(int track, const std::string &name) const;
	void Signal(const Tavro::Timeline &timeline, double from, double to);

	mutable std::shared_ptr<const Tavro::Timeline> _timeline;
	std::vector<std::shared_ptr<TimelineMixer>> _mixers;
	std::map<int, Ref<Object>> _bindings;
	bool _isPlaying = false, _isFresh = false;
	/// Counts how often it was stopped.
	unsigned _run = 0;
};

} // namespace Tavro
