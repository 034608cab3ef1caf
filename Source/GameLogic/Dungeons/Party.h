#pragma once

#include "GameLogic/Log/Members.h"

#include <map>

namespace Tavro {

/// A host's record of one party in a room: its members, their shared loadout and their adventure progress. Fights don't read
/// it; the host updates a dungeon's party from it when a member has joined or left.
class Party {
public:
	uint64_t DungeonUid = 0, StageUid = 0;

	/// In the order in which they joined. A member that is updated moves to the end.
	const std::vector<std::shared_ptr<SharedMemberInfo>> &MemberInfos() const { return _memberInfos; }
	std::shared_ptr<SharedMemberInfo> GetMemberInfo(std::string_view charDbId) const;
	/// Logs an error and returns false for a record without a character.
	bool AddOrUpdate(std::shared_ptr<SharedMemberInfo> memberInfo);
	void RemoveMember(std::string_view charDbId);
	int32_t MemberCount() const { return int32_t(_memberInfos.size()); }

	/// True when a member joined or left since the host last rebuilt the dungeon's party. Clear it before rebuilding, which
	/// queries the host again.
	bool IsPartyUpdated() const { return _isPartyUpdated; }
	void OnPartyUpdated() { _isPartyUpdated = false; }

	const std::shared_ptr<SharedPartyInfo> &CoPartyDeck() const { return _coPartyDeck; }
	void SetCoPartyDeck(std::shared_ptr<SharedPartyInfo> partyInfo) { _coPartyDeck = std::move(partyInfo); }
	void SetDungeonState(uint64_t dungeonUid, uint64_t stageUid)
	{
		DungeonUid = dungeonUid;
		StageUid = stageUid;
	}
	void SetJoinTime(const std::string &characterDbId, uint64_t timeStamp) { _instantJoinTimes[characterDbId] = timeStamp; }
	/// 0 for a character without a join time.
	uint64_t GetJoinTime(const std::string &characterDbId) const;

private:
	std::vector<std::shared_ptr<SharedMemberInfo>> _memberInfos;
	std::shared_ptr<SharedPartyInfo> _coPartyDeck;
	std::map<std::string, uint64_t> _instantJoinTimes;
	bool _isPartyUpdated = false;
};

} // namespace Tavro
