#include "DevServer/Requests/Requests.h"

#include "DevServer/Changes.h"
#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Company.h"
#include "Rules/Prices.h"
#include "Rules/Stages.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

/// The maximum number of stage results that are kept for an absent player.
constexpr size_t MostResults = 5;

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

/// Grants the reward for a finished fight. Older results are dropped: the client never reported the end of those fights.
void PayStage(Visit &visit, uint64_t stageUid)
{
	std::deque<Hero::Result> &results = visit.Hero->Results;
	const auto named = std::ranges::find(results, stageUid, &Hero::Result::StageUid);
	if(named == results.end())
		return;
	const Hero::Result result = *named;
	results.erase(results.begin(), named + 1);
	visit.State().MutableAdventure()->SetIdleStartTimestamp(TavroTime::UtcNowULong());
	if(result.IsWin)
		visit.Server.Gifts.AddDrop(*visit.Hero, result.StageUid);
}

} // namespace

void PayIdleTime(Visit &visit, DBSchema::DBAdventure &told)
{
	constexpr uint64_t minute = 60'000, day = 24 * 60 * minute;
	DBSchema::DBAdventure &adventure = *visit.State().MutableAdventure();
	const uint64_t now = TavroTime::UtcNowULong(), since = adventure.IdleStartTimestamp();
	if(adventure.AutoHuntingResetTimestamp() <= now) {
		adventure.SetAutoHuntingResetTimestamp((now / day + 1) * day);
		adventure.SetAutoHuntingPersonalUseCount(0);
	}
	adventure.SetIdleStartTimestamp(0);
	told = adventure;
	const uint64_t minutes = since ? std::min(ElapsedMs(now, since), day / 2) / minute : 0;
	if(minutes < 5)
		return;
	for(DBSchema::DBItem &item : *visit.State().MutableItems())
		item.SetCountDelta(0);
	const DBSchema::DBCharacter before = visit.Character();
	visit.Server.Gifts.AddDrop(*visit.Hero, visit.State().Party().StageUid(), uint32_t(minutes));
	NoteGains(told, before, visit.Character());
	told.SetIdleStartTimestamp(since);
}

uint64_t SettleStage(GameServer &server, const std::string &partyId, uint64_t stageUid, bool isWin, bool isChallenge)
{
	uint64_t next = stageUid;
	for(auto &[id, hero] : server.Ledger.Heroes) {
		if(hero.PartyId() != partyId)
			continue;
		hero.Results.push_back({stageUid, isWin});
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
	server.On<ReqAdventureStageFinish>([](Visit &visit, const auto &request, auto &) { PayStage(visit, request.StageUid()); });
	server.On<ReqAdventureChallengeFinish>(
	    [](Visit &visit, const auto &request, auto &) { PayStage(visit, request.StageUid()); });
	server.On<ReqAdventureChallengeStart>(
	    [](Visit &visit, const ReqAdventureChallengeStart &, ResAdventureChallengeStart &answer) {
		    // Uses the party's stage: while the party walks to the next stage, the request still has the previous one.
		    answer.SetSuccess(visit.Server.Combat &&
		                      visit.Server.Combat->StartChallenge(*visit.Hero, visit.State().Party().StageUid()));
		    CountProcess(*visit.Hero, GameData::PProcessT_Challenge, answer.Success());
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
		    const int minutes = GameDataManager::GetConfigNumber("config.auto_hunting.reward.time", 240);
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
