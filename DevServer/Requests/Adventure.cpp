#include "DevServer/Requests/Requests.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Deeds.h"
#include "DevServer/Requests/Company.h"
#include "Rules/Prices.h"
#include "Rules/Stages.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

constexpr uint64_t Minute = 60'000, Day = 24 * 60 * Minute;

/// How long a player's party goes on earning without him.
constexpr uint64_t LongestAbsence = Day / 2;
/// In minutes. A shorter one is no absence.
constexpr uint64_t ShortestAbsence = 5;
/// The maximum number of unpaid stage results: a stage takes a quarter of a minute.
constexpr size_t MostResults = LongestAbsence / Minute * 4;

struct Place {
	uint64_t ChapterUid = 0, DungeonUid = 0, StageUid = 0;
};

/// The next or previous stage, across chapters, clamped to the ends of the adventure.
Place GetNeighbour(const DBSchema::DBParty &party, uint64_t stageUid, int step)
{
	Place place{party.ChapterUid(), party.DungeonUid(), stageUid};
	const auto *dungeon = GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(party.DungeonUid());
	if(!dungeon)
		return place;
	const int number = int(GetStageNumber(stageUid)) + step;
	if(number < 1)
		return place;
	if(number <= int(dungeon->StageCount())) {
		place.StageUid = UidOf(dungeon->StagePrefix(), ".", number);
		return place;
	}
	bool isNext = false;
	for(const auto *chapter : GameDataManager::GetDataList<GameData::ChapterInfoSpec>()) {
		const auto *road = GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(chapter->AdventureDungeonUid());
		if(isNext && road)
			return {chapter->Uid(), road->Uid(), UidOf(road->StagePrefix(), ".", 1)};
		isNext = chapter->Uid() == party.ChapterUid();
	}
	return place;
}

/// Grants the rewards for all fights since the last report, and counts the beaten bosses. The client reports none while it shows
/// something else than the adventure: after a dungeon that includes the map and the settlement.
void PayStages(Visit &visit)
{
	const auto results = std::exchange(visit.Hero->Results, {});
	if(results.empty())
		return;
	const uint64_t now = TavroTime::UtcNowULong(), since = visit.State().Adventure().IdleStartTimestamp();
	visit.State().MutableAdventure()->SetIdleStartTimestamp(now);
	for(const Hero::Result &result : results)
		if(result.IsWin) {
			visit.Server.Gifts.AddDrop(*visit.Hero, result.StageUid);
			if(result.IsChallenge)
				CountDeed(visit.State(), GameData::Achieve_ChallengeSuccess);
		}
	// While the player's line was dead or his device asleep, nobody fought. That time pays as an absence does.
	const uint64_t minutes = since ? std::min(ElapsedMs(now, since), LongestAbsence) / Minute : 0;
	if(minutes >= ShortestAbsence && minutes > results.size())
		visit.Server.Gifts.AddDrop(*visit.Hero, results.back().StageUid, uint32_t(minutes - results.size()));
}

} // namespace

uint64_t PayIdleTime(Visit &visit)
{
	DBSchema::DBAdventure &adventure = *visit.State().MutableAdventure();
	// Whoever left before his first report has been away since he came.
	const uint64_t since = adventure.IdleStartTimestamp() ? adventure.IdleStartTimestamp() : visit.Character().ActiveTimestamp();
	adventure.SetIdleStartTimestamp(0);
	const uint64_t minutes = since ? std::min(ElapsedMs(TavroTime::UtcNowULong(), since), LongestAbsence) / Minute : 0;
	if(minutes < ShortestAbsence)
		return 0;
	// The party may have fought on with its other members.
	visit.Hero->Results.clear();
	visit.Server.Gifts.AddDrop(*visit.Hero, visit.State().Party().StageUid(), uint32_t(minutes));
	return since;
}

