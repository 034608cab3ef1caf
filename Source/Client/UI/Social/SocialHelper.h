#pragma once

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Utils/DateTime.h"

#include <protocol.pb.h>

// What the screens about other players have in common.

namespace Tavro {

/// A request in the name of the selected character.
template <class Request> Request OwnRequest()
{
	Request request;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	return request;
}

/// How long ago that was; nothing for what lies a little ahead of the clock.
TimeSpan AgeOf(uint64_t timestamp);
/// In whole days, hours or minutes.
std::string AgeText(TimeSpan age);
/// From this age on, a day is told by its date or not at all.
constexpr TimeSpan LongAgo = std::chrono::days(8);

/// Of the class of a character of the data; none for an unknown one.
SpriteAtlasInfo GetClassEmblem(uint64_t characterUid, int grade);
/// A notice with one button.
void ShowNotice(const std::string &text);
/// The `onFailure` of an errand that only logs that its answer did not come.
std::function<void()> LogFailure(const char *text);

} // namespace Tavro
