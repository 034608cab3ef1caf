#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// Gives the device the package that the build ships. Without it, a player downloads all data and texts.
void InstallPackage();
/// Waits for the end of the revision check. True when the player is asked for a download, false at the title.
bool IsAskedToDownload(AutoPlayer &player);
/// Plays a new player's first screens, with a screenshot of each: launcher, title, update, sign-in, character creation.
void PlayToFirstHero(AutoPlayer &player, const std::string &account, const std::string &hero);
/// The screen position of a class in the character creation scene.
Vec2 StandsAt(int lobbyIndex);
/// Opens every option of the title screen.
void LookAtOptions(AutoPlayer &player);
/// Signs up, from the launcher to the creation of the first character.
void SignUp(AutoPlayer &player, const std::string &account);
/// Signs in, from the title screen of an up-to-date device to the character selection.
void SignIn(AutoPlayer &player, const std::string &account);

} // namespace Tavro
