#pragma once

#include "Rules/Records.h"

namespace Tavro {

// Rules of friends, mail and notes.

/// False for a pending request or a former friend.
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
/// Whether a present came today, and whether it is still unclaimed.
bool GotPresent(const DBSchema::DBFriend &record);
bool HasPresent(const DBSchema::DBFriend &record);

/// Whether the mail has unclaimed attachments.
bool HasReward(const DBSchema::DBMail &mail);
/// True when the mail is read and claimed, so that it may be deleted.
bool IsDone(const DBSchema::DBMail &mail);
/// Whether the mail lights the mailbox's red dot.
bool IsNew(const DBSchema::DBMail &mail);

/// The other party of a conversation, as stored in the note.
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
