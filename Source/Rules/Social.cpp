/*
 * Answers yes-or-no questions about friend and mail records from their stored flags, and picks the
 * other side of a note, without changing a record. HasPresent builds on GotPresent and IsDone on
 * HasReward.
 */
#include "Rules/Social.h"

#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;

namespace {

/// What was given and taken counts until the day is over.
bool IsPresentDay(const DBFriend &record)
{
	// At the reset second itself the day is already over, so old flags lapse without being
	// cleared.
	return static_cast<int64_t>(TavroTime::UtcNowULong()) < record.PresentResetTimestamp();
}

} // namespace

bool CanSendPresent(const DBFriend &record)
{
	return !record.GivePresent() || !IsPresentDay(record);
}

bool GotPresent(const DBFriend &record)
{
	return record.ReceivePresent() && IsPresentDay(record);
}

bool HasPresent(const DBFriend &record)
{
	return GotPresent(record) && !record.ReceiveAcceptPresent();
}

bool HasReward(const DBMail &mail)
{
	return !mail.Delete() && !mail.Reward() && !mail.RewardItems().empty();
}

bool IsDone(const DBMail &mail)
{
	return !mail.Delete() && mail.Read() && !HasReward(mail);
}

bool IsNew(const DBMail &mail)
{
	return !mail.Delete() && (!mail.Read() || !mail.Reward());
}

NotePartner GetPartner(const DBNote &note, std::string_view ownCharacterId)
{
	// Any sender other than the own character is taken as the partner; the receiver's id is not
	// checked.
	if(note.SenderCharacterId() == ownCharacterId)
		return {note.ReceiverCharacterId(), note.ReceiverNickname(), note.ReceiverUid(), note.ReceiverGrade(),
		        note.ReceiverLevel()};
	return {note.SenderCharacterId(), note.SenderNickname(), note.SenderUid(), note.SenderGrade(), note.SenderLevel()};
}

} // namespace Tavro
