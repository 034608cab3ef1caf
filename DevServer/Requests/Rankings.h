#pragma once

#include "DevServer/Requests/Requests.h"
#include "Rules/Ranks.h"

namespace Tavro::StandIn {

// Leagues run back to back, fifteen days each. All characters are ranked together, in a league or not.

/// Creates the record of the league that starts at this time.
DBSchema::DBLeague MakeLeague(uint64_t startTimestamp);
DBSchema::DBLeague RunningLeague();
/// Lists the running league, if leagues are enabled or one of the account's characters is in it.
void ListLeagues(Context &context, const Account &account, google::protobuf::RepeatedPtrField<DBSchema::DBLeague> &leagues);
/// Enters the league that a new character has chosen, and grants the league rewards that are due.
void OpenLeague(Context &context);
/// On selecting a character: the party's rank, how it has changed since the last time, and the parties beside it.
void TellLeagueRanks(Context &context, Protocol::ResCharacterSelect &answer);

/// Sends the character its reward for a world boss that has left, if it has fought it.
void RewardBossRank(Context &context, const DBSchema::DBInstanceWorldBoss &boss);
/// Sends what the ranking's table of rewards has for this rank.
void PostRankReward(Ledger &ledger, Hero &hero, std::string_view letter, uint32_t rank, uint32_t rankerCount, const auto &table)
{
	for(const auto *row : table)
		if(row->RankGradeType() == GetBossRankGrade(rank, rankerCount)) {
			GameData::MailRewardType &reward = *Post(ledger, hero, letter, int(rank)).AddRewardItems();
			reward.SetType(row->RewardType());
			reward.SetValue(uint32_t(row->RewardValue()));
		}
}

} // namespace Tavro::StandIn
