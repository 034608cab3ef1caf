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
	/// However the timeline ends, before the player says that it stopped.
	virtual void OnStop() {}

	/// One clip of the track in this run.
	struct Input {
		const Timeline::Clip *Clip;
		/// Its own copy of what the clip says: changes never reach the timeline.
		std::shared_ptr<TimelineBehaviour> Behaviour;
		float Weight = 0;
		/// Since its start, in seconds; below 0 before it.
		double Time = 0;
	};
	std::vector<Input> Inputs;
	const Timeline::Track *Track = nullptr;
	TimelinePlayer *Player = nullptr;
	/// What the track is for: the player's own object unless the timeline or the player says otherwise.
	Ref<Object> Bound;
};

} // namespace Tavro
