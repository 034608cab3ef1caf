#pragma once

#include "Engine/Animation/Timeline.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class TimelinePlayer;

/// Plays one track of one run of a timeline.
class TimelineMixer {
public:
	virtual ~TimelineMixer() = default;
	virtual void OnStart() {}
	/// In every frame, after time has moved on.
	virtual void OnFrame() {}
	/// Called however the timeline ends, before the player raises `Stopped`.
	virtual void OnStop() {}

	/// One clip of the track in this run.
	struct Input {
		const Timeline::Clip *Clip;
		/// A copy of the clip's data: changes never reach the timeline.
		std::shared_ptr<TimelineBehaviour> Behaviour;
		float Weight = 0;
		/// Seconds since the clip's start; negative before it.
		double Time = 0;
	};
	std::vector<Input> Inputs;
	const Timeline::Track *Track = nullptr;
	TimelinePlayer *Player = nullptr;
	/// The track's target: the player's own object unless the timeline or `Bind` names another.
	Ref<Object> Bound;
};

} // namespace Tavro
