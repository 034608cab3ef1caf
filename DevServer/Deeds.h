#pragma once

#include <protocol.pb.h>

namespace Tavro::StandIn {

/// Counts what a request has done for the missions and achievements of a character: what it was, and what has changed.
void CountDeeds(const std::string &request, const Protocol::ResCharacterSelect &before, Protocol::ResCharacterSelect &state);

} // namespace Tavro::StandIn
