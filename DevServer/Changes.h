#pragma once

#include <protocol.pb.h>

namespace Tavro::StandIn {

/// Fills what the handler of a request has left empty in its answer: records of the character as they are now, of lists
/// of records those that are new, other or gone, and of money and experience the difference.
void FillAnswer(google::protobuf::Message &answer, const Protocol::ResCharacterSelect &before,
                const Protocol::ResCharacterSelect &after);
/// Puts the gains of a request into the record of the adventure, from where the player reads them.
void NoteGains(Protocol::ResCharacterSelect &after, const Protocol::ResCharacterSelect &before);

} // namespace Tavro::StandIn
