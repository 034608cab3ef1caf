#pragma once

#include "Client/Game/User/Records.h"
#include "Rules/Social.h"

namespace Tavro {

/// The notes exchanged with one other player.
struct NoteFriend : NotePartner {
	explicit NoteFriend(NotePartner partner) : NotePartner(std::move(partner)) {}

	/// A deleted note doesn't count.
	void Add(const Record<DBNote> &note);

	uint32_t UnreadCount = 0;
	std::string LastMessage;
	uint64_t LastTimestamp = 0;
	/// Oldest first.
	RecordList<DBNote> Notes;
};

} // namespace Tavro
