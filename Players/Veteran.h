#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// Nobody needs a guide here: the hero has been through all of them.
void ShowAround(StandIn::Hero &hero);

/// A player who has come far: a warrior of level 60 in the third chapter, with money, a bag full of everything, and no
/// door closed to him.
class Veteran : public AutoPlayer {
public:
	using AutoPlayer::AutoPlayer;
	using Preparation = std::function<void(StandIn::Hero &)>;

	/// From the launcher into the fight on the road. `prepare` changes what the server knows of him before he signs in.
	void Arrive(const Preparation &prepare = {});
	/// By the navigation bar: the lobby, the character, the world map or the fight.
	void GoTo(SceneType scene);
	/// Closes whatever lies over the scene.
	void ClosePopups();

	/// As the server knows him.
	StandIn::Hero &Hero() const { return *_hero; }

private:
	void Endow();

	StandIn::Hero *_hero = nullptr;
};

} // namespace Tavro
