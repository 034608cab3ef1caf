#include "DevServer/Requests/Rankings.h"

#include "DevServer/Requests/Requests.h"
#include "Rules/Stages.h"
#include "Utils/TavroTime.h"

#include <set>

namespace Tavro::StandIn {

using namespace Protocol;
using DBSchema::DBLeague;

namespace {

constexpr uint64_t LeagueLength = 15 * Day;

/// The best score against the world boss on this day.
uint64_t BestRunOf(const Hero &hero, uint64_t day)
{
	uint64_t best = 0;
	for(const DBSchema::DBInstanceProcess &run : hero.State.InstanceProcesses())
		if(run.StartTimestamp() / Day == day)
			for(const uint64_t score : run.WorldBossDamages())
				best = std::max(best, score);
	return best;
}

uint64_t ScoreOf(const Hero &hero, GameData::RankType type, bool isPlayer, uint64_t day)
{
	const ResCharacterSelect &state = hero.State;
	const auto power = uint64_t(state.Character().CombatPoint()), level = uint64_t(state.Character().Level());
	const uint64_t stage = GetWholeStageIndex(state.Party().StageUid());
	switch(type) {
	case GameData::Rank_Adventurer:
		return stage;
	case GameData::Rank_Fighter:
		return power;
	// Rewards a far stage at a low level, unless others have carried a newcomer there.
	case GameData::Rank_Strategist:
		return std::min(stage / 10000 * 20 + stage % 10000 - 20, level) * 3000 / (level + 60);
	case GameData::Rank_Collector: {
		const auto owned = uint64_t(state.Equips().size() + state.Skills().size() + 2 * state.Relics().size());
		// A bot owns only what it wears and uses; the rest of its collection is made up.
		return 25 * (isPlayer ? owned : owned + level);
	}
	// Bots get a made-up world boss score, too.
	default:
		return isPlayer ? BestRunOf(hero, day) : power / 400;
	}
}

/// The characters with a score, the best first. The world boss has a ranking for each day.
std::vector<std::pair<uint64_t, const Hero *>> Rank(Context &context, GameData::RankType type,
                                                    uint64_t day = TavroTime::UtcNowULong() / Day)
{
	std::vector<std::pair<uint64_t, const Hero *>> ranked;
	for(const auto &[id, hero] : context.Ledger.Heroes)
		if(const uint64_t score = ScoreOf(hero, type, context.Ledger.Accounts.contains(hero.State.Character().UserId()), day))
			ranked.emplace_back(score, &hero);
	std::ranges::stable_sort(ranked, std::greater(), [](const auto &entry) { return entry.first; });
	return ranked;
}

/// All parties, including the requester's.
ResRankList RankParties(Context &context)
{
	ResRankList list;
	std::set<std::string> seen;
	for(const auto &[score, hero] : Rank(context, GameData::Rank_Adventurer)) {
		if(!seen.insert(hero->PartyId()).second)
			continue;
		RankerParty &row = *list.AddPartyRanks();
		*row.MutableParty() = Introduce(context, hero->State.Party());
		row.SetRank(uint32_t(seen.size()));
		row.SetStage(hero->State.Party().StageUid());
		for(const Hero *member : context.Ledger.PartyOf(*hero))
			*row.AddMembers() = member->State.Character();
		if(hero->PartyId() == context.Hero->PartyId())
			*list.MutableMyPartyRank() = row;
	}
	list.SetTotalRankerCount(uint32_t(seen.size()));
	return list;
}

ResRankList RankCharacters(Context &context, GameData::RankType type)
{
	ResRankList list;
	*list.MutableMyCharacterRank()->MutableCharacter() = context.Character();
	for(const auto &[score, hero] : Rank(context, type)) {
		RankerCharacter &row = *list.AddCharacterRanks();
		*row.MutableCharacter() = hero->State.Character();
		row.SetRank(uint32_t(list.CharacterRanks().size()));
		row.SetScore(score);
		if(hero == context.Hero)
			*list.MutableMyCharacterRank() = row;
	}
	list.SetTotalRankerCount(uint32_t(list.CharacterRanks().size()));
	return list;
}

/// Records the best rank that the character has had, which the rank rewards depend on.
void NoteBest(Context &context, GameData::RankType type, GameData::RankGradeType grade)
{
	auto &records = *context.State().MutableRankRewards();
	const auto found = std::ranges::find(records, GameData::RankType_Name(type), &DBSchema::DBRankReward::RankType);
	DBSchema::DBRankReward &record = found == records.end() ? *records.Add() : *found;
	if(record.Dbid().empty()) {
		record.SetProc("load");
		record.SetDbid(context.Ledger.NewId("R"));
		record.SetCharacterId(context.Hero->Id());
		record.SetRankType(GameData::RankType_Name(type));
	}
	if(GameData::RankGradeType best{}; !GameData::RankGradeType_Parse(record.MaxRankGrade(), &best) || grade < best)
		record.SetMaxRankGrade(GameData::RankGradeType_Name(grade));
}

void Settle(Context &context, const DBLeague &league, int sequence, const ResRankList &parties)
{
	const auto *schedule = GameDataManager::GetData<GameData::LeagueScheduleInfoSpec>(league.Uid());
	const uint32_t rank = parties.MyPartyRank().Rank();
	for(const auto *row : schedule ? GetLeagueRewards(*schedule) : std::vector<const GameData::LeagueRewardInfoSpec *>()) {
		if(row->RankGradeType() != GetLeagueRankGrade(rank, parties.TotalRankerCount()))
			continue;
		DBSchema::DBLeagueReward &reward = *context.State().AddLeagueRewards();
		reward.SetProc("load");
		reward.SetDbid(context.Ledger.NewId("R"));
		reward.SetPartyId(context.Hero->PartyId());
		reward.SetCharacterId(context.Hero->Id());
		reward.SetUid(row->Uid());
		reward.SetLeagueId(league.Dbid());
		reward.SetLeagueSerial(league.LeagueSerial());
		reward.SetSequence(sequence);
		reward.SetRank(int32_t(rank));
		reward.SetTotalCount(int32_t(parties.TotalRankerCount()));
		reward.SetRewardItemUid(
		    std::array{row->FirstRewardItemUid(), row->SecondRewardItemUid(), row->ThirdRewardItemUid()}[sequence]);
	}
}

} // namespace

DBLeague MakeLeague(uint64_t startTimestamp)
{
	DBLeague league;
	league.SetProc("load");
	league.SetDbid("G" + std::to_string(startTimestamp / Day));
	if(const auto schedules = GameDataManager::GetDataList<GameData::LeagueScheduleInfoSpec>(); !schedules.empty()) {
		const auto &schedule = *schedules[startTimestamp / LeagueLength % schedules.size()];
		league.SetUid(schedule.Uid());
		league.SetLeagueSerial(schedule.Serial());
	}
	league.SetStartTimestamp(startTimestamp);
	league.SetEndTimestamp(startTimestamp + LeagueLength);
	league.SetReward0Timestamp(startTimestamp + 5 * Day);
	league.SetReward1Timestamp(startTimestamp + 10 * Day);
	league.SetReward2Timestamp(league.EndTimestamp());
	return league;
}

DBLeague RunningLeague()
{
	return MakeLeague(TavroTime::UtcNowULong() / LeagueLength * LeagueLength);
}

void ListLeagues(Context &context, const Account &account, google::protobuf::RepeatedPtrField<DBLeague> &leagues)
{
	if(context.Server.HasLeagues)
		*leagues.Add() = RunningLeague();
	for(const Hero *hero : context.Ledger.HeroesOf(account))
		if(IsRunning(hero->State.League()) && !std::ranges::count(leagues, hero->State.League().Dbid(), &DBLeague::Dbid))
			*leagues.Add() = hero->State.League();
}

void OpenLeague(Context &context)
{
	ResCharacterSelect &state = context.State();
	const bool isNew = !state.HasLeague();
	if(isNew && context.Character().LeagueId() != RunningLeague().Dbid())
		return;
	DBLeague &league = isNew ? *state.MutableLeague() = RunningLeague() : *state.MutableLeague();
	for(auto due = GetNextSettlement(league); due && due->Timestamp <= TavroTime::UtcNowULong();
	    due = GetNextSettlement(league)) {
		// Payouts from before the character joined do not count for it.
		if(!isNew)
			Settle(context, league, due->Number - 1, RankParties(context));
		league.SetReward0(true);
		league.SetReward1(due->Number > 1);
		league.SetReward2(due->Number > 2);
	}
}

void TellLeagueRanks(Context &context, ResCharacterSelect &answer)
{
	ResCharacterSelect &state = context.State();
	// The hero goes on in the main ranking, with the dragon and the arena. The client can be told so only now.
	if(!IsRunning(state.League())) {
		state.clear_league();
		context.Character().clear_leagueid();
		return;
	}
	const ResRankList parties = RankParties(context);
	state.SetLeagueRankOld(state.LeagueRankNew());
	state.SetLeagueRankNew(parties.MyPartyRank().Rank());
	for(const RankerParty &party : parties.PartyRanks())
		if(state.LeagueRankOld() && std::abs(int(party.Rank()) - int(state.LeagueRankNew())) <= 1)
			*answer.AddLeagueRankParties() = party;
}

void RewardBossRank(Context &context, const DBSchema::DBInstanceWorldBoss &boss)
{
	const auto ranked = Rank(context, GameData::Rank_Boss, boss.StartTimestamp() / Day);
	const auto own = std::ranges::find(ranked, context.Hero, [](const auto &entry) { return entry.second; });
	if(own != ranked.end())
		PostRankReward(context.Ledger, *context.Hero, "dragon", uint32_t(own - ranked.begin()) + 1, uint32_t(ranked.size()),
		               GameDataManager::GetDataList<GameData::WorldBossRankRewardInfoSpec>());
}

void AddRankingRequests(GameServer &server)
{
	server.On<ReqRankList>([](Context &context, const ReqRankList &request, ResRankList &answer) {
		const GameData::RankType type = request.RankType();
		answer = type == GameData::Rank_Adventurer ? RankParties(context) : RankCharacters(context, type);
		const auto isUnasked = [&](const auto &row) {
			return row.Rank() < request.StartRank() || (request.EndRank() && row.Rank() > request.EndRank());
		};
		RemoveIf(*answer.MutablePartyRanks(), isUnasked);
		RemoveIf(*answer.MutableCharacterRanks(), isUnasked);
		const uint32_t rank = std::max(answer.MyPartyRank().Rank(), answer.MyCharacterRank().Rank());
		if(type != GameData::Rank_Boss && !context.State().HasLeague())
			NoteBest(context, type, GetLeagueRankGrade(rank, answer.TotalRankerCount()));
	});
	server.On<ReqRankReward>([](Context &context, const ReqRankReward &request, auto &) {
		DBSchema::DBRankReward &record = Find(*context.State().MutableRankRewards(), request.RankRewardId());
		for(const auto *row : GetClaimableRows(record))
			if(row->RankGradeType() == request.RankGrade()) {
				record.MutableRewardUids()->Add(row->Uid());
				return AddMoney(context.Character(), GameData::Currency_BlueGem, row->BlueGemReward());
			}
		throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
	});
	server.On<ReqRankRewardLeague>([](Context &context, const ReqRankRewardLeague &request, ResRankRewardLeague &answer) {
		DBSchema::DBLeagueReward &reward = Find(*context.State().MutableLeagueRewards(), request.LeagueRewardId());
		Hero *receiver = request.PassCharacterId().empty() ? context.Hero : context.Ledger.FindHero(request.PassCharacterId());
		if(reward.Reward() || !receiver || receiver->State.Character().UserId() != context.Account->Id())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		reward.SetReward(true);
		DBSchema::DBMail &mail = Post(context.Ledger, *receiver, "league", reward.Sequence() * 5 + 5);
		mail.AddRewardItems()->SetRewardItemUid(reward.RewardItemUid());
		*answer.MutableMail() = mail;
	});
}

} // namespace Tavro::StandIn
