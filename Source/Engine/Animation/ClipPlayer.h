#pragma once

#include "Engine/Animation/Clip.h"

#include <deque>
#include <map>

namespace Tavro {

/// Plays clips by name on its object. What they changed stays as it is at their end.
class ClipPlayer : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;
	void OnFrame(float seconds) override;

	/// What is played when no name is given, and, with `PlayOnStart`, whenever the object is activated.
	std::string Clip;
	bool PlayOnStart = false;
	float Speed = 1;

	/// From the beginning, in place of whatever is playing; its first moment is shown at once. False when there is no
	/// such clip, or the object is inactive.
	bool Play(const std::string &name = "");
	/// Behind what is playing now, and behind all others that wait.
	void Queue(const std::string &name);
	/// Everything stays as it is.
	void Stop();
	/// Back to the first moment of what is playing.
	void Rewind();
	/// Anything, or this one clip.
	bool IsPlaying(const std::string &name = "") const;
	/// Of one clip, whenever it is played here.
	void SetSpeed(const std::string &name, float speed);
	/// Of what is playing, or of this clip; 0 when there is none.
	float Length(const std::string &name = "") const;

	/// For templates and events: `click="PlayClip(ani_open)"`.
	void PlayClip(std::string name) { Play(name); }

private:
	void Start(const std::string &name, const std::shared_ptr<const Tavro::Clip> &clip);

	std::shared_ptr<ClipRun> _run;
	std::string _name;
	std::deque<std::string> _queue;
	std::map<std::string, float> _speeds;
};

} // namespace Tavro
