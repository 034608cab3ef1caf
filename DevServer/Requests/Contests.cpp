#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
#include "Rules/Prices.h"
#include "Rules/Ranks.h"
#include "Rules/Stages.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

constexpr uint64_t Day = 24 * 3600 * 1000;
constexpr size_t MostHistory = 20;

int MostChances()
{
	return GameDataManager::GetConfigNumber("config.arena.combat.count.max", 5);
}

/// The character's place among all who have fought.
DBSchema::DBArenaInfo &GetArena(Visit &visit, Hero &hero)
{
	DBSchema::DBArenaInfo &info = *hero.Arena.MutableArenaInfo();
	if(info.Dbid().empty()) {
		info.SetProc("load");
		info.SetDbid(visit.Ledger.NewId("Z"));
		info.SetCharacterId(hero.Id());
		info.SetChanceCount(MostChances());
		info.SetRankingPoint(1000);
	}
	info.SetArenaEndTimestamp(TavroTime::UtcNowULong() / Day * Day + 7 * Day);
	int rank = 1;
	for(const auto &[id, other] : visit.Ledger.Heroes)
		rank += other.Arena.ArenaInfo().RankingPoint() > info.RankingPoint();
	info.SetRank(rank);
	return info;
}

/// Heroes by what they have reached, the best first.
template <class F> std::vector<Hero *> Rank(Visit &visit, F scoreOf)
{
	std::vector<Hero *> heroes;
	for(auto &[id, hero] : visit.Ledger.Heroes)
		heroes.push_back(&hero);
	std::stable_sort(heroes.begin(), heroes.end(), [&](const Hero *a, const Hero *b) { return scoreOf(*a) > scoreOf(*b); });
	return heroes;
}

} // namespace

