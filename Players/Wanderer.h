#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// Plays a new hero after character creation: the tutorial, the adventure and its first bosses. Takes a screenshot of everything
/// new, and taps through all dialogue.
class Wanderer {
public:
	explicit Wanderer(AutoPlayer &player) : _player(player) {}

	/// Plays the tutorial, from the loading screen to the start of the adventure.
	void TakeLesson();
	/// Challenges each boss until it is beaten, until the party is at this stage.
	void GoOnTo(const std::string &stage);
	/// Switches scene by the navigation bar, and taps through the greeting there.
	void Visit(const std::string &button, const std::string &picture);
	/// Enters a building of the territory, follows its guide, and leaves again.
	void LookIn(const std::string &door);
	/// Scrolls the territory until this building is visible.
	void FindDoor(const std::string &door);
	/// Plays on, tapping through dialogue, until the condition holds.
	void PlayUntil(const std::string &what, const std::function<bool()> &hasCome, float seconds = 180);

	/// The key of the current stage: "adventure_stage.chapter1.2".
	static std::string Stage();

private:
	void LookAround();
	/// Taps through dialogue until none has appeared for a while.
	void Listen();
	/// Closes the popups that open by themselves after the sign-in.
	void PutAwayNews();

	AutoPlayer &_player;
	/// The names of the screenshots taken, so that each is taken once.
	std::set<std::string> _seen;
	/// Seconds until the next tap on a guide; the first one, too, has time to fade in.
	float _patience = .8f;
};

} // namespace Tavro
