#pragma once

#include <protocol.pb.h>

namespace Tavro::StandIn {

/// Fills the fields that a request's handler left empty in its answer: the character's current records, the added, changed and
/// removed records of lists, and the deltas of money and experience. The answer to a character's selection gets all records.
void FillAnswer(google::protobuf::Message &answer, const Protocol::ResCharacterSelect &before,
                const Protocol::ResCharacterSelect &after);
/// Adds the records that change without a request for them: with the time, through the party, and by achievements. The client
/// takes them with any answer.
void AddNews(Protocol::ResMultiItems &envelope, const google::protobuf::Descriptor &answer,
             const Protocol::ResCharacterSelect &before, const Protocol::ResCharacterSelect &after);
/// Takes over into `told` the kinds of records that the answer carries, and those that the request itself has changed: these must
/// come with its answer. The rest remains news for a later one.
void NoteTold(Protocol::ResCharacterSelect &told, const Protocol::ResMultiItems &envelope,
              const Protocol::ResCharacterSelect &before, const Protocol::ResCharacterSelect &after);
/// What the character owns counts as new only in the first answer that has it.
void MarkAsTold(Protocol::ResCharacterSelect &state);
/// Writes the character's gains into an adventure's or a run's record, where the client reads them.
void NoteGains(google::protobuf::Message &record, const DBSchema::DBCharacter &before, const DBSchema::DBCharacter &after);

} // namespace Tavro::StandIn
