#pragma once

#include "Engine/Animation/TimelineMixer.h"

namespace Tavro {

/// What a timeline does at its end: stays on its last frame, begins anew, or stops by itself.
NAMED_ENUM(WrapMode, Hold = 0, Loop = 1, None = 2)

/// Plays a timeline in game time. Whenever it ends, by its end, by `Stop`, or because its object is deactivated or
/// destroyed, `Stopped` is told, once.
class TimelinePlayer : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { Stop(); }
	void OnFrame(float seconds) override;

	/// By name; without one, the name of the object.
	std::string Asset;
	Tavro::WrapMode WrapMode = Tavro::WrapMode::None;
	/// Whenever the object is activated.
	bool PlayOnStart = false;
	float Speed = 1;

	/// From the beginning, when it does not play or is at its end. Its first moment is shown in the next frame.
	void Play();
	void Stop();
	bool IsPlaying() const { return _isPlaying; }
	/// In seconds. Clips that a jump passes over are told by their mixers.
	double Time = 0;
	double Duration() const;
	/// What it plays, also while it does not; none when there is no such timeline.
	std::shared_ptr<const Tavro::Timeline> Timeline() const;
	/// What a track is bound to in place of what the timeline says.
	void Bind(int track, Ref<Object> object);

	BoundEvent<> Stopped;
	/// With the name of each signal that it passes.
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
