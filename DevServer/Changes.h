#pragma once

#include <protocol.pb.h>

namespace Tavro::StandIn {

/// Fills what the handler of a request has left empty in its answer: records of the character as they are now, of lists
/// of records those that are new, other or gone, and of money and experience the difference.
void FillAnswer(google::protobuf::Message &answer, const Protocol::ResCharacterSelect &before,
                const Protocol::ResCharacterSelect &after);
/// Puts what a character has gained into the record of an adventure or a run, from where the player reads it.
void NoteGains(google::protobuf::Message &record, const DBSchema::DBCharacter &before, const DBSchema::DBCharacter &after);

} // namespace Tavro::StandIn
