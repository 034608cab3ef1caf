#pragma once

#include <protocol.pb.h>

namespace Tavro::StandIn {

/// Advances a character's missions and achievements, from the request's name and the changes that it made.
void CountDeeds(const std::string &request, const Protocol::ResCharacterSelect &before, Protocol::ResCharacterSelect &state);
/// The same for a deed that shows in neither, or that one request may do several times.
void CountDeed(Protocol::ResCharacterSelect &state, GameData::AchieveType deed);

} // namespace Tavro::StandIn
