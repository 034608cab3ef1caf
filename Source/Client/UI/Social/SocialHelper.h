#pragma once

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/DateTime.h"

#include <protocol.pb.h>

// What the screens about other players have in common.

namespace Tavro {

/// The time since `timestamp`; zero if it lies ahead of the device's clock.
TimeSpan AgeOf(uint64_t timestamp);
/// In whole days, hours or minutes.
std::string AgeText(TimeSpan age);
/// From this age on, a date is shown in place of an age, or nothing.
constexpr TimeSpan LongAgo = std::chrono::days(8);

/// The emblem of a character's class; empty for an unknown character.
SpriteAtlasInfo GetClassEmblem(uint64_t characterUid, int grade);
/// A notice with one button.
void ShowNotice(const std::string &text);
/// The `onFailure` of an errand that only logs that its answer did not come.
std::function<void()> LogFailure(const char *text);

} // namespace Tavro
