#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// What happens to a new hero after the making: the lesson in the yard, the road, its first bosses. There is a picture of
/// whatever is new, and everything that somebody says is read and answered with a touch.
class Wanderer {
public:
	explicit Wanderer(AutoPlayer &player) : _player(player) {}

	/// From the loading screen to the first step on the road.
	void TakeLesson();
	/// Challenges one boss after the other, each until he falls, until the party is at this stage.
	void GoOnTo(const std::string &stage);
	/// By the lower bar, and hears out whoever greets him there.
	void Visit(const std::string &button, const std::string &picture);
	/// Goes through a door of the settlement, follows its guide, and comes out again.
	void LookIn(const std::string &door);
	/// Turns the settlement until this door is in sight.
	void FindDoor(const std::string &door);
	/// Plays on, and listens, until this has come.
	void PlayUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds = 180);

	/// "adventure_stage.chapter1.2"
	static std::string Stage();

private:
	void LookAround();
	/// Until nobody has said anything for a while.
	void Listen();
	/// What opens by itself after the sign-in.
	void PutAwayNews();

	AutoPlayer &_player;
	/// Each thing has one picture.
	std::set<std::string> _seen;
	/// Seconds until the next tap on a guide; the first one, too, has time to fade in.
	float _patience = .8f;
};

} // namespace Tavro
