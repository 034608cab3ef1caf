#include "DevServer/Requests/Requests.h"

#include "DevServer/Deeds.h"
#include "DevServer/Requests/Rankings.h"
#include "DevServer/Requests/Tries.h"
#include "Rules/Prices.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

constexpr int MostHistory = 20, FirstPoints = 1000, RanksAround = 10, TopRanks = 100;

/// A character's arena points. Those of a bot without a record are derived from its level.
int PointsOf(Context &context, const Hero &hero)
{
	if(hero.Arena.HasArenaInfo())
		return hero.Arena.ArenaInfo().RankingPoint();
	const DBSchema::DBCharacter &character = hero.State.Character();
	return context.Ledger.Accounts.contains(character.UserId()) ? FirstPoints
	                                                            : 700 + 5 * character.Level() + character.CombatPoint() % 13;
}

/// All characters by their arena points, the best first.
std::vector<Hero *> Rank(Context &context)
{
	std::vector<Hero *> heroes;
	for(auto &[id, hero] : context.Ledger.Heroes)
		heroes.push_back(&hero);
	std::ranges::stable_sort(heroes, std::greater(), [&](const Hero *hero) { return PointsOf(context, *hero); });
	return heroes;
}

/// The character's arena record, with its current rank and remaining tickets.
DBSchema::DBArenaInfo &GetArena(Context &context, Hero &hero)
{
	const int most = GameDataManager::GetConfigNumber("config.arena.combat.count.max", 5), points = PointsOf(context, hero);
	const uint64_t now = TavroTime::UtcNowULong();
	DBSchema::DBArenaInfo &info = *hero.Arena.MutableArenaInfo();
	if(info.Dbid().empty()) {
		info.SetProc("load");
		info.SetDbid(context.Ledger.NewId("Z"));
		info.SetCharacterId(hero.Id());
		info.SetChanceCount(most);
		info.SetRankingPoint(points);
	}
	const ArenaChances chances = GetArenaChances(info);
	const uint64_t each = GameDataManager::GetConfigNumber("config.arena.combat.count.regen.time.minute", 0) * uint64_t(60'000);
	info.SetChanceCount(chances.Count);
	info.SetChanceStartTimestamp(chances.NextIn ? now + chances.NextIn - each : now);
	// A character takes part in a season by coming to the arena, not as another's opponent.
	if(&hero == context.Hero)
		info.SetArenaEndTimestamp(now / (7 * Day) * (7 * Day) + 7 * Day);
	const auto ranked = Rank(context);
	info.SetRank(int(std::ranges::find(ranked, &hero) - ranked.begin()) + 1);
	return info;
}

/// The mean level of the character's party.
int LevelOf(Context &context, const Hero &hero)
{
	const std::vector<Hero *> party = context.Ledger.PartyOf(hero);
	int sum = 0;
	for(const Hero *member : party)
		sum += member->State.Character().Level();
	return sum / std::max(int(party.size()), 1);
}

/// One of the two characters whose parties suit the hero's best, in turn. A hero without a match meets a copy of himself.
Hero &FindOpponent(Context &context)
{
	std::vector<Hero *> others;
	for(auto &[id, hero] : context.Ledger.Heroes)
		if(hero.PartyId() != context.Hero->PartyId())
			others.push_back(&hero);
	// The first opponents are as strong as the hero, and each level more takes five points.
	const int wanted = LevelOf(context, *context.Hero) + (PointsOf(context, *context.Hero) - FirstPoints) / 5;
	const auto gap = [&](const Hero *hero) { return std::abs(LevelOf(context, *hero) - wanted); };
	std::ranges::stable_sort(others, {}, gap);
	// The bots end below the highest levels.
	constexpr int farOff = 20;
	if(others.empty() || gap(others[0]) > gap(context.Hero) + farOff)
		return *context.Hero;
	return *others[size_t(context.Hero->Arena.ArenaHistories().size()) % std::min<size_t>(others.size(), 2)];
}

/// Records a duel's result for one of its two sides.
void NoteDuel(Context &context, Hero &hero, const Hero &other, const char *position, int delta)
{
	DBSchema::DBArenaInfo &info = GetArena(context, hero);
	info.SetRankingPoint(std::max(info.RankingPoint() + delta, 0));
	auto &histories = *hero.Arena.MutableArenaHistories();
	ArenaHistory &history = *histories.Add();
	*history.MutableHistoryCharacter() = other.State.Character();
	DBSchema::DBArenaHistory &record = *history.MutableArenaHistory_();
	record.SetDbid(context.Ledger.NewId("Y"));
	record.SetCharacterId(hero.Id());
	record.SetTargetCharacterId(other.Id());
	record.SetBattleTimestamp(TavroTime::UtcNowULong());
	record.SetPosition(position);
	record.SetResult(delta > 0 ? "win" : "lose");
	record.SetRankingPoint(PointsOf(context, other));
	record.SetRankingPointDelta(delta);
	std::rotate(histories.begin(), histories.end() - 1, histories.end());
	if(histories.size() > MostHistory)
		histories.RemoveLast();
}

void SettleDuel(Context &context, const std::string &dungeonKey, bool isWin)
{
	Hero *target = context.Ledger.FindHero(dungeonKey.substr(dungeonKey.find(':') + 1));
	if(!target)
		return;
	NoteDuel(context, *context.Hero, *target, "offence", isWin ? 20 : -10);
	if(target != context.Hero)
		NoteDuel(context, *target, *context.Hero, "defence", isWin ? -5 : 10);
}

} // namespace

