#pragma once

#include "Players/AutoPlayer.h"

namespace Tavro {

/// Gives the device the package that the build ships. Without it, a player downloads all data and texts.
void InstallPackage();
/// Waits for the end of the revision check. True when the player is asked for a download, false at the title.
bool IsAskedToDownload(AutoPlayer &player);
/// The road of a new player, with a picture of each screen: launcher, title, update, sign-in, the making of a hero.
void PlayToFirstHero(AutoPlayer &player, const std::string &account, const std::string &hero);
/// Where to touch a class on the stage on which heroes are made.
Vec2 StandsAt(int lobbyIndex);
/// All that the title screen offers.
void LookAtOptions(AutoPlayer &player);
/// From the title of a device that knows the game to where the account's heroes are.
void SignIn(AutoPlayer &player, const std::string &account);

} // namespace Tavro
