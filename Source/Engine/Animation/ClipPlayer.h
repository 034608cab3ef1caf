#pragma once

#include "Engine/Animation/Clip.h"

#include <deque>
#include <map>

namespace Tavro {

/// Plays clips by name on its object. Animated values keep their last state when a clip ends.
class ClipPlayer : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	void OnFrame(float seconds) override;

	/// The default clip: played when no name is given and, with `PlayOnStart`, on each activation.
	std::string Clip;
	bool PlayOnStart = false;
	float Speed = 1;

	/// Plays a clip from its start, replacing the current one, and applies its first frame at once. False when there is no such
	/// clip, or the object is inactive.
	bool Play(const std::string &name = "");
	/// Plays the clip after the current one and those already queued.
	void Queue(const std::string &name);
	/// Stops, leaving the animated values as they are.
	void Stop();
	/// Sets the current clip back to its start.
	void Rewind();
	/// Whether this clip is playing; without a name, whether any is.
	bool IsPlaying(const std::string &name = "") const;
	/// Sets the speed at which this player plays the named clip.
	void SetSpeed(const std::string &name, float speed);
	/// The length of the named clip, or else of the current one; 0 when there is none.
	float Length(const std::string &name = "") const;

private:
	void Start(const std::string &name, const std::shared_ptr<const Tavro::Clip> &clip);

	std::shared_ptr<ClipRun> _run;
	std::string _name;
	std::deque<std::string> _queue;
	std::map<std::string, float> _speeds;
};

} // namespace Tavro