void OpenArena(Context &context)
{
	// Everybody's reward is due at once: the next duel changes the ranking.
	const auto ranked = Rank(context);
	uint32_t rank = 0;
	for(Hero *hero : ranked) {
		++rank;
		const uint64_t end = hero->Arena.ArenaInfo().ArenaEndTimestamp();
		if(end && end <= TavroTime::UtcNowULong()) {
			// The next season begins for the character when it comes back to the arena.
			hero->Arena.MutableArenaInfo()->SetArenaEndTimestamp(0);
			PostRankReward(context.Ledger, *hero, "arena", rank, uint32_t(ranked.size()), GetArenaRewards());
		}
	}
}

void FinishDuel(Context &context, const std::string &dungeonKey, bool isWin)
{
	SettleDuel(context, dungeonKey, isWin);
	if(isWin)
		CountDeed(context.State(), GameData::Achieve_arenaSuccess);
	context.Server.Gifts.AddItem(*context.Hero, UidOf("item.token.arena"), isWin ? 20 : 5);
}

void AddContestRequests(GameServer &server)
{
	server.On<ReqArenaInfo>([](Context &context, const auto &, ResArenaInfo &answer) {
		SettleTries(context);
		GetArena(context, *context.Hero);
		answer = context.Hero->Arena;
		answer.SetTotalRankerCount(uint32_t(context.Ledger.Heroes.size()));
	});
	server.On<ReqArenaMatch>([](Context &context, const auto &, ResArenaMatch &answer) {
		Hero &target = FindOpponent(context);
		*answer.MutableArenaInfo() = GetArena(context, *context.Hero);
		answer.SetDungeonKey("arena:" + target.Id());
		ArenaTarget &info = *answer.MutableArenaTarget();
		*info.MutableArenaInfo() = GetArena(context, target);
		*info.MutableCharacter() = target.State.Character();
		info.MutableCharacter()->SetDbid(RivalPrefix + target.Id());
		*info.MutableParty() = Introduce(context, target.State.Party());
		*info.MutableSkills() = target.State.Skills();
		*info.MutableCharacterSoloDefenceSetting() = target.State.CharacterSoloDefenceSetting();
		for(const Hero *member : context.Ledger.PartyOf(target))
			*info.AddMemberInfo() = context.Server.Describe(*member);
	});
	server.On<ReqArenaChanceCharge>([](Context &context, const auto &, ResArenaChanceCharge &answer) {
		if(const PriceList *price = GetConfigPrice("config.arena.combat.count.gem.price"))
			Pay(context, *price);
		DBSchema::DBArenaInfo &info = GetArena(context, *context.Hero);
		info.SetChanceCount(info.ChanceCount() + 1);
		*answer.MutableArenaInfo() = info;
	});
	server.On<ReqArenaStartBattle>([](Context &context, const ReqArenaStartBattle &request, ResArenaStartBattle &answer) {
		SettleTries(context, request.DungeonKey());
		DBSchema::DBArenaInfo &info = GetArena(context, *context.Hero);
		if(info.ChanceCount() < 1)
			throw Refusal{ResponseInfo::ER_ARENA_CLOSED};
		info.SetChanceCount(info.ChanceCount() - 1);
		BeginTry(context, request.DungeonKey(), [](Hero &hero) {
			DBSchema::DBArenaInfo &unfought = *hero.Arena.MutableArenaInfo();
			unfought.SetChanceCount(unfought.ChanceCount() + 1);
		});
		answer.SetDungeonKey(request.DungeonKey());
	});
	// Leaving a duel counts as a loss.
	server.On<ReqArenaStopBattle>([](Context &context, const ReqArenaStopBattle &request, ResArenaStopBattle &answer) {
		if(StopTry(context, request.DungeonKey()))
			SettleDuel(context, request.DungeonKey(), false);
		answer.SetDungeonKey(request.DungeonKey());
	});
	server.On<ReqArenaFinishBattle>([](Context &context, const ReqArenaFinishBattle &request, ResArenaFinishBattle &answer) {
		FinishTry(context, request.DungeonKey());
		*answer.MutableArenaInfo() = GetArena(context, *context.Hero);
	});
	server.On<ReqArenaRanking>([](Context &context, const auto &, ResArenaRanking &answer) {
		const int own = GetArena(context, *context.Hero).Rank();
		int rank = 0;
		for(const Hero *hero : Rank(context)) {
			ArenaRank row;
			row.SetRank(uint32_t(++rank));
			row.SetRankingPoint(uint32_t(PointsOf(context, *hero)));
			*row.MutableRankCharacter() = hero->State.Character();
			if(hero == context.Hero)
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