uint64_t SettleStage(GameServer &server, const std::string &partyId, uint64_t stageUid, bool isWin, bool isChallenge)
{
	uint64_t next = stageUid;
	for(auto &[id, hero] : server.Ledger.Heroes) {
		if(hero.PartyId() != partyId)
			continue;
		hero.Results.push_back({stageUid, isWin, 0, isChallenge});
		if(hero.Results.size() > MostResults)
			hero.Results.pop_front();
		// Only a won boss challenge advances; a lost ordinary stage moves the party back.
		const int step = isChallenge ? isWin : isWin - 1;
		DBSchema::DBParty &party = *hero.State.MutableParty();
		const Place place = step ? GetNeighbour(party, stageUid, step) : Place{party.ChapterUid(), party.DungeonUid(), stageUid};
		party.SetChapterUid(place.ChapterUid);
		party.SetDungeonUid(place.DungeonUid);
		party.SetStageUid(next = place.StageUid);
		DBSchema::DBAdventure &adventure = *hero.State.MutableAdventure();
		if(GetWholeStageIndex(place.StageUid) > GetWholeStageIndex(adventure.MaxStageUid())) {
			adventure.SetMaxChapterUid(place.ChapterUid);
			adventure.SetMaxDungeonUid(place.DungeonUid);
			adventure.SetMaxStageUid(place.StageUid);
		}
	}
	return next;
}

void AddAdventureRequests(GameServer &server)
{
	server.On<ReqAdventureStart>([](Visit &visit, const auto &, ResAdventureStart &answer) {
		CombatServerInfo &info = *answer.MutableCombatServerInfo();
		info.SetHost(visit.Server.CombatHost);
		info.SetPort(uint32_t(visit.Server.CombatPort));
		info.SetRoomId(visit.Hero->PartyId());
		answer.SetStageUid(visit.State().Party().StageUid());
		answer.SetJoinExistRoom(visit.Server.Combat && visit.Server.Combat->HasRoom(visit.Hero->PartyId()));
	});
	server.On<ReqAdventureStageFinish>([](Visit &visit, const auto &, auto &) { PayStages(visit); });
	server.On<ReqAdventureChallengeFinish>([](Visit &visit, const auto &, auto &) {
		CountProcess(*visit.Hero, GameData::PProcessT_Challenge);
		PayStages(visit);
	});
	server.On<ReqAdventureChallengeStart>(
	    [](Visit &visit, const ReqAdventureChallengeStart &, ResAdventureChallengeStart &answer) {
		    // Uses the party's stage: while the party walks to the next stage, the request still has the previous one.
		    answer.SetSuccess(visit.Server.Combat &&
		                      visit.Server.Combat->StartChallenge(*visit.Hero, visit.State().Party().StageUid()));
	    });
	server.On<ReqAdventureAutoHuntingStart>(
	    [](Visit &visit, const ReqAdventureAutoHuntingStart &request, ResAdventureAutoHuntingStart &answer) {
		    DBSchema::DBAdventure &adventure = *visit.State().MutableAdventure();
		    const auto *tier = GetHuntingTier(uint32_t(adventure.AutoHuntingPersonalUseCount()));
		    if(!tier)
			    throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		    Pay(visit, tier->ConsumeValue().Currencies());
		    adventure.SetAutoHuntingPersonalUseCount(adventure.AutoHuntingPersonalUseCount() + 1);
		    CountProcess(*visit.Hero, GameData::PProcessT_AutoHunting);
		    // One drop for each stage, which takes a quarter of a minute.
		    const int minutes = GameDataManager::GetConfigNumber("config.auto_hunting.reward.time", 120);
		    for(int i = 0; i < minutes * 4; ++i)
			    visit.Server.Gifts.AddDrop(*visit.Hero, visit.State().Party().StageUid());
		    const uint64_t buffEnd = TavroTime::UtcNowULong() + 1'800'000;
		    visit.State().SetBuffEndTimestamp(buffEnd);
		    answer.SetBuffEndTimestamp(buffEnd);
		    if(visit.Server.Combat)
			    visit.Server.Combat->StartHunting(*visit.Hero, request.SerialBoss(), buffEnd);
	    });
}

} // namespace Tavro::StandIn
