#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// Marks all guides as completed for this hero.
void ShowAround(StandIn::Hero &hero);

/// An advanced player: a level 60 warrior in the third chapter, with money, a full inventory and all content unlocked.
class Veteran : public AutoPlayer {
public:
	using AutoPlayer::AutoPlayer;
	using Preparation = std::function<void(StandIn::Hero &)>;

	/// Plays from the launcher into the adventure. `prepare` edits the hero on the server before the sign-in.
	void Arrive(const Preparation &prepare = {});
	/// Switches scene by the navigation bar: territory, character, world map or combat.
	void GoTo(SceneType scene);
	/// Closes all open popups.
	void ClosePopups();

	/// The hero's state on the server.
	StandIn::Hero &Hero() const { return *_hero; }

private:
	void Endow();

	StandIn::Hero *_hero = nullptr;
};

} // namespace Tavro
