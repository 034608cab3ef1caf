#pragma once

#include "Players/Veteran.h"

namespace Tavro {

/// In milliseconds.
constexpr uint64_t Hour = 3'600'000, Day = 24 * Hour;

/// Walks through some screens as a player would, with a picture of each. The tour shows every visit, and a test plays
/// every one in every language.
///
///     VISIT(Mailbox)
///     {
///         player.Arrive();
///         player.GoTo(SceneType::Lobby);
///         player.Tap("MailButton");
///         player.Look("letters");
///     }
#define VISIT(Name)                                                                                                              \
	static void Visit##Name(Veteran &player);                                                                                    \
	static const bool isListed##Name = Visits().emplace(#Name, Visit##Name).second;                                              \
	static void Visit##Name(Veteran &player)

inline auto &Visits()
{
	static std::map<std::string, void (*)(Veteran &)> all;
	return all;
}

} // namespace Tavro
