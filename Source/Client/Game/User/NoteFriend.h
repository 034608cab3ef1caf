#pragma once

#include "Client/Game/User/Records.h"

namespace Tavro {

/// The notes exchanged with one other player.
struct NoteFriend {
	NoteFriend() = default;
	/// Begins a conversation with the one who isn't `myCharacterId`.
	NoteFriend(const Record<DBNote> &note, std::string_view myCharacterId);

	/// A deleted note doesn't count.
	void Add(const Record<DBNote> &note);
	static const std::string &PartnerOf(const DBNote &note, std::string_view myCharacterId);

	/// The other's character.
	std::string DbId, Nickname;
	uint64_t Uid = 0;
	int32_t Grade = 0, Level = 0;
	uint32_t UnreadCount = 0;
	std::string LastMessage;
	uint64_t LastTimestamp = 0;
	/// Oldest first.
	RecordList<DBNote> Notes;
};

} // namespace Tavro
