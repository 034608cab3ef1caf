#include "GameLogic/Dungeons/Party.h"

#include "Utils/TavroCombatLog.h"

#include <algorithm>

namespace Tavro {

std::shared_ptr<SharedMemberInfo> Party::GetMemberInfo(std::string_view charDbId) const
{
	const auto found = std::find_if(_memberInfos.begin(), _memberInfos.end(),
	                                [=](const auto &member) { return member->character->dbId == charDbId; });
	return found == _memberInfos.end() ? nullptr : *found;
}

bool Party::AddOrUpdate(std::shared_ptr<SharedMemberInfo> memberInfo)
{
	if(!memberInfo || !memberInfo->character) {
		TavroCombatLog::LogError(CombatLogCategory::Party, "Party member info or character info is null when AddOrUpdate");
		return false;
	}
	const bool isNew =
	    !std::erase_if(_memberInfos, [&](const auto &member) { return member->character->dbId == memberInfo->character->dbId; });
	_isPartyUpdated |= isNew;
	_memberInfos.push_back(std::move(memberInfo));
	return true;
}

void Party::RemoveMember(std::string_view charDbId)
{
	std::erase_if(_memberInfos, [=](const auto &member) { return member->character->dbId == charDbId; });
	_isPartyUpdated = true;
}

uint64_t Party::GetJoinTime(const std::string &characterDbId) const
{
	const auto found = _instantJoinTimes.find(characterDbId);
	return found == _instantJoinTimes.end() ? 0 : found->second;
}

} // namespace Tavro
