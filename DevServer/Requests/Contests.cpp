#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
#include "Rules/Prices.h"
#include "Rules/Ranks.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

constexpr uint64_t Day = 24 * 3600 * 1000;
constexpr int MostHistory = 20, FirstPoints = 1000, RanksAround = 10, TopRanks = 100;

/// A character's arena points. Those of a bot without a record are derived from its level.
int PointsOf(Visit &visit, const Hero &hero)
{
	if(hero.Arena.HasArenaInfo())
		return hero.Arena.ArenaInfo().RankingPoint();
	const DBSchema::DBCharacter &character = hero.State.Character();
	return visit.Ledger.Accounts.contains(character.UserId()) ? FirstPoints
	                                                          : 700 + 5 * character.Level() + character.CombatPoint() % 13;
}

/// All characters by their arena points, the best first.
std::vector<const Hero *> Rank(Visit &visit)
{
	std::vector<const Hero *> heroes;
	for(const auto &[id, hero] : visit.Ledger.Heroes)
		heroes.push_back(&hero);
	std::ranges::stable_sort(heroes, std::greater(), [&](const Hero *hero) { return PointsOf(visit, *hero); });
	return heroes;
}

/// The character's arena record, with its current rank and remaining tickets.
DBSchema::DBArenaInfo &GetArena(Visit &visit, Hero &hero)
{
	const int most = GameDataManager::GetConfigNumber("config.arena.combat.count.max", 5), points = PointsOf(visit, hero);
	const uint64_t now = TavroTime::UtcNowULong();
	DBSchema::DBArenaInfo &info = *hero.Arena.MutableArenaInfo();
	if(info.Dbid().empty()) {
		info.SetProc("load");
		info.SetDbid(visit.Ledger.NewId("Z"));
		info.SetCharacterId(hero.Id());
		info.SetChanceCount(most);
		info.SetRankingPoint(points);
	}
	const ArenaChances chances = GetArenaChances(info);
	const uint64_t each = GameDataManager::GetConfigNumber("config.arena.combat.count.regen.time.minute", 0) * uint64_t(60'000);
	info.SetChanceCount(chances.Count);
	info.SetChanceStartTimestamp(chances.NextIn ? now + chances.NextIn - each : now);
	info.SetArenaEndTimestamp(now / (7 * Day) * (7 * Day) + 7 * Day);
	const auto ranked = Rank(visit);
	info.SetRank(int(std::ranges::find(ranked, &hero) - ranked.begin()) + 1);
	return info;
}

/// One of the three characters with the nearest points, in turn. Without other parties the opponent is a copy of the hero.
Hero &FindOpponent(Visit &visit)
{
	std::vector<Hero *> others;
	for(auto &[id, hero] : visit.Ledger.Heroes)
		if(hero.PartyId() != visit.Hero->PartyId())
			others.push_back(&hero);
	const int own = PointsOf(visit, *visit.Hero);
	std::ranges::stable_sort(others, {}, [&](const Hero *hero) { return std::abs(PointsOf(visit, *hero) - own); });
	return others.empty() ? *visit.Hero
	                      : *others[size_t(visit.Hero->Arena.ArenaHistories().size()) % std::min<size_t>(others.size(), 3)];
}

/// Records a duel's result for one of its two sides.
void NoteDuel(Visit &visit, Hero &hero, const Hero &other, const char *position, int delta)
{
	DBSchema::DBArenaInfo &info = GetArena(visit, hero);
	info.SetRankingPoint(std::max(info.RankingPoint() + delta, 0));
	auto &histories = *hero.Arena.MutableArenaHistories();
	ArenaHistory &history = *histories.Add();
	*history.MutableHistoryCharacter() = other.State.Character();
	DBSchema::DBArenaHistory &record = *history.MutableArenaHistory_();
	record.SetDbid(visit.Ledger.NewId("Y"));
	record.SetCharacterId(hero.Id());
	record.SetTargetCharacterId(other.Id());
	record.SetBattleTimestamp(TavroTime::UtcNowULong());
	record.SetPosition(position);
	record.SetResult(delta > 0 ? "win" : "lose");
	record.SetRankingPoint(PointsOf(visit, other));
	record.SetRankingPointDelta(delta);
	std::rotate(histories.begin(), histories.end() - 1, histories.end());
	if(histories.size() > MostHistory)
		histories.RemoveLast();
}

void SettleDuel(Visit &visit, const std::string &dungeonKey, bool isWin)
{
	Hero *target = visit.Ledger.FindHero(dungeonKey.substr(dungeonKey.find(':') + 1));
	if(!target)
		return;
	NoteDuel(visit, *visit.Hero, *target, "offence", isWin ? 20 : -10);
	if(target != visit.Hero)
		NoteDuel(visit, *target, *visit.Hero, "defence", isWin ? -5 : 10);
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
		Hero &target = FindOpponent(visit);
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
		DBSchema::DBArenaInfo &info = GetArena(visit, *visit.Hero);
		info.SetChanceCount(info.ChanceCount() + 1);
		*answer.MutableArenaInfo() = info;
	});
	server.On<ReqArenaStartBattle>([](Visit &visit, const ReqArenaStartBattle &request, ResArenaStartBattle &answer) {
		DBSchema::DBArenaInfo &info = GetArena(visit, *visit.Hero);
		if(info.ChanceCount() < 1)
			throw Refusal{ResponseInfo::ER_ARENA_CLOSED};
		info.SetChanceCount(info.ChanceCount() - 1);
		answer.SetDungeonKey(request.DungeonKey());
	});
	// Leaving a duel counts as a loss.
	server.On<ReqArenaStopBattle>([](Visit &visit, const ReqArenaStopBattle &request, ResArenaStopBattle &answer) {
		if(visit.Server.Combat)
			visit.Server.Combat->StopSideFight(visit.Hero->Id());
		visit.Hero->SideResult.reset();
		SettleDuel(visit, request.DungeonKey(), false);
		answer.SetDungeonKey(request.DungeonKey());
	});
	server.On<ReqArenaFinishBattle>([](Visit &visit, const ReqArenaFinishBattle &request, ResArenaFinishBattle &answer) {
		if(const auto result = std::exchange(visit.Hero->SideResult, {})) {
			SettleDuel(visit, request.DungeonKey(), result->IsWin);
			visit.Server.Gifts.AddItem(*visit.Hero, UidOf("item.token.arena"), result->IsWin ? 20 : 5);
		}
		*answer.MutableArenaInfo() = GetArena(visit, *visit.Hero);
	});
	server.On<ReqArenaRanking>([](Visit &visit, const auto &, ResArenaRanking &answer) {
		const int own = GetArena(visit, *visit.Hero).Rank();
		int rank = 0;
		for(const Hero *hero : Rank(visit)) {
			ArenaRank row;
			row.SetRank(uint32_t(++rank));
			row.SetRankingPoint(uint32_t(PointsOf(visit, *hero)));
			*row.MutableRankCharacter() = hero->State.Character();
			if(hero == visit.Hero)
				*answer.MutableMyInfo() = row;
			if(std::abs(rank - own) <= RanksAround)
				*answer.AddMyRanks() = row;
			if(rank <= TopRanks)
				*answer.AddTopRanks() = row;
		}
		answer.SetTotalRankerCount(uint32_t(rank));
	});
}

} // namespace Tavro::StandIn
