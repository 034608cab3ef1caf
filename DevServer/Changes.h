#pragma once

#include <protocol.pb.h>

namespace Tavro::StandIn {

/// Fills the fields that a request's handler left empty in its answer: the character's current records, the added, changed and
/// removed records of lists, and the deltas of money and experience.
void FillAnswer(google::protobuf::Message &answer, const Protocol::ResCharacterSelect &before,
                const Protocol::ResCharacterSelect &after);
/// Writes the character's gains into an adventure's or a run's record, where the client reads them.
void NoteGains(google::protobuf::Message &record, const DBSchema::DBCharacter &before, const DBSchema::DBCharacter &after);

} // namespace Tavro::StandIn