void AddContestRequests(GameServer &server)
{
	server.On<ReqArenaInfo>([](Visit &visit, const auto &, ResArenaInfo &answer) {
		GetArena(visit, *visit.Hero);
		answer = visit.Hero->Arena;
		answer.SetTotalRankerCount(uint32_t(visit.Ledger.Heroes.size()));
	});
	server.On<ReqArenaMatch>([](Visit &visit, const auto &, ResArenaMatch &answer) {
		// Whoever comes next in the list; alone in the world one fights one's own likeness.
		auto next = visit.Ledger.Heroes.upper_bound(visit.Hero->Id());
		Hero &target = next == visit.Ledger.Heroes.end() ? visit.Ledger.Heroes.begin()->second : next->second;
		*answer.MutableArenaInfo() = GetArena(visit, *visit.Hero);
		answer.SetDungeonKey("arena:" + target.Id());
		ArenaTarget &info = *answer.MutableArenaTarget();
		*info.MutableArenaInfo() = GetArena(visit, target);
		*info.MutableCharacter() = target.State.Character();
		info.MutableCharacter()->SetDbid(RivalPrefix + target.Id());
		*info.MutableParty() = target.State.Party();
		*info.MutableSkills() = target.State.Skills();
		*info.MutableCharacterSoloDefenceSetting() = target.State.CharacterSoloDefenceSetting();
		for(const Hero *member : visit.Ledger.PartyOf(target))
			*info.AddMemberInfo() = visit.Server.Describe(*member);
	});
	server.On<ReqArenaChanceCharge>([](Visit &visit, const auto &, ResArenaChanceCharge &answer) {
		if(const PriceList *price = GetConfigPrice("config.arena.combat.count.gem.price"))
			Pay(visit, *price);
		GetArena(visit, *visit.Hero).SetChanceCount(MostChances());
		*answer.MutableArenaInfo() = visit.Hero->Arena.ArenaInfo();
	});
	server.On<ReqArenaStartBattle>([](Visit &visit, const ReqArenaStartBattle &request, ResArenaStartBattle &answer) {
		DBSchema::DBArenaInfo &info = GetArena(visit, *visit.Hero);
		if(info.ChanceCount() < 1)
			throw Refusal{ResponseInfo::ER_ARENA_CLOSED};
		info.SetChanceCount(info.ChanceCount() - 1);
		info.SetChanceStartTimestamp(TavroTime::UtcNowULong());
		answer.SetDungeonKey(request.DungeonKey());
	});
	server.On<ReqArenaStopBattle>([](Visit &visit, const ReqArenaStopBattle &request, ResArenaStopBattle &answer) {
		if(visit.Server.Combat)
			visit.Server.Combat->StopSideFight(visit.Hero->Id());
		answer.SetDungeonKey(request.DungeonKey());
	});
	server.On<ReqArenaFinishBattle>([](Visit &visit, const ReqArenaFinishBattle &request, ResArenaFinishBattle &answer) {
		DBSchema::DBArenaInfo &info = GetArena(visit, *visit.Hero);
		const Hero *target = visit.Ledger.FindHero(request.DungeonKey().substr(request.DungeonKey().find(':') + 1));
		if(const auto result = std::exchange(visit.Hero->SideResult, {}); result && target) {
			const int delta = result->IsWin ? 20 : -10;
			info.SetRankingPoint(std::max(info.RankingPoint() + delta, 0));
			visit.Server.Gifts.AddItem(*visit.Hero, UidOf("item.token.arena"), result->IsWin ? 20 : 5);
			ArenaHistory history;
			*history.MutableHistoryCharacter() = target->State.Character();
			DBSchema::DBArenaHistory &record = *history.MutableArenaHistory_();
			record.SetDbid(visit.Ledger.NewId("Y"));
			record.SetCharacterId(visit.Hero->Id());
			record.SetTargetCharacterId(target->Id());
			record.SetBattleTimestamp(TavroTime::UtcNowULong());
			record.SetPosition("offence");
			record.SetResult(result->IsWin ? "win" : "lose");
			record.SetRankingPoint(info.RankingPoint());
			record.SetRankingPointDelta(delta);
			auto &histories = *visit.Hero->Arena.MutableArenaHistories();
			*histories.Add() = history;
			std::rotate(histories.begin(), histories.end() - 1, histories.end());
			if(size_t(histories.size()) > MostHistory)
				histories.RemoveLast();
		}
		*answer.MutableArenaInfo() = GetArena(visit, *visit.Hero);
	});
	server.On<ReqArenaRanking>([](Visit &visit, const auto &, ResArenaRanking &answer) {
		GetArena(visit, *visit.Hero);
		uint32_t rank = 0;
		for(Hero *hero : Rank(visit, [](const Hero &one) { return one.Arena.ArenaInfo().RankingPoint(); })) {
			ArenaRank row;
			row.SetRank(++rank);
			row.SetRankingPoint(uint32_t(hero->Arena.ArenaInfo().RankingPoint()));
			*row.MutableRankCharacter() = hero->State.Character();
			if(hero == visit.Hero)
				*answer.MutableMyInfo() = *answer.AddMyRanks() = row;
			if(rank <= 100)
				*answer.AddTopRanks() = row;
		}
		answer.SetTotalRankerCount(rank);
	});

	server.On<ReqRankList>([](Visit &visit, const ReqRankList &request, ResRankList &answer) {
		uint32_t rank = 0;
		const auto isShown = [&] { return rank >= request.StartRank() && (!request.EndRank() || rank <= request.EndRank()); };
		const auto scoreOf = [](const Hero &hero) { return uint64_t(hero.State.Character().Exp()); };
		for(const Hero *hero : Rank(visit, scoreOf)) {
			RankerCharacter row;
			*row.MutableCharacter() = hero->State.Character();
			row.SetRank(++rank);
			row.SetScore(scoreOf(*hero));
			if(hero == visit.Hero)
				*answer.MutableMyCharacterRank() = row;
			if(isShown())
				*answer.AddCharacterRanks() = row;
		}
		rank = 0;
		std::set<std::string> seen;
		for(const Hero *hero : Rank(visit, [](const Hero &one) { return GetWholeStageIndex(one.State.Party().StageUid()); })) {
			if(!seen.insert(hero->PartyId()).second)
				continue;
			RankerParty row;
			*row.MutableParty() = hero->State.Party();
			row.SetRank(++rank);
			row.SetStage(hero->State.Party().StageUid());
			for(const Hero *member : visit.Ledger.PartyOf(*hero))
				*row.AddMembers() = member->State.Character();
			if(hero->PartyId() == visit.Hero->PartyId())
				*answer.MutableMyPartyRank() = row;
			if(isShown())
				*answer.AddPartyRanks() = row;
		}
		answer.SetTotalRankerCount(uint32_t(visit.Ledger.Heroes.size()));
	});
}

} // namespace Tavro::StandIn
