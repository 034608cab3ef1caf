#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Friends, letters and notes.

/// Anybody else in the list has only asked, or is no friend any more.
inline bool IsFriend(const DBSchema::DBFriend &record)
{
	return record.State() == "friend";
}
inline bool IsRequest(const DBSchema::DBFriend &record)
{
	return record.State() == "requested";
}
/// Friends may send each other one present a day.
bool CanSendPresent(const DBSchema::DBFriend &record);
/// One came today; and it is still to be taken.
bool GotPresent(const DBSchema::DBFriend &record);
bool HasPresent(const DBSchema::DBFriend &record);

/// Things to collect lie in it.
bool HasReward(const DBSchema::DBMail &mail);
/// Read and emptied: it may be thrown away.
bool IsDone(const DBSchema::DBMail &mail);
/// Whether it lights the mark on the mailbox.
bool IsNew(const DBSchema::DBMail &mail);

/// The other one in a conversation, as the note knows them.
struct NotePartner {
	std::string CharacterId, Nickname;
	uint64_t Uid = 0;
	int Grade = 0, Level = 0;
};
NotePartner GetPartner(const DBSchema::DBNote &note, std::string_view ownCharacterId);
inline bool IsNew(const DBSchema::DBNote &note)
{
	return !note.Read() && !note.Delete();
}

} // namespace Tavro
